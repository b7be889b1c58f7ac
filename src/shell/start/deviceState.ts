import { createStore } from "zustand/vanilla";
import { UNKNOWN_TIME } from "../../base/unknownTime";
import {
  createDefaultDeviceProfile,
  type DeviceProfile,
  planDeviceProfileWrites,
  readDeviceProfile,
} from "../../device/deviceProfile";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";
import { withStoredData } from "../../storage/withStoredData";

/** This device's profile. Until it is read a stand-in is shown, the same wherever the page is drawn. */
export function createDeviceState() {
  const profile = createStore<DeviceProfile>(() => createDefaultDeviceProfile({}, UNKNOWN_TIME, "device-pending"));

  function show(now: DeviceProfile): void {
    if (JSON.stringify(now) !== JSON.stringify(profile.getState())) profile.setState(now, true);
  }

  function read(): void {
    const { profile: now, writes } = planDeviceProfileWrites();
    show(now);
    // Windows that open together on a new device have to agree on who it is. The page opens also where that can't be
    // kept: on a full device it is needed to make room.
    if (writes.length > 0) withStoredData(() => readDeviceProfile()).then(show, () => {});
  }

  function start(): () => void {
    const unfollow = followStoredKeys([STORAGE_KEYS.deviceProfile], read);
    window.addEventListener("focus", read);
    read();
    return () => {
      window.removeEventListener("focus", read);
      unfollow();
    };
  }

  return { profile, start };
}
