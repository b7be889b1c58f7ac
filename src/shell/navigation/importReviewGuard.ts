import { readHistoryIndex } from "./historyEntry";
import { navigate } from "./moves";
import { isReviewBusy, type Leaving, NO_REVIEW } from "./routing";
import { change, perform, replaceWithScreen, type Step, show } from "./step";

// Unsaved work in Import Review is never lost by a move: the move waits until the user has decided.

const STILL_SETTLING =
  "Browser navigation is still settling. Your review remains open; select Discard and leave again.";

/** Opens the review of a draft. One that is open gives way only when its user says so: it is lost then. */
export function openReview(step: Step, id: string): Step {
  const { activeScreen, review } = step.state;
  if (activeScreen === "import-review" && review.importRecipeId === id) return step;
  return mayLeaveReview(step) ? showReview(step, id) : offerReview(step, id);
}

/** Another recipe waits. Only its user knows whether the open review is worth keeping, changed or not. */
export function offerReview(step: Step, id: string): Step {
  const { activeScreen, leaving, restoringTo } = step.state;
  if (activeScreen !== "import-review" || leaving || restoringTo !== null || isReviewBusy(step.state)) return step;
  return change(step, { leaving: { request: { kind: "import", importRecipeId: id }, phase: "asking", error: "" } });
}

function showReview(step: Step, id: string): Step {
  const review = { ...NO_REVIEW, importRecipeId: id };
  const opened = change(show(step, "import-review"), { started: true, review, leaving: null });
  return perform(opened, { kind: "remember-import", id });
}

export function keepReviewing(step: Step): Step {
  const { leaving, restoringTo } = step.state;
  return leaving?.phase === "asking" && restoringTo === null ? change(step, { leaving: null }) : step;
}

/** The user gives the review up: first its draft goes, then the move is made. */
export function discardReview(step: Step): Step {
  const { leaving, restoringTo, review } = step.state;
  if (leaving?.phase !== "asking" || restoringTo !== null) return step;
  const discarding = change(step, { leaving: { ...leaving, phase: "discarding", error: "" } });
  return perform(discarding, { kind: "discard-draft", id: review.importRecipeId });
}

export function draftDiscarded(step: Step, error?: string): Step {
  const { leaving, restoringTo } = step.state;
  if (leaving?.phase !== "discarding") return step;
  if (error) return change(step, { leaving: { ...leaving, phase: "asking", error } });
  return restoringTo === null ? leave(step, leaving) : change(step, { leaving: { ...leaving, phase: "settling" } });
}

/** The browser is back at the review, which a move of its own had left. */
export function reviewRestored(step: Step, index: number): Step {
  const restored = change(step, { restoringTo: null, historyIndex: index });
  const { leaving } = step.state;
  return leaving?.phase === "settling" ? leave(restored, leaving) : restored;
}

/** The browser took too long to come back. */
export function restoreLate(step: Step): Step {
  const { leaving, restoringTo } = step.state;
  if (restoringTo === null) return step;
  const late = change(step, { restoringTo: null });
  return leaving?.phase === "settling"
    ? change(late, { leaving: { ...leaving, phase: "asking", error: STILL_SETTLING } })
    : late;
}

function leave(step: Step, { request }: Leaving): Step {
  if (request.kind === "screen") {
    return navigate(step, request.screen, { ...request.options, bypassImportReviewGuard: true });
  }
  if (request.kind === "import") return showReview(step, request.importRecipeId);
  const free = change(step, {
    leaving: null,
    review: { ...step.state.review, dirty: false, unsaved: false, busy: false },
  });
  const index = readHistoryIndex(step.entry) ?? step.state.historyIndex;
  return perform(replaceWithScreen(free, request.screen, index), { kind: "go", delta: request.delta });
}

export function mayLeaveReview({ state }: Step): boolean {
  const { dirty, unsaved } = state.review;
  return state.activeScreen !== "import-review" || !(dirty || unsaved || isReviewBusy(state));
}
