import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";
import { undoRecordsBeside } from "../storage/media/backup/recordsBeside";
import { dropUnfinishedRestore } from "../storage/media/backup/unfinishedRestore";
import { tidyRecipeMedia } from "../storage/media/records/mediaHousekeeping";

/** Removes what a restore has left that never came to its stores. For whoever knows that none is at work. */
export async function removeCutOffRestore(): Promise<void> {
  await undoRecordsBeside();
  await dropUnfinishedRestore();
  await tidyRecipeMedia({ hasNoRestore: true });
}

/** Whether the stores of a restore are written, and something else of it isn't in place yet. */
export const isRestoreUnfinished = () => getDeviceStore()?.getItem(STORAGE_KEYS.unfinishedRestore) != null;
