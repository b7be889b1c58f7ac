import { type DeviceStore, getDeviceStore } from "../../storage/deviceStore";

/**
 * What a full store has refused, for this window to go on with. Readers prefer it until the key is written again, here or
 * elsewhere: another window may have left the household, or restored a backup.
 */
export function createUnsavedCopy<Value>(key: string) {
  const copies = new WeakMap<DeviceStore, { readonly value: Value; readonly stored: string | null }>();
  return {
    get(): Value | undefined {
      const store = getDeviceStore();
      const copy = store && copies.get(store);
      return copy && copy.stored === store.getItem(key) ? copy.value : undefined;
    },
    keep(value: Value): void {
      const store = getDeviceStore();
      if (store) copies.set(store, { value, stored: store.getItem(key) });
    },
    drop(): void {
      const store = getDeviceStore();
      if (store) copies.delete(store);
    },
  };
}
