import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";
import { withStoredData } from "../storage/withStoredData";

/** The id of the camera that this device uses; empty for the one that it prefers itself. */
export function readCameraChoice(): string {
  return getDeviceStore()?.getItem(STORAGE_KEYS.camera) ?? "";
}

export function saveCameraChoice(deviceId: string): Promise<void> {
  return withStoredData(() => {
    const store = getDeviceStore();
    if (!store) throw new Error("This browser keeps nothing for this site.");
    store.setItem(STORAGE_KEYS.camera, deviceId);
  });
}
