import { assertDataEpochCurrent, readDataEpoch } from "../../storage/dataEpoch";
import { withNamedLockIfFree } from "../../storage/locks";
import type { PendingRecipePhoto } from "../../storage/media/records/mediaForms";
import {
  readPendingRecipePhotoMedia,
  removePendingRecipePhotoMedia,
  savePendingRecipePhotoMedia,
} from "../../storage/media/records/pendingRecipePhotos";

/** Where the pages of an unfinished scan wait, should the window end. */
export interface KeptPages {
  /** The pages that an earlier window has left. */
  readonly found: readonly PendingRecipePhoto[];
  /** Keeps the first pages in place of those before; none are kept for an empty scan. */
  keep(pages: readonly PendingRecipePhoto[]): Promise<void>;
  /** Leaves the place to the next scan. */
  release(): void;
}

/** Until the last scan of this window has left the place. */
let leaving: Promise<unknown> = Promise.resolve();

/**
 * Phones end a page while their photo picker is open, so every page is kept from the start. There is one place for that:
 * the window that scans holds it, and another one has to do without.
 */
export async function openKeptPages(): Promise<KeptPages> {
  const epoch = readDataEpoch();
  await leaving;
  let leave = () => {};
  const left = new Promise<void>((resolve) => {
    leave = resolve;
  });
  const isHeld = await new Promise<boolean>((resolve) => {
    const holding = withNamedLockIfFree("provendi-ai-recipe-scan", () => {
      resolve(true);
      return left;
    });
    leaving = holding.then(resolve, () => resolve(false));
  });
  if (!isHeld) return { found: [], keep: async () => {}, release: leave };
  const found = await readPendingRecipePhotoMedia().catch(() => null);
  /** One after the other, so that the last pages are what stays. */
  let latest: Promise<unknown> = Promise.resolve();
  return {
    found: found?.pages ?? [],
    keep(pages) {
      const change = latest.then(async () => {
        assertDataEpochCurrent(epoch);
        await (pages.length > 0 ? savePendingRecipePhotoMedia(pages) : removePendingRecipePhotoMedia());
      });
      latest = change.catch(() => undefined);
      return change;
    },
    release: () => void latest.then(leave),
  };
}
