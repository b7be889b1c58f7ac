/** The address at which the page opens what was shared. The server sends a share there, and offline the worker does. */
export function offlineShareDestination(shareAddress: string): string {
  const shared = new URL(shareAddress, "http://localhost").searchParams;
  const query = new URLSearchParams({ sharedCapture: "1" });
  for (const name of ["title", "text", "url"]) {
    const value = shared.get(name);
    if (value) query.set(name, value);
  }
  return `/framework?${query}`;
}
