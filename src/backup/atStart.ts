import type { Page } from "../shell/pagePart";
import { withAutomaticKitchenQueueLocks } from "../storage/locks";
import { isRestoreUnfinished } from "./cutOffRestore";

/** Finishes a restore whose window was closed after the stores were written. */
export default function finishInterruptedRestore(page: Page): undefined {
  if (isRestoreUnfinished())
    finish(page).catch((error) => console.error("[Provendi] A restore isn't finished.", error));
}

async function finish(page: Page): Promise<void> {
  const [{ finishRestore }, { default: subjects }] = await Promise.all([import("./finishRestore"), page.backups()]);
  await withAutomaticKitchenQueueLocks(async () => {
    // Another window may have been at it.
    if (isRestoreUnfinished()) await finishRestore(subjects);
  });
}
