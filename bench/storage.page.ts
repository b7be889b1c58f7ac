import { STORAGE_KEYS } from "../src/storage/keys";
import { readStoredValue, writeStorageBatch, writeStoredValue } from "../src/storage/storedValues";
import { createHousehold } from "./household";

// What the store costs in a real browser.

/** A batch of ten values, as a multiple of writing them bare. */
export function measureBatch(): number {
  const keys = Object.values(STORAGE_KEYS).slice(0, 10);
  const createEntries = (round: string) =>
    keys.map((key) => ({ key, serializedValue: JSON.stringify(`${round} ${key}`.padEnd(99_998, "x")) }));
  const ratios = Array.from({ length: 200 }, (_, round) => {
    const bare = createEntries(`bare ${round}`);
    const batch = createEntries(`batch ${round}`);
    const bareTime = time(() => {
      for (const { key, serializedValue } of bare) localStorage.setItem(key, serializedValue);
    });
    return time(() => writeStorageBatch(batch)) / bareTime;
  });
  return ratios.sort((a, b) => a - b)[ratios.length / 2]!;
}

export function storeRecipes(): void {
  writeStoredValue(STORAGE_KEYS.recipes, createHousehold().recipes(2000));
}

/** How many times as fast they are read again as at first in this window. */
export function measureReads(): number {
  const read = () => readStoredValue(STORAGE_KEYS.recipes, []);
  const first = time(read);
  const times = 10_000;
  const next = time(() => {
    for (let count = 0; count < times; count += 1) read();
  });
  return (first * times) / next;
}

function time(work: () => void): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}
