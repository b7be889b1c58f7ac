import type { ImportQueueNotice } from "./sentRecipes";

export interface ImportQueuePageState {
  /** The page takes input. */
  readonly ready: boolean;
  readonly reviewing: boolean;
  readonly currentImportRecipeId: string | null;
  readonly reviewBusy: boolean;
  readonly navigationPending: boolean;
  readonly otherWorkOpen: boolean;
}

export interface ImportQueueHost {
  /** How the page stands at this very moment. */
  getState(): ImportQueuePageState;
  /** Opens the review. Says whether it is on its way: something may have come up. */
  open(id: string): boolean;
  /** Asks whether the open review may be given up for this recipe. */
  offer(id: string): void;
  show(notice: ImportQueueNotice | null): void;
}

const MOST_HANDLED = 64;
const RETRY_MS = 250;

const STARTING = "Please wait — opening your kitchen before the imported recipe.";
const OCCUPIED = "A recipe is waiting. Finish or close your current task to open its Import Review.";
const REVIEWING = "Another recipe is waiting. Save or cancel this review, or choose Review next recipe.";

/** Opens recipes that were sent here one after the other, and never over anything that somebody is at. */
export function createImportQueue(host: ImportQueueHost) {
  let waiting: readonly string[] = [];
  let handled: readonly string[] = [];
  /** For which recipe the open review was to be given up. Nobody is asked the same again by itself. */
  let offered: string | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;

  function attempt(): void {
    const [first] = waiting;
    const state = host.getState();
    const { currentImportRecipeId: current } = state;
    if (first === undefined) settle();
    else if (current === first) finish(first);
    else if (!state.ready) host.show({ text: STARTING });
    else if (state.reviewBusy || state.navigationPending || state.otherWorkOpen) host.show({ text: OCCUPIED });
    else if (state.reviewing) offer(first, JSON.stringify([current, first]));
    else if (host.open(first)) finish(first);
  }

  function offer(id: string, pair: string): void {
    host.show({ text: REVIEWING, onReviewNext });
    if (offered === pair) return;
    offered = pair;
    host.offer(id);
  }

  function finish(id: string): void {
    waiting = waiting.filter((other) => other !== id);
    handled = [...handled, id].slice(-MOST_HANDLED);
    offered = undefined;
    settle();
  }

  function settle(): void {
    if (waiting.length > 0) return;
    clearInterval(timer);
    timer = undefined;
    host.show(null);
  }

  function onReviewNext(): void {
    offered = undefined;
    attempt();
  }

  return {
    add(ids: readonly string[]): void {
      waiting = [...new Set([...waiting, ...ids.filter((id) => !handled.includes(id))])];
      if (waiting.length === 0) return;
      timer ??= setInterval(attempt, RETRY_MS);
      attempt();
    },
    stop(): void {
      waiting = [];
      settle();
    },
  };
}
