/*
 * Works out the next step when a control asks for another screen, for Back, or for the way out of
 * Cook or camera setup. The functions take a step and return one, with changed state and with
 * effects for the caller to perform. A move that would leave a review with unsaved work is kept in
 * `leaving` instead, and comes here again with the bypass option once the draft is discarded.
 * Going back in the history changes no screen yet: the screen follows when the browser has
 * arrived.
 */
import { readEntryFlags, readHistoryIndex, readHistoryScreen } from "./historyEntry";
import { isReviewBusy, type NavigationOptions, NO_REVIEW } from "./routing";
import { resolveReturnScreen, type ScreenId } from "./screens";
import { change, perform, replaceWithScreen, type Step, show } from "./step";

/** The one way for controls to change screens. */
export function navigate(step: Step, target: ScreenId, options: NavigationOptions): Step {
  const { activeScreen, lastPrimaryScreen, review } = step.state;
  const leavesReview = activeScreen === "import-review" && target !== "import-review";
  if (leavesReview && !options.bypassImportReviewGuard) {
    if (isReviewBusy(step.state)) return step;
    if (review.dirty || review.unsaved) {
      const request = { kind: "screen", screen: target, options } as const;
      return change(step, { leaving: { request, phase: "asking", error: "" } });
    }
  }

  const { connectionService: service } = options;
  let next = change(step, { started: true, setupOpen: false, initialConnectionService: service ? { service } : null });
  if (leavesReview) next = endReview(next, target);
  if (target === "settings") next = aimSettings(next, options);
  // Cook chosen again while it is open keeps its way back. Coming from another screen it gets a
  // new one below, and any other destination clears it.
  if (options.mode === "destination") {
    next = change(next, {
      destination: { screen: target, reselected: activeScreen === target },
      visit: next.state.visit + 1,
      drawerOpen: false,
      cookReturnContext: target === "cook" ? next.state.cookReturnContext : null,
    });
  } else if (target === activeScreen) {
    // Without destination mode, choosing the open Cook or Shop again leaves it: Pantry, Shop, Shop
    // ends at Pantry.
    if (target === "cook") return returnFromCook(next);
    if (target === "shop") return show(next, next.state.shopReturnScreen);
  }
  if (target !== activeScreen && target === "cook") {
    const screen = resolveReturnScreen(activeScreen, lastPrimaryScreen, "cook");
    next = change(next, { cookReturnContext: options.cookReturnContext ?? { returnTo: "screen", screen } });
  }
  if (target !== activeScreen && target === "shop") {
    next = change(next, { shopReturnScreen: resolveReturnScreen(activeScreen, lastPrimaryScreen, "shop") });
  }
  return show(next, target);
}

/** The review is over. Its entry becomes the target's, so that Back never leads into it again. */
function endReview(step: Step, target: ScreenId): Step {
  const ended = perform(change(step, { review: NO_REVIEW, leaving: null }), { kind: "remember-import", id: null });
  const index = readHistoryIndex(step.entry);
  // Only an entry that is marked as the review's and has an index is rewritten. Any other would
  // lose the screen it stands for.
  if (index === null || readHistoryScreen(step.entry) !== "import-review") return ended;
  return replaceWithScreen(ended, target, index);
}

/**
 * Options left out reset what an earlier move to Settings had set. A camera screen wins over a
 * given target and closes camera setup, which the way back opens again.
 */
function aimSettings(step: Step, options: NavigationOptions): Step {
  const cameraScreen = options.settingsReturnToCameraScreen ?? null;
  return change(step, {
    settingsReturnToConnections: options.settingsReturnToConnections === true,
    settingsReturnToCameraScreen: cameraScreen,
    settingsTarget: cameraScreen
      ? { sectionId: "devices", itemId: "deployment-mode" }
      : (options.settingsTarget ?? { sectionId: null, itemId: null }),
    cameraSetupOpen: cameraScreen ? false : step.state.cameraSetupOpen,
  });
}

/** Back through the page's own history; from its first entry, on to the fallback. */
export function goBack(step: Step, fallback: ScreenId = step.state.lastPrimaryScreen, steps = 1): Step {
  const closed = change(step, { drawerOpen: false, setupOpen: false });
  const { historyReady, historyIndex } = step.state;
  // The fallback passes the review guard like any other move. Otherwise 2.7 steps become a delta
  // of -2, and 0 steps a delta of -1.
  if (!historyReady || historyIndex === 0) return navigate(closed, fallback, {});
  return perform(closed, { kind: "go", delta: -Math.max(1, Math.trunc(steps)) });
}

export function returnFromCook(step: Step): Step {
  const context = step.state.cookReturnContext;
  return show(change(step, { cookReturnContext: null }), context?.returnTo === "screen" ? context.screen : "recipes");
}

/** From the part of Settings that camera setup led to, back to camera setup. */
export function returnToCameraScreen(step: Step): Step {
  const { settingsReturnToCameraScreen: screen, historyReady, historyIndex } = step.state;
  if (!screen) return step;
  // One entry back is right only from the Settings entry that carries this same camera screen.
  // Elsewhere the screen is shown anew, with camera setup opened by the state below.
  const hasCameraEntryBefore =
    historyReady &&
    historyIndex > 0 &&
    readHistoryScreen(step.entry) === "settings" &&
    readEntryFlags(step.entry).provendiSettingsReturnToCameraScreen === screen;
  if (hasCameraEntryBefore) return goBack(step, screen);
  const opened = { settingsReturnToConnections: false, settingsReturnToCameraScreen: null, cameraSetupOpen: true };
  return show(change(step, opened), screen);
}
