import { messageOf } from "../../base/errors";
import type { Page, ServiceRun } from "../../shell/pagePart";
import { assertDataEpochCurrent } from "../../storage/dataEpoch";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";
import { withStoredData } from "../../storage/withStoredData";
import { readCleanupPolicy } from "./cleanupPolicy";
import { cleanupTrouble } from "./cleanupTrouble";

const SETTLED_MS = 100;
const NEXT_TRY_MS = 60_000;
/** Browsers take no longer waits. */
const LONGEST_WAIT_MS = 2 ** 31 - 1;

const FOLLOWED = [
  STORAGE_KEYS.shoppingHistory,
  STORAGE_KEYS.automaticShopping,
  STORAGE_KEYS.stockPurchases,
  STORAGE_KEYS.householdSettings,
];

/** Looks when the next trip is due, and sleeps until then or until something changes. Nothing goes behind a hidden page. */
export default function keepTripsTidy(page: Page, { signal, epoch }: ServiceRun): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const lookAgain = (delay: number) => {
    clearTimeout(timer);
    if (!signal.aborted) timer = setTimeout(run, Math.min(delay, LONGEST_WAIT_MS));
  };

  async function run(): Promise<void> {
    if (document.hidden) return;
    try {
      if (!readCleanupPolicy().enabled) return tell("");
      const { cleanUpShoppingTrips } = await import("./cleanUpTrips");
      const { nextAt } = await withStoredData(() => {
        signal.throwIfAborted();
        assertDataEpochCurrent(epoch);
        return cleanUpShoppingTrips();
      });
      tell("");
      if (nextAt !== undefined) lookAgain(nextAt - Date.now());
    } catch (error) {
      if (signal.aborted) return;
      tell(messageOf(error, "Saved shopping work could not resume. Provendi will retry automatically."));
      lookAgain(NEXT_TRY_MS);
    }
  }
  const tell = (message: string) => {
    if (page.kept.get(cleanupTrouble) !== message) page.kept.set(cleanupTrouble, message);
  };

  const listening = new AbortController();
  document.addEventListener("visibilitychange", () => lookAgain(SETTLED_MS), { signal: listening.signal });
  const unfollow = followStoredKeys(FOLLOWED, () => lookAgain(SETTLED_MS));
  void run();
  return () => {
    clearTimeout(timer);
    listening.abort();
    unfollow();
  };
}
