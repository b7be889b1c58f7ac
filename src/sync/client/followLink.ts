import type { Page } from "../../shell/pagePart";

/** Only a device in a household loads what it exchanges records with. */
export function followLink(page: Page): () => void {
  let stop: (() => void) | undefined;
  let isLinked = false;
  const follow = () => {
    const { linked, awaitsAgreement } = page.data.getState().syncStatus;
    const isSharing = linked && !awaitsAgreement;
    if (isSharing === isLinked) return;
    isLinked = isSharing;
    stop?.();
    stop = undefined;
    if (!isSharing) return;
    // Once it is due, there may be no network to fetch it by.
    import("./screen/ShoppingOfflineNotice").catch(() => undefined);
    Promise.all([import("./autoSync"), fetchNoting()]).then(
      ([{ default: start }, { noteSharedChanges }]) => {
        noteSharedChanges();
        if (isLinked && !stop) stop = start(page);
      },
      // Without a network a release may be half here. The next visit tries again.
      () => {
        isLinked = false;
      },
    );
  };
  const unfollow = page.data.subscribe(follow);
  follow();
  return () => {
    isLinked = false;
    unfollow();
    stop?.();
  };
}

/** Brings the code that notes changes, and registers nothing. */
export const fetchNoting = () => import("./noteChanges");

/** Before anything is written: a change and the note of it have to be one. */
export async function prepareSharedStores(isInHousehold: boolean): Promise<void> {
  if (!isInHousehold) return;
  try {
    (await fetchNoting()).noteSharedChanges();
  } catch (error) {
    console.error("[Provendi] Changes are not noted for the household yet. They will be found by comparing.", error);
  }
}
