import { createStore, type StoreApi } from "zustand/vanilla";
import { assertDataEpochCurrent, readDataEpoch } from "../storage/dataEpoch";
import type { Router } from "./navigation/router";
import type { NavigationOptions } from "./navigation/routing";

/** What the check of a recipe before cooking came to. */
export type CookCheck =
  | {
      readonly outcome: "open";
      readonly options?: NavigationOptions;
      /** Makes the recipe the one that Cook shows. */
      readonly begin?: (() => void) | undefined;
    }
  /** The recipe holds something that the household excluded. */
  | { readonly outcome: "excluded"; readonly notice: string }
  | { readonly outcome: "refused"; readonly error: string };

type CookOpeningState =
  | { readonly step: "closed" }
  | { readonly step: "checking" }
  | { readonly step: "excluded" | "refused"; readonly text: string };

export interface CookOpening {
  readonly state: StoreApi<CookOpeningState>;
  open(check: () => Promise<CookCheck>): Promise<void>;
  close(): void;
}

const FAILED = "Cooking could not open. Nothing was changed by this action. Try Cook again.";
/** A check that takes no longer than this is never spoken of. */
const UNNOTICED_MS = 150;

/**
 * Opens cook mode once a recipe has been checked. Whoever moves on, closes the dialog or asks again meanwhile has
 * given up the check that runs: it shows nothing and opens nothing.
 */
export function createCookOpening(router: Router): CookOpening {
  const state = createStore<CookOpeningState>(() => ({ step: "closed" }));
  let wanted: object | undefined;

  function close(): void {
    wanted = undefined;
    state.setState({ step: "closed" }, true);
  }

  async function open(check: () => Promise<CookCheck>): Promise<void> {
    close();
    const request = {};
    wanted = request;
    const show = (next: CookOpeningState) => {
      if (wanted === request) state.setState(next, true);
    };
    const noticed = setTimeout(() => show({ step: "checking" }), UNNOTICED_MS);
    try {
      const epoch = readDataEpoch();
      const result = await check();
      assertDataEpochCurrent(epoch);
      if (result.outcome === "excluded") show({ step: "excluded", text: result.notice });
      else if (result.outcome === "refused") show({ step: "refused", text: result.error });
      else if (wanted === request) {
        result.begin?.();
        router.send({ type: "navigate", target: "cook", options: result.options });
      }
    } catch (error) {
      console.error("[Provendi] Cook mode could not open.", error);
      show({ step: "refused", text: FAILED });
    } finally {
      clearTimeout(noticed);
    }
  }

  router.state.subscribe(({ moves }, before) => {
    if (moves !== before.moves) close();
  });
  return { state, open, close };
}
