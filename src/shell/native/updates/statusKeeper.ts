import type { Page } from "../../pagePart";
import { type NativeUpdateState, type NativeUpdates, nativeUpdates } from "./nativeUpdates";

/** So long a good answer stands, however often somebody comes back to the window. */
const FRESH_MS = 30_000;
/** Nobody waits longer for an app or a server that says nothing. A later answer still counts. */
export const LONGEST_CHECK_MS = 12_000;

export type StatusKeeper = ReturnType<typeof createStatusKeeper>;

/** What the page knows of the installed app, and when it last heard something good. */
export function createStatusKeeper({ kept }: Pick<Page, "kept">) {
  let succeededAt = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;

  const read = () => kept.get(nativeUpdates).status;
  const publish = (change: Partial<NativeUpdates>) => {
    if (!isOver) kept.set(nativeUpdates, { ...kept.get(nativeUpdates), ...change });
  };
  const store = (status: NativeUpdateState) => {
    clearTimeout(timer);
    publish({ status });
    return status;
  };

  return {
    read,
    publish,
    store,
    isFresh: () => Date.now() - succeededAt < FRESH_MS,
    forgetSuccess: () => {
      succeededAt = 0;
    },
    startChecking(change: Partial<NativeUpdateState> = {}): void {
      store({ ...read(), ...change, state: "checking" });
      timer = setTimeout(() => store({ ...read(), state: "unavailable" }), LONGEST_CHECK_MS);
    },
    succeed(status: NativeUpdateState): NativeUpdateState {
      if (status.state === "current" || status.state === "update-available") succeededAt = Date.now();
      return store(status);
    },
    /** An update that is known stays on offer. Whoever asked hears of the failure. */
    fail(status: NativeUpdateState): NativeUpdateState {
      succeededAt = 0;
      const before = read();
      const isSameApp = before.platform === status.platform && before.installedVersion === status.installedVersion;
      const isPending = before.state === "update-available" && isSameApp;
      store(isPending ? { ...before, checkedAt: status.checkedAt } : status);
      return status;
    },
    stop(): void {
      isOver = true;
      clearTimeout(timer);
    },
  };
}

export function nameFailure(): "offline" | "unavailable" {
  return navigator.onLine ? "unavailable" : "offline";
}

export function now(): string {
  return new Date().toISOString();
}

/** How an app is asked about its updates, and told to install one. */
export interface Updater {
  /** Never rejects. */
  check(): Promise<NativeUpdateState>;
  install(): void;
  stop(): void;
}

/** So long a button says that the app is taking over. */
export const HAND_OVER_MS = 8000;
