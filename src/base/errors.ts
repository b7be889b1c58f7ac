/** The sentence of an error for the user, or the fallback. What the browser itself throws has none. */
export function messageOf(error: unknown, fallback: string): string {
  if (error instanceof DOMException) {
    return error.name === "QuotaExceededError" ? `${fallback} This device has no room left for it.` : fallback;
  }
  if (error instanceof TypeError) return fallback;
  return (error instanceof Error && error.message) || fallback;
}
