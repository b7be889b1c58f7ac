/*
 * Connects the store of sent recipe ids to the import queue and the queue to the page. Ids move
 * from the store into the queue, which polls the page's state through readPageState and opens or
 * offers one recipe at a time. The returned function ends both the subscription and the queue.
 */
import { cookSessions } from "../../../cook/cookSession";
import type { Page } from "../../pagePart";
import { createImportQueue, type ImportQueuePageState } from "./importQueue";
import { importQueueNotice, sentRecipes } from "./sentRecipes";

/** Opens the recipes that the browser extension sends as soon as their user is free for them. */
export default function openSentRecipes(page: Page): () => void {
  const readReview = () => page.route.getState().review.importRecipeId;
  const queue = createImportQueue({
    getState: () => readPageState(page),
    open(id) {
      page.openImportReview(id);
      // The route is read back after the call: if it doesn't hold this id, the queue keeps the
      // recipe and tries again.
      return readReview() === id;
    },
    offer: page.offerImportReview,
    show(notice) {
      const before = page.kept.get(importQueueNotice);
      // The queue shows a new notice object on every retry, so comparing the text avoids setting
      // an equal notice each time.
      if (notice?.text !== before?.text) page.kept.set(importQueueNotice, notice);
    },
  });
  const take = () => {
    const ids = sentRecipes.getState();
    if (ids.length === 0) return;
    // Emptying the store calls take again through the subscription, and that inner call returns at
    // the empty list.
    sentRecipes.setState([], true);
    queue.add(ids);
  };
  const unfollow = sentRecipes.subscribe(take);
  // Ids may have arrived before the subscription, which would not report them.
  take();
  return () => {
    unfollow();
    queue.stop();
  };
}

/**
 * An import id counts as current only on the review screen, since the queue drops a recipe it
 * finds current. A review whose content isn't showing yet counts as other work, so no offer is
 * made over it.
 */
function readPageState(page: Page): ImportQueuePageState {
  const { activeScreen, review, leaving, restoringTo, drawerOpen, cameraSetupOpen, setupOpen } = page.route.getState();
  const { importRecipeId } = review;
  const reviewing = activeScreen === "import-review";
  return {
    ready: document.querySelector('[data-provendi-hydrated="true"]') !== null && page.data.getState().ready,
    reviewing,
    currentImportRecipeId: reviewing ? importRecipeId : null,
    reviewBusy: review.busy,
    navigationPending: leaving !== null || restoringTo !== null,
    otherWorkOpen:
      drawerOpen ||
      cameraSetupOpen ||
      setupOpen ||
      activeScreen === "feedback" ||
      (reviewing && !isImportReviewShowing(importRecipeId)) ||
      (activeScreen === "cook" && page.kept.get(cookSessions).length > 0) ||
      document.querySelector('[role="dialog"][aria-modal="true"]') !== null,
  };
}

/** Ready for its user, and not merely on the way. */
function isImportReviewShowing(id: string | null): boolean {
  const shown = document.querySelector<HTMLElement>(".pv-import-review-content");
  return id !== null && shown?.dataset.provendiRecipeReviewId === id;
}
