import type { Page } from "../../shell/pagePart";
import { recoverPendingProvendiHouseholdSetup } from "./membership";
import { isSyncAllowed } from "./versionGate";

const FIRST_MS = 600;
const RETRIES_MS = [5000, 15_000, 30_000, 60_000];

/** Ends the creation or join of a household that was cut off, as soon as the service answers. */
export default function finishInterruptedSetup(page: Page): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let failures = 0;
  let isOver = false;
  let isRunning = false;

  const schedule = (delay: number) => {
    if (!isOver) timer ??= setTimeout(attempt, delay);
  };
  const attempt = async () => {
    timer = undefined;
    // Whatever is in the way now tells when it is gone.
    if (isOver || isRunning || !navigator.onLine || !isSyncAllowed(page)) return;
    isRunning = true;
    try {
      await recoverPendingProvendiHouseholdSetup();
      stop();
    } catch {
      schedule(RETRIES_MS[failures] ?? RETRIES_MS.at(-1)!);
      failures += 1;
    } finally {
      isRunning = false;
    }
  };
  const tryNow = () => schedule(0);
  const stop = () => {
    isOver = true;
    clearTimeout(timer);
    unfollow();
    window.removeEventListener("online", tryNow);
    window.removeEventListener("focus", tryNow);
  };
  const unfollow = page.kept.subscribe(() => {
    if (failures === 0 && isSyncAllowed(page)) tryNow();
  });
  window.addEventListener("online", tryNow);
  window.addEventListener("focus", tryNow);
  schedule(FIRST_MS);
  return stop;
}
