/** Runs a request until its caller gives up or its time is over. Then it fails with the signal's reason or a timeout. */
export async function withTimeLimit<T>(
  longestMs: number,
  signal: AbortSignal | undefined,
  request: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const ending = new AbortController();
  const end = () => ending.abort(signal?.reason);
  const timer = setTimeout(() => ending.abort(new DOMException("It took too long.", TIMEOUT)), longestMs);
  signal?.addEventListener("abort", end);
  try {
    signal?.throwIfAborted();
    return await request(ending.signal);
  } catch (error) {
    throw ending.signal.aborted ? ending.signal.reason : error;
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener("abort", end);
  }
}

const TIMEOUT = "TimeoutError";

export function isTimeout(error: unknown): boolean {
  return error instanceof DOMException && error.name === TIMEOUT;
}
