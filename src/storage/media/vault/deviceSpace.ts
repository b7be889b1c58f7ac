/** Asks the platform to keep this origin's data. Nothing waits for the answer, which may be the user's to give. */
export function requestPersistentStorage(): void {
  const storage = globalThis.navigator?.storage;
  void (async () => {
    if (!(await storage?.persisted?.())) await storage?.persist?.();
  })().catch(() => undefined);
}

/** What the platform says of the device's room, in bytes. Null where it says nothing. */
export async function readStorageEstimate(): Promise<{ usage: number; quota: number } | null> {
  try {
    const estimate = await globalThis.navigator?.storage?.estimate?.();
    return estimate ? { usage: estimate.usage ?? 0, quota: estimate.quota ?? 0 } : null;
  } catch {
    return null;
  }
}

/** Whether the device keeps some room free when so many characters are added to the media database. */
export function hasRoomFor(characters: number, usage: number, quota: number, leastFreeBytes: number): boolean {
  return characters <= 0 || quota <= 0 || quota - usage > Math.max(leastFreeBytes, 2.5 * characters);
}

/** Throws the message for the share that is used. A device that says nothing of its room stops no save. */
export async function assertRoomFor(
  characters: number,
  leastFreeBytes: number,
  describe: (percentage: number) => string,
): Promise<void> {
  const estimate = characters > 0 ? await readStorageEstimate() : null;
  if (!estimate || hasRoomFor(characters, estimate.usage, estimate.quota, leastFreeBytes)) return;
  throw new Error(describe(toPercentage(estimate.usage / estimate.quota)));
}

/** The message once four fifths of the device are used, counting the characters that are still to come. */
export async function warnOfFullDevice(
  pendingCharacters: number,
  describe: (percentage: number) => string,
): Promise<string | null> {
  const estimate = await readStorageEstimate();
  if (!estimate || estimate.quota <= 0) return null;
  const share = (estimate.usage + 2 * Math.max(0, pendingCharacters)) / estimate.quota;
  return share < 0.8 ? null : describe(toPercentage(share));
}

function toPercentage(share: number): number {
  return Math.min(100, Math.max(1, Math.round(100 * share)));
}
