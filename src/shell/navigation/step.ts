import type { PlainRecord } from "../../base/guards";
import { type EntryFlags, mergeHistoryScreenState, screenAddress } from "./historyEntry";
import type { RoutingState } from "./routing";
import { isPrimaryScreen, type ScreenId } from "./screens";

/** What the browser has to do after a transition, in this order. */
export type RoutingEffect =
  | { readonly kind: "push"; readonly entry: PlainRecord; readonly address: string }
  /** Without an address the entry keeps its own. */
  | { readonly kind: "replace"; readonly entry: PlainRecord; readonly address?: string }
  | { readonly kind: "go"; readonly delta: number }
  /** The import under review opens again when this window is reloaded. */
  | { readonly kind: "remember-import"; readonly id: string | null }
  | { readonly kind: "discard-draft"; readonly id: string | null }
  /** Goes back to the review, which the browser has to reach within a moment. */
  | { readonly kind: "restore"; readonly delta: number };

/** A transition under way: the state so far, the entry as the effects will leave it, and the effects. */
export interface Step {
  readonly state: RoutingState;
  readonly entry: unknown;
  readonly effects: readonly RoutingEffect[];
}

export function change(step: Step, patch: Partial<RoutingState>): Step {
  return { ...step, state: { ...step.state, ...patch } };
}

export function show(step: Step, screen: ScreenId): Step {
  return change(step, {
    activeScreen: screen,
    lastPrimaryScreen: isPrimaryScreen(screen) ? screen : step.state.lastPrimaryScreen,
  });
}

export function perform(step: Step, effect: RoutingEffect): Step {
  const entry = effect.kind === "push" || effect.kind === "replace" ? effect.entry : step.entry;
  return { ...step, entry, effects: [...step.effects, effect] };
}

/** Makes the current entry one of this screen, so that going back never leads to what stood there. */
export function replaceWithScreen(step: Step, screen: ScreenId, index: number): Step {
  const entry = mergeHistoryScreenState(step.entry, screen, index);
  return perform(step, { kind: "replace", entry, address: screenAddress(screen) });
}

export function pushScreen(step: Step, screen: ScreenId, index: number): Step {
  const entry = { ...mergeHistoryScreenState(step.entry, screen, index), ...entryFlags(step.state) };
  const pushed = perform(step, {
    kind: "push",
    entry: { ...entry, provendiHelpHistoryDepth: 0 },
    address: screenAddress(screen),
  });
  return change(pushed, { historyIndex: index });
}

export function entryFlags(state: RoutingState): EntryFlags {
  const inSettings = state.activeScreen === "settings";
  return {
    provendiSettingsReturnToConnections: inSettings && state.settingsReturnToConnections,
    provendiSettingsReturnToCameraScreen: inSettings ? state.settingsReturnToCameraScreen : null,
    provendiCameraSetupOpen: state.cameraSetupOpen,
  };
}
