/**
 * A short text as the store has it at the moment. It may be out of date until `restoreDeviceStore` is through, so it is
 * only for how the page looks until then.
 */
export function readAhead(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}
