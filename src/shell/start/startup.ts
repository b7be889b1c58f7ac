/*
 * Holds the state of the page's start and derives from it what may run, what the welcome shows and
 * when input is taken. Other code reports readiness by setting flags in the store. A subscriber
 * inside `createStartup` answers each change: it runs the welcome's clock and sets the flags that
 * lead from the sequence through the welcome to the exit. Input is possible once `animated` is
 * cleared at the end, or at once if the data failed.
 */
import { createStore, type StoreApi } from "zustand/vanilla";
import type { Readiness } from "../pagePart";
import type { StartupPhase } from "../ui";

export interface StartupState {
  /** The page runs in the browser: what was drawn ahead of time has been taken over. */
  readonly mounted: boolean;
  readonly dataReady: boolean;
  readonly dataFailed: boolean;
  readonly deviceReady: boolean;
  /** The animated welcome is in use. */
  readonly animated: boolean;
  /** The welcome may only play once the page is ready. */
  readonly holdUntilReady: boolean;
  readonly welcomeReached: boolean;
  readonly minimumElapsed: boolean;
  readonly exiting: boolean;
}

const INITIAL: StartupState = {
  mounted: false,
  dataReady: false,
  dataFailed: false,
  deviceReady: false,
  animated: false,
  holdUntilReady: false,
  welcomeReached: false,
  minimumElapsed: false,
  exiting: false,
};

/**
 * Both are counted from the moment the welcome begins to play, not from the page's start.
 */
const WELCOME_AT_MS = 3850;
const SHORTEST_WELCOME_MS = 4500;
const EXIT_MS = 420;

export function isStartupReady(state: StartupState): boolean {
  return state.mounted && state.dataReady && state.deviceReady;
}

export function hasReadiness(state: StartupState, readiness: Readiness): boolean {
  switch (readiness) {
    case "data":
      return state.dataReady;
    case "device":
      return state.deviceReady;
    case "startup":
      return isStartupReady(state);
    case "interactive":
      return isStartupReady(state) && !state.animated;
  }
}

/** An error can be answered too: nothing may lie over its button. */
export function takesInput(state: StartupState): boolean {
  return state.dataFailed || hasReadiness(state, "interactive");
}

export function isWelcomePlaying(state: StartupState): boolean {
  // A held welcome stops playing when readiness is lost again, which also stops its clock.
  return state.animated && state.mounted && (!state.holdUntilReady || isStartupReady(state));
}

export function welcomePhase(state: StartupState): StartupPhase {
  if (state.exiting) return "exiting";
  return state.welcomeReached ? "welcome" : "sequence";
}

/**
 * Names the first thing still waited for, in the order page, data, device. The last text also
 * stands when all are ready.
 */
export function startupTexts(state: StartupState): { message: string; detail: string } {
  if (!state.mounted) {
    return { message: "Starting Provendi...", detail: "Opening the app and checking its saved files." };
  }
  if (!state.dataReady) {
    return {
      message: "Loading your kitchen...",
      detail: "Please wait while your pantry, recipes, and saved photos are prepared.",
    };
  }
  return {
    message: "Preparing this device...",
    detail: "Your kitchen is ready. Provendi is applying this device's settings.",
  };
}

/** The steps of the start, with the clock of the animated welcome. */
export function createStartup(): StoreApi<StartupState> {
  const store = createStore<StartupState>(() => INITIAL);
  let timers: ReturnType<typeof setTimeout>[] = [];

  store.subscribe((state) => {
    const playing = isWelcomePlaying(state);
    // The list stays filled after its timers have fired, so later changes don't start the clock
    // twice.
    if (playing && timers.length === 0) {
      timers = [
        setTimeout(() => store.setState({ welcomeReached: true }), WELCOME_AT_MS),
        setTimeout(() => store.setState({ minimumElapsed: true }), SHORTEST_WELCOME_MS),
      ];
    }
    if (!playing && timers.length > 0) {
      for (const timer of timers) clearTimeout(timer);
      timers = [];
    }
    // Ready at 1000 ms, the exit waits for the minimum at 4500. Ready at 6000, it begins at 6000.
    if (playing && !state.exiting && state.welcomeReached && state.minimumElapsed && isStartupReady(state)) {
      // This calls the subscriber again before it returns. The check of `exiting` above keeps that
      // call from beginning a second exit.
      store.setState({ exiting: true });
      setTimeout(() => store.setState({ animated: false }), EXIT_MS);
    }
  });
  return store;
}
