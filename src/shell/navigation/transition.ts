import { mergeHistoryScreenState, readEntryFlags, readHistoryIndex, readHistoryScreen } from "./historyEntry";
import {
  discardReview,
  draftDiscarded,
  keepReviewing,
  offerReview,
  openReview,
  restoreLate,
} from "./importReviewGuard";
import { goBack, navigate, returnFromCook, returnToCameraScreen } from "./moves";
import { popHistory } from "./popHistory";
import type { NavigationOptions, ReviewReport, RoutingState } from "./routing";
import type { PrimaryScreenId, ScreenId } from "./screens";
import { chooseStartRoute } from "./startRoute";
import { change, entryFlags, perform, pushScreen, type Step, show } from "./step";

/** Everything that moves the page. */
export type RoutingEvent =
  | { readonly type: "start"; readonly query: string; readonly rememberedImportId: string | null }
  /** The records are read and the device is known. */
  | { readonly type: "ready"; readonly startScreen: PrimaryScreenId | null }
  | { readonly type: "navigate"; readonly target: ScreenId; readonly options?: NavigationOptions }
  | { readonly type: "back"; readonly fallback?: ScreenId; readonly steps?: number }
  /** The browser has reached another entry. */
  | { readonly type: "pop" }
  | { readonly type: "return-from-cook" }
  | { readonly type: "return-to-camera" }
  | {
      readonly type: "open";
      readonly layers: Partial<Pick<RoutingState, "drawerOpen" | "cameraSetupOpen" | "setupOpen">>;
    }
  | { readonly type: "review"; readonly report: ReviewReport }
  /** An import has a draft to review. */
  | { readonly type: "open-review"; readonly id: string }
  /** The same for one that was sent here while another is under review. */
  | { readonly type: "offer-review"; readonly id: string }
  | { readonly type: "keep-reviewing" }
  | { readonly type: "discard-review" }
  | { readonly type: "draft-discarded"; readonly error?: string }
  | { readonly type: "restore-late" };

/** The page after an event, with what the browser has to do. `entry` is the state of the browser's current entry. */
export function transition(state: RoutingState, event: RoutingEvent, entry: unknown): Step {
  const after = handle({ state, entry, effects: [] }, event);
  const moved = event.type === "navigate" || after.state.activeScreen !== state.activeScreen;
  const counted = moved ? change(after, { moves: state.moves + 1, cameThroughHistory: event.type === "pop" }) : after;
  return event.type === "pop" ? counted : writeHistory(counted, state);
}

function handle(step: Step, event: RoutingEvent): Step {
  switch (event.type) {
    case "start":
      return chooseStartRoute(step, event.query, event.rememberedImportId);
    case "ready":
      return chooseFirstScreen(step, event.startScreen);
    case "navigate":
      return navigate(step, event.target, event.options ?? {});
    case "back":
      return goBack(step, event.fallback, event.steps);
    case "pop":
      return popHistory(step);
    case "return-from-cook":
      return returnFromCook(step);
    case "return-to-camera":
      return returnToCameraScreen(step);
    case "open":
      return change(step, event.layers);
    case "review":
      return change(step, { review: { ...step.state.review, ...event.report } });
    case "open-review":
      return openReview(step, event.id);
    case "offer-review":
      return offerReview(step, event.id);
    case "keep-reviewing":
      return keepReviewing(step);
    case "discard-review":
      return discardReview(step);
    case "draft-discarded":
      return draftDiscarded(step, event.error);
    case "restore-late":
      return restoreLate(step);
  }
}

function chooseFirstScreen(step: Step, startScreen: PrimaryScreenId | null): Step {
  if (step.state.historyReady) return step;
  const first = step.state.started || !startScreen ? step : show(step, startScreen);
  // After a reload the entry keeps its index, so that those before and after it keep their order.
  const index = readHistoryIndex(step.entry) ?? 0;
  const entry = {
    ...mergeHistoryScreenState(step.entry, first.state.activeScreen, index),
    ...entryFlags(first.state),
  };
  const ready = change(first, { started: true, historyReady: true, historyIndex: index });
  return perform(ready, { kind: "replace", entry });
}

/** A new screen gets a new entry; on the same screen, the entry follows what is open over it. */
function writeHistory(step: Step, before: RoutingState): Step {
  const { state, entry } = step;
  const changed =
    state.activeScreen !== before.activeScreen ||
    state.cameraSetupOpen !== before.cameraSetupOpen ||
    state.settingsReturnToConnections !== before.settingsReturnToConnections ||
    state.settingsReturnToCameraScreen !== before.settingsReturnToCameraScreen;
  if (!state.historyReady || !changed) return step;

  const flags = entryFlags(state);
  const stored = readEntryFlags(entry);
  // Camera setup over Settings has led on to another part of Settings, which is a step of its own.
  const ledOnWithinSettings =
    flags.provendiSettingsReturnToCameraScreen === "settings" &&
    stored.provendiCameraSetupOpen &&
    !state.cameraSetupOpen;
  if (readHistoryScreen(entry) !== state.activeScreen || ledOnWithinSettings) {
    return pushScreen(step, state.activeScreen, state.historyIndex + 1);
  }
  const own = mergeHistoryScreenState(entry, state.activeScreen, state.historyIndex);
  return perform(step, { kind: "replace", entry: { ...own, ...flags } });
}
