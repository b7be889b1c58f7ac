import { isQuotaError } from "../../base/errors";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";

// A full device still has to note what is deleted on it, or all of that would come back from the household. So some room
// is kept in its store that nothing but such notes may take.

const KEY = STORAGE_KEYS.syncSpareRoom;
const SPARE_CHARACTERS = 24_000;
const STEP = 1000;

/** Writes what the device notes for its household, if need be into the spare room. */
export function withSpareRoom(write: () => void): void {
  try {
    write();
  } catch (error) {
    const store = getDeviceStore();
    if (!isQuotaError(error) || !store?.getItem(KEY)) throw error;
    store.removeItem(KEY);
    try {
      write();
    } finally {
      keepSpareRoom();
    }
  }
}

export function isSpareRoomDue(): boolean {
  return (getDeviceStore()?.getItem(KEY)?.length ?? 0) < SPARE_CHARACTERS;
}

/** Keeps as much as there is. */
export function keepSpareRoom(): void {
  for (let length = SPARE_CHARACTERS; length > 0; length -= STEP) {
    try {
      getDeviceStore()?.setItem(KEY, " ".repeat(length));
      return;
    } catch (error) {
      if (!isQuotaError(error)) throw error;
    }
  }
}
