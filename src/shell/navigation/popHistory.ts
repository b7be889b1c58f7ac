import { mergeHistoryScreenState, readEntryFlags, readHistoryIndex, readHistoryScreen } from "./historyEntry";
import { mayLeaveReview, reviewRestored } from "./importReviewGuard";
import { isReviewBusy, type Leaving, NO_REVIEW } from "./routing";
import type { ScreenId } from "./screens";
import { change, entryFlags, perform, replaceWithScreen, type Step, show } from "./step";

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
    return screen ? arrive(step, screen, index) : countEntry(step);
  }
  // The entry reached stands after the review's, and the review's new one after that.
  if (screen === null || index === null) return pushReviewAgain(step, historyIndex + 2);
  if (index === historyIndex) return pushReviewAgain(step, historyIndex + 1, screen);
  return turnBack(step, historyIndex, index, screen);
}

/** A link within the page has added an entry. Counted like the others, it lets every later move land where it aims. */
function countEntry(step: Step): Step {
  const { activeScreen, historyIndex, historyReady } = step.state;
  if (!historyReady) return step;
  const entry = { ...mergeHistoryScreenState(step.entry, activeScreen, historyIndex + 1), ...entryFlags(step.state) };
  return perform(change(step, { historyIndex: historyIndex + 1 }), { kind: "replace", entry });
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

/** The review has got another entry under it: a move that waits for its user still leads where it did. */
function keepAim(step: Step, indexBefore: number): Step {
  const { leaving, historyIndex } = step.state;
  if (leaving?.request.kind !== "history") return step;
  const request = { ...leaving.request, delta: leaving.request.delta + indexBefore - historyIndex };
  return change(step, { leaving: { ...leaving, request } });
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
  if (screen === activeScreen) return keepAim(next, historyIndex);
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
