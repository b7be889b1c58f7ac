import { getDeviceStore } from "./deviceStore";
import { type StorageBatchEntry, writeStorageBatch } from "./storedValues";

const ATTEMPTS = 5;

/**
 * Plans a batch from what is stored and writes it, unless another window changed one of the keys meanwhile: then it
 * plans anew, so that neither window's records are lost. The plan may run several times and must write nothing.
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
