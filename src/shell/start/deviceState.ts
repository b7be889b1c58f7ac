import { createStore } from "zustand/vanilla";
import {
  createDefaultDeviceProfile,
  type DeviceProfile,
  planDeviceProfileWrites,
  readDeviceProfile,
} from "../../device/deviceProfile";
import { STORAGE_KEYS } from "../../storage/keys";

/** This device's profile. Until it is read a stand-in is shown, the same wherever the page is drawn. */
export function createDeviceState() {
  const profile = createStore<DeviceProfile>(() =>
    createDefaultDeviceProfile({}, "1970-01-01T00:00:00.000Z", "device-pending"),
  );

  function read(): void {
    const now = readProfile();
    if (JSON.stringify(now) !== JSON.stringify(profile.getState())) profile.setState(now, true);
  }

  function start(): () => void {
    const onStorage = ({ key }: StorageEvent) => {
      if (key === null || key === STORAGE_KEYS.deviceProfile) read();
    };
    window.addEventListener("focus", read);
    window.addEventListener("storage", onStorage);
    read();
    return () => {
      window.removeEventListener("focus", read);
      window.removeEventListener("storage", onStorage);
    };
  }

  return { profile, start };
}

/** The page opens even where the profile can't be kept: on a full device it is needed to make room. */
function readProfile(): DeviceProfile {
  try {
    return readDeviceProfile();
  } catch {
    return planDeviceProfileWrites().profile;
  }
}
