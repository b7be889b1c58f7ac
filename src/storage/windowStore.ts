/**
 * What only this window remembers: it survives a reload and ends with the window. Little of it is worth an error, so a
 * browser that keeps nothing simply has nothing.
 */
export function readWindowValue(key: string): string | null {
  try {
    return sessionStorage.getItem(key);
  } catch {
    return null;
  }
}

/** Keeps a value, or forgets it when there is none. */
export function keepWindowValue(key: string, value: string | null): void {
  try {
    if (value === null) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, value);
  } catch {
    // Storage is full or switched off.
  }
}

/** The same for a value that the user's next step relies on: throws when it can't be kept. */
export function requireWindowValue(key: string, value: string): void {
  sessionStorage.setItem(key, value);
}

export function forgetWindowValues(): void {
  try {
    sessionStorage.clear();
  } catch {
    // Then it has kept nothing.
  }
}
