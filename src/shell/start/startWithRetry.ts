const FIRST_RETRY_MS = 2000;
const LONGEST_RETRY_MS = 30_000;

/**
 * Loads a service and starts it, and tries again after 2, 4, 8 ... 30 seconds while either fails. Returns the function
 * that cancels: it stops what was started. `guard` says whether the work is still wanted.
 */
export function startWithRetry<Module>(
  load: () => Promise<Module>,
  start: (module: Module) => (() => void) | undefined,
  onError: (error: unknown) => void,
  guard: () => boolean = () => true,
): () => void {
  let delay = FIRST_RETRY_MS;
  let cancelled = false;
  let stop: (() => void) | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isWanted = () => !cancelled && guard();

  async function attempt(): Promise<void> {
    if (!isWanted()) return;
    try {
      const module = await load();
      if (!isWanted()) return;
      stop = start(module);
      // Starting may itself have led to the cancellation.
      if (cancelled) stop?.();
    } catch (error) {
      if (!isWanted()) return;
      onError(error);
      if (!isWanted()) return;
      timer = setTimeout(attempt, delay);
      delay = Math.min(LONGEST_RETRY_MS, 2 * delay);
    }
  }

  void Promise.resolve().then(attempt);
  return () => {
    if (cancelled) return;
    cancelled = true;
    clearTimeout(timer);
    stop?.();
  };
}
