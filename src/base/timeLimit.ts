const TIMEOUT = "TimeoutError";

/**
 * Runs a work until its caller gives up or its time is over, if it has any limit, whether or not it heeds the signal that it gets. Then it
 * fails with the caller's reason, or with what stands for a timeout.
 */
export async function withTimeLimit<T>(
  longestMs: number | undefined,
  signal: AbortSignal | undefined,
  work: (signal: AbortSignal) => Promise<T>,
  tooSlow: Error = new DOMException("It took too long.", TIMEOUT),
): Promise<T> {
  const ending = new AbortController();
  const end = () => ending.abort(signal?.reason);
  const timer = longestMs === undefined ? undefined : setTimeout(() => ending.abort(tooSlow), longestMs);
  signal?.addEventListener("abort", end);
  const ended = new Promise<never>((_, reject) => {
    ending.signal.addEventListener("abort", () => reject(ending.signal.reason));
  });
  try {
    signal?.throwIfAborted();
    return await Promise.race([ended, work(ending.signal)]);
  } catch (error) {
    // The work's own failure tells less than why it was ended.
    throw ending.signal.aborted ? ending.signal.reason : error;
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener("abort", end);
  }
}

export function isTimeout(error: unknown): boolean {
  return error instanceof DOMException && error.name === TIMEOUT;
}
