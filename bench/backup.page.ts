import { inspectBackup } from "../src/backup/inspectBackup";
import { makeFullBackup } from "../src/backup/makeBackup";
import { restoreFullBackup } from "../src/backup/restoreBackup";
import pantryBackup from "../src/pantry/backup";
import recipesBackup from "../src/recipes/backup";
import { parseStockLedger, type StockLedger, serializeStockLedger } from "../src/stock/ledgerFormat";
import { STORAGE_KEYS } from "../src/storage/keys";
import { saveRecipeSourceMedia } from "../src/storage/media/records/sourceMedia";
import { toDataUrl } from "../src/storage/media/vault/vaultObject";
import { replaceStoredTexts } from "../src/storage/storedValues";
import { withStoredData } from "../src/storage/withStoredData";
import { createHousehold } from "./household";

// What backups cost in a real browser.

const SUBJECTS = [pantryBackup, recipesBackup];
const PHOTO_BYTES = 100_000;
/** Of one recipe. */
const PAGES = 10;

interface Kitchen {
  readonly recipes: readonly object[];
  readonly ledger: StockLedger;
}

/** As screens do it: from the records. */
async function write({ recipes, ledger }: Kitchen): Promise<void> {
  await withStoredData(() => {
    const texts = new Map([
      [STORAGE_KEYS.recipes as string, JSON.stringify(recipes)],
      [STORAGE_KEYS.pantryStockLedger as string, serializeStockLedger(ledger)],
    ]);
    replaceStoredTexts(texts);
  });
}

async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** Each time another kitchen is there before. */
export async function compareRestoring(): Promise<number> {
  const [one, other] = [1, 2].map((seed): Kitchen => {
    const household = createHousehold(seed);
    return { recipes: household.recipes(2000), ledger: parseStockLedger(household.stockLedger(20_000))!.ledger };
  }) as [Kitchen, Kitchen];
  await write(one);
  const { file, fileName } = await makeFullBackup(SUBJECTS);
  const ratios: number[] = [];
  for (let round = 0; round < 3; round += 1) {
    const writing = await timeOf(() => write(other));
    const restoring = await timeOf(async () =>
      restoreFullBackup(await inspectBackup(new File([file], fileName), SUBJECTS), SUBJECTS),
    );
    ratios.push(restoring / writing);
  }
  return ratios.sort((a, b) => a - b)[1]!;
}

/** The most memory that the page has in use while it works. */
async function measureMemory(work: () => Promise<unknown>): Promise<number> {
  const { gc } = globalThis as unknown as { gc: () => void };
  const used = () => {
    gc();
    // The buffers that were found free are only given back by the next one.
    gc();
    return (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize;
  };
  let most = 0;
  let isOver = false;
  const watch = (async () => {
    while (!isOver) {
      await new Promise((resolve) => setTimeout(resolve, 200));
      most = Math.max(most, used());
    }
  })();
  await work();
  isOver = true;
  await watch;
  return most;
}

/** Recipes with their photographed pages. */
async function fillWithPhotos(count: number): Promise<void> {
  const pages = Array.from({ length: count }, (_, at) => {
    const photo = new Uint8Array(PHOTO_BYTES).fill(1);
    new DataView(photo.buffer).setUint32(0, at);
    return toDataUrl("image/jpeg", photo);
  });
  for (let at = 0; at < count; at += PAGES) await saveRecipeSourceMedia(`${at}`, pages.slice(at, at + PAGES));
  const recipes = createHousehold()
    .recipes(500)
    .map((recipe, at) => (at * PAGES < count ? { ...recipe, originalRecipeMediaId: `${at * PAGES}` } : recipe));
  await write({ recipes, ledger: { schemaVersion: 1, transactions: [], updatedAt: "" } });
}

export async function compareMaking(): Promise<number> {
  const needs: number[] = [];
  for (const count of [50, 500]) {
    await fillWithPhotos(count);
    needs.push(await measureMemory(() => makeFullBackup(SUBJECTS)));
  }
  return needs[1]! / needs[0]!;
}

export async function compareBringing(): Promise<number> {
  const needs: number[] = [];
  for (const count of [50, 500]) {
    await fillWithPhotos(count);
    const { file, fileName } = await makeFullBackup(SUBJECTS);
    needs.push(
      await measureMemory(async () => {
        const verified = await inspectBackup(new File([file], fileName), SUBJECTS);
        await restoreFullBackup(verified, SUBJECTS);
      }),
    );
  }
  return needs[1]! / needs[0]!;
}
