import { mergeHistoryScreenState, readEntryFlags, readHistoryIndex, readHistoryScreen } from "./historyEntry";
import { mayLeaveReview, reviewRestored } from "./importReviewGuard";
import { isReviewBusy, type Leaving, NO_REVIEW } from "./routing";
import type { ScreenId } from "./screens";
import { change, perform, replaceWithScreen, type Step, show } from "./step";

/** The browser has moved to another entry, by Back, Forward or a move that the page asked for. */
export function popHistory(step: Step): Step {
  const { historyIndex, restoringTo } = step.state;
  const screen = readHistoryScreen(step.entry);
  const index = readHistoryIndex(step.entry);

  if (restoringTo !== null) {
    if (index === restoringTo && screen === "import-review") return reviewRestored(step, index);
    if (index === null || index === restoringTo) return pushReviewAgain(step, restoringTo);
    return turnBack(step, restoringTo, index, screen);
  }
  if (mayLeaveReview(step) || (screen === "import-review" && index !== null)) {
    return screen ? arrive(step, screen, index) : step;
  }
  if (screen === null || index === null) return pushReviewAgain(step, historyIndex);
  if (index === historyIndex) return pushReviewAgain(step, historyIndex + 1, screen);
  return turnBack(step, historyIndex, index, screen);
}

/** Returns to the review at its index, and asks whether to make the move after all. */
function turnBack(step: Step, reviewIndex: number, index: number, screen: ScreenId | null): Step {
  const asked = ask(change(step, { restoringTo: reviewIndex }), index - reviewIndex, screen);
  return perform(asked, { kind: "restore", delta: reviewIndex - index });
}

/** The entry reached can't be counted from, as after a change of the fragment: the review gets a new one behind it. */
function pushReviewAgain(step: Step, reviewIndex: number, screen: ScreenId = step.state.lastPrimaryScreen): Step {
  const behind = replaceWithScreen(step, screen, Math.max(0, reviewIndex - 1));
  const entry = mergeHistoryScreenState(behind.entry, "import-review", reviewIndex);
  const pushed = perform(behind, { kind: "push", entry, address: "/framework/" });
  return ask(change(pushed, { restoringTo: null, historyIndex: reviewIndex }), -1, screen);
}

/** A review that is saving goes on without a question. */
function ask(step: Step, delta: number, screen: ScreenId | null): Step {
  if (isReviewBusy(step.state)) return step;
  const request: Leaving["request"] = { kind: "history", delta, screen: screen ?? step.state.lastPrimaryScreen };
  return change(step, { leaving: { request, phase: "asking", error: "" } });
}

function arrive(step: Step, screen: ScreenId, index: number | null): Step {
  const { activeScreen, historyIndex, lastPrimaryScreen } = step.state;
  const flags = readEntryFlags(step.entry);
  const next = change(step, {
    settingsReturnToConnections: screen === "settings" && flags.provendiSettingsReturnToConnections,
    settingsReturnToCameraScreen: screen === "settings" ? flags.provendiSettingsReturnToCameraScreen : null,
    cameraSetupOpen: flags.provendiCameraSetupOpen,
    initialConnectionService: null,
    drawerOpen: false,
    setupOpen: false,
    historyIndex: index ?? historyIndex,
  });
  if (screen === activeScreen) return next;
  if (activeScreen === "import-review") {
    const left = change(next, { review: NO_REVIEW, leaving: null });
    return show(perform(left, { kind: "remember-import", id: null }), screen);
  }
  // A review that was left is over: its entry has nothing to show any more.
  if (screen === "import-review") {
    return show(replaceWithScreen(next, lastPrimaryScreen, next.state.historyIndex), lastPrimaryScreen);
  }
  return show(next, screen);
}
