import { withIdleKitchenQueues } from "../storage/locks";
import { isRestoreUnfinished, removeCutOffRestore } from "./cutOffRestore";
import { removeOldStagedFiles } from "./staging";

/** Removes backup files that were downloaded long ago, and what a restore left that never came to its stores. */
export async function removeLeftovers(): Promise<void> {
  await removeOldStagedFiles();
  // A restore that is still at work holds these.
  await withIdleKitchenQueues(async () => {
    if (!isRestoreUnfinished()) await removeCutOffRestore();
  });
}
