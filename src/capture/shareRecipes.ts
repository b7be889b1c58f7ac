import { followRecipeQueue } from "../import/queue/queueSignals";
import type { Page, ServiceRun } from "../shell/pagePart";
import { followStoredKeys } from "../storage/followStoredKeys";
import { STORAGE_KEYS } from "../storage/keys";

/** Keeps the household's scans and the recipes that are read here in step. */
export default function shareRecipes(page: Page, { signal }: ServiceRun): () => void {
  let isRunning = false;
  let isWanted = false;
  const run = async () => {
    isWanted = true;
    if (isRunning) return;
    isRunning = true;
    while (isWanted && !signal.aborted) {
      isWanted = false;
      const { linked } = page.data.getState().syncStatus;
      // Without a household there is nobody to share with, and nothing to load for it.
      if (!linked) break;
      try {
        const { settleSharedRecipes } = await import("./sharedRecipes");
        await settleSharedRecipes(linked);
      } catch (error) {
        // It stays as it is, and is looked at again with the next change.
        console.warn("[Provendi] A scanned recipe could not be shared.", error);
      }
    }
    isRunning = false;
  };
  const unfollow = [
    followRecipeQueue(run),
    followStoredKeys([STORAGE_KEYS.nativeScans, STORAGE_KEYS.deviceProfile], run),
    page.data.subscribe(({ syncStatus }, before) => {
      if (syncStatus.linked !== before.syncStatus.linked) void run();
    }),
  ];
  void run();
  return () => {
    for (const end of unfollow) end();
  };
}
