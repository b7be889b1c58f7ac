/** The sentence of an error for the user, or the fallback. What the browser itself throws has none. */
export function messageOf(error: unknown, fallback: string): string {
  if (isQuotaError(error)) return `${fallback} This device has no room left for it.`;
  if (error instanceof DOMException || error instanceof TypeError) return fallback;
  return (error instanceof Error && error.message) || fallback;
}

/** Whether the browser has no room for what it was given. */
export function isQuotaError(error: unknown): boolean {
  if (typeof error !== "object" || error === null) return false;
  const { name, code } = error as { name?: unknown; code?: unknown };
  return name === "QuotaExceededError" || name === "NS_ERROR_DOM_QUOTA_REACHED" || code === 22 || code === 1014;
}
