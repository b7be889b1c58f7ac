/*
 * Gives six limits that the device's store has to keep, each a measurement whose `run` returns one
 * number for `atMost` or `atLeast`. Three run here on an installed test store: they write through
 * `getDeviceStore` and two of them read what lies beneath it, so they count the stored form and
 * not the text handed in. The other three run as functions of the page module in a browser and
 * pass on what the last function answers.
 */
import { appendPantryStockTransactions } from "../src/stock/stockLedger";
import { getDeviceStore } from "../src/storage/deviceStore";
import { STORAGE_KEYS } from "../src/storage/keys";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import { runInBrowser } from "./browser";
import { createHousehold } from "./household";
import type { Measurement } from "./measure";

/** The characters that a browser gives one origin. */
const ROOM = 5_200_000;

export const measurements: Measurement[] = [
  {
    name: "2,000 imported recipes and 20,000 stock rows together",
    unit: "of the device's store",
    atMost: 1,
    run() {
      const beneath = installDeviceStore();
      const household = createHousehold();
      const { recipes, pantryStockLedger } = STORAGE_KEYS;
      // Written through the device's store but measured beneath it, so the lengths are those of
      // what is really kept. A result of 1 would mean that both values together fill ROOM to the
      // last character.
      getDeviceStore()?.setItem(recipes, JSON.stringify(household.recipes(2000)));
      getDeviceStore()?.setItem(pantryStockLedger, household.stockLedger(20_000));
      return (beneath.getItem(recipes)!.length + beneath.getItem(pantryStockLedger)!.length) / ROOM;
    },
  },
  {
    name: "storing 2,000 recipes with one changed",
    unit: "× storing them for the first time",
    atMost: 0.1,
    run() {
      const recipes = createHousehold().recipes(2000);
      const text = JSON.stringify(recipes);
      // `with` copies the list and leaves `recipes` as it was, so the two texts differ in one
      // title. Both are made before the clock starts.
      const changed = JSON.stringify(recipes.with(1000, { ...recipes[1000]!, title: "Soup" }));
      const first = processorTime(() => {
        installDeviceStore();
        getDeviceStore()?.setItem(STORAGE_KEYS.recipes, text);
      }, 3);
      const texts = [changed, text];
      const next = processorTime(() => {
        // Swapping first makes `changed` the first text written over `text`, then `text` over
        // `changed`, and so on. Without it, the later runs would store what is already there.
        texts.reverse();
        getDeviceStore()?.setItem(STORAGE_KEYS.recipes, texts[1]!);
      }, 9);
      return next / first;
    },
  },
  {
    name: "a new stock row beside 20,000",
    unit: "of some 60 blocks packed anew",
    atMost: 3,
    run() {
      const beneath = installDeviceStore();
      const readBlocks = () => beneath.getItem(STORAGE_KEYS.pantryStockLedger)!.split("|");
      getDeviceStore()?.setItem(STORAGE_KEYS.pantryStockLedger, createHousehold().stockLedger(20_000));
      const stock = (quantity: number) =>
        appendPantryStockTransactions([], [{ id: "ING-000001", unit: "g", quantity }]);
      // The first row of this version gives every other row one member more.
      stock(500);
      // Blocks are compared by their text, so one that merely moved isn't counted. If 58 of 60
      // come back unchanged and two are new, the result is 2.
      const before = new Set(readBlocks());
      stock(600);
      return readBlocks().filter((block) => !before.has(block)).length;
    },
  },
  {
    name: "saving one of 2,000 recipes until it outlives the browser",
    unit: "× saving it without the second copy",
    atMost: 1.25,
    run: () => measureInBrowser("measureCopy"),
  },
  {
    name: "a batch of ten values of 100,000 characters",
    unit: "× the bare writes",
    atMost: 1.5,
    run: () => measureInBrowser("measureBatch"),
  },
  {
    name: "reading 2,000 unchanged recipes again",
    unit: "times as fast as the first read",
    atLeast: 100,
    // The recipes are stored in one window and read in another, so the first read there finds
    // nothing left over from the writing.
    run: () => measureInBrowser("storeRecipes", "measureReads"),
  },
];

/** Each function runs in a window of its own; the last one measures. */
async function measureInBrowser(...functions: (keyof typeof import("./storage.page"))[]): Promise<number> {
  const answers = await runInBrowser("./storage.page.ts", functions);
  return answers.at(-1) as number;
}
