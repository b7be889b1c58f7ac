import { saveRecipeToVault } from "../src/recipes/vault/vaultSaves";
import { readRecipeVault } from "../src/recipes/vault/vaultStore";
import { STORAGE_KEYS } from "../src/storage/keys";
import { readStoredValue, writeStorageBatch, writeStoredValue } from "../src/storage/storedValues";
import { withStoredData } from "../src/storage/withStoredData";
import { createHousehold } from "./household";
import { median } from "./measure";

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
  return median(ratios);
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

/** Saving one of 2,000 recipes until it outlives the browser, as a multiple of saving it without the second copy. */
export async function measureCopy(): Promise<number> {
  await withStoredData(storeRecipes);
  const { indexedDB } = globalThis;
  const times = { with: [] as number[], without: [] as number[] };
  for (let round = 0; round < 60; round += 1) {
    const way = round % 2 ? "with" : "without";
    Object.defineProperty(globalThis, "indexedDB", {
      value: way === "with" ? indexedDB : undefined,
      configurable: true,
    });
    const start = performance.now();
    await withStoredData(() => {
      const recipe = readRecipeVault().value[round * 30]!;
      return saveRecipeToVault({ ...recipe, notes: `${recipe.notes} ${round}` });
    });
    // Either way the browser tidies its memory first.
    await new Promise((resolve) => setTimeout(resolve));
    times[way].push(performance.now() - start);
  }
  return median(times.with) / median(times.without);
}

function time(work: () => void): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}
