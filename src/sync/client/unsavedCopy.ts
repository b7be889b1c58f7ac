import { type DeviceStore, getDeviceStore } from "../../storage/deviceStore";

/** What a full store has refused, for this window to go on with. Readers prefer it until a later write succeeds. */
export function createUnsavedCopy<Value>() {
  const copies = new WeakMap<DeviceStore, Value>();
  return {
    get(): Value | undefined {
      const store = getDeviceStore();
      return store ? copies.get(store) : undefined;
    },
    keep(value: Value): void {
      const store = getDeviceStore();
      if (store) copies.set(store, value);
    },
    drop(): void {
      const store = getDeviceStore();
      if (store) copies.delete(store);
    },
  };
}
