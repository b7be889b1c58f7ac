import { getDeviceStore } from "./deviceStore";
import { type StorageBatchEntry, writeStorageBatch } from "./storedValues";

const ATTEMPTS = 5;

/**
 * Plans a batch from what is stored and writes it, or plans anew when the store has changed meanwhile. The plan may run
 * several times and must write nothing. Browsers show a page what others wrote only between its tasks, so this alone
 * loses changes of other windows: see `withStoredData`.
 */
export function writePlanned<Plan extends { readonly writes: readonly StorageBatchEntry[] }>(
  keys: readonly string[],
  plan: () => Plan,
): Plan {
  for (let attempt = 0; attempt < ATTEMPTS; attempt += 1) {
    const before = readTexts(keys);
    const planned = plan();
    if (readTexts(keys).every((text, index) => text === before[index])) {
      writeStorageBatch(planned.writes);
      return planned;
    }
  }
  throw new Error("Another window kept changing the same data. Nothing was changed here. Try again.");
}

function readTexts(keys: readonly string[]): (string | null)[] {
  const store = getDeviceStore();
  return keys.map((key) => store?.getItem(key) ?? null);
}
