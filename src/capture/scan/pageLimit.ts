const MOST_PAGES = 12;

/** How many pages a scan may hold: as many as asked for, between one and twelve. */
export function resolveCapturePageLimit(limit?: number): number {
  return Math.min(Math.max(Math.trunc(limit ?? 0) || MOST_PAGES, 1), MOST_PAGES);
}
