import { performance } from "node:perf_hooks";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { savePantryStockItems } from "../src/pantry/pantryState";
import type { SavedRecipe } from "../src/recipes/recipeRecords";
import { changeRecipeVault, readRecipeVault } from "../src/recipes/vault/vaultStore";
import { getDeviceStore } from "../src/storage/deviceStore";
import { STORAGE_KEYS } from "../src/storage/keys";
import { registerSyncRecorder } from "../src/storage/storedValues";
import { noteSharedChanges } from "../src/sync/client/noteChanges";
import { createTestHousehold, syncDevice, use } from "../src/sync/client/testing";
import { processorTime } from "../src/testing/processorTime";
import { createHousehold } from "./household";
import type { Measurement } from "./measure";

const ROOM = 5_200_000;

/** Two devices, of which the first has a kitchen of this size. */
function openHousehold(recipes: number, rows: number) {
  noteSharedChanges();
  const household = createTestHousehold(["Home", "Phone"]);
  const [home, phone] = household.devices;
  use(home!.store);
  const kitchen = createHousehold();
  getDeviceStore()?.setItem(STORAGE_KEYS.recipes, JSON.stringify(kitchen.recipes(recipes)));
  getDeviceStore()?.setItem(STORAGE_KEYS.pantryStockLedger, kitchen.stockLedger(rows));
  return { ...household, home: home!, phone: phone! };
}

async function processorTimeOf(work: () => Promise<unknown>): Promise<number> {
  const start = process.cpuUsage();
  await work();
  const { user, system } = process.cpuUsage(start);
  return (user + system) / 1000;
}

let shared: ReturnType<typeof openHousehold> | undefined;
async function openShared() {
  if (!shared) {
    shared = openHousehold(2000, 20_000);
    await syncDevice(shared.home, shared.service);
  }
  use(shared.home.store);
  return shared;
}

/** Of the quickest rounds of both, taken in turn: a busy machine slows now the one, now the other. */
async function compareNoting(edit: () => void): Promise<number> {
  await openShared();
  edit();
  let [alone, noted] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let round = 0; round < 5; round += 1) {
    registerSyncRecorder(() => undefined);
    alone = Math.min(alone, processorTime(edit, 3));
    noteSharedChanges();
    edit();
    noted = Math.min(noted, processorTime(edit, 3));
  }
  return noted / alone;
}

let edits = 0;

export const measurements: Measurement[] = [
  {
    name: "2,000 recipes and 20,000 stock rows, shared",
    unit: "of the device's store",
    atMost: 1,
    async run() {
      const { home } = await openShared();
      const { store } = home;
      return (
        Array.from({ length: store.length }, (_, at) => store.getItem(store.key(at)!)!.length).reduce((a, b) => a + b) /
        ROOM
      );
    },
  },
  {
    name: "saving one of 2,000 recipes in a household",
    unit: "× the same alone",
    atMost: 1.3,
    run: () =>
      compareNoting(() => {
        edits += 1;
        const { id } = readRecipeVault().value[500]!;
        const change = (recipe: SavedRecipe) => (recipe.id === id ? { ...recipe, title: `Soup ${edits}` } : recipe);
        changeRecipeVault((recipes) => ({ recipes: recipes.map(change) }));
      }),
  },
  {
    name: "stocking flour beside 20,000 stock rows in a household",
    unit: "× the same alone",
    atMost: 1.3,
    run: () =>
      compareNoting(() => {
        edits += 1;
        const [flour] = [...getCatalogueItems().values()];
        savePantryStockItems([{ ...flour!, quantity: edits }]);
      }),
  },
  {
    name: "the longest task of a sync with nothing new",
    unit: "× parsing the kitchen once",
    atMost: 1,
    async run() {
      const { home, service } = await openShared();
      await syncDevice(home, service);
      const text = getDeviceStore()!.getItem(STORAGE_KEYS.recipes)!;
      const parsing = processorTime(() => void JSON.parse(text), 5);
      let longest = 0;
      let last = performance.now();
      const timer = setInterval(() => {
        longest = Math.max(longest, performance.now() - last);
        last = performance.now();
      }, 0);
      await syncDevice(home, service);
      clearInterval(timer);
      longest = Math.max(longest, performance.now() - last);
      return longest / parsing;
    },
  },
  {
    name: "first sharing and first download of 22,000 records",
    unit: "× 2,000",
    atMost: 15,
    async run() {
      const times: number[] = [];
      for (const scale of [1, 11]) {
        const { home, phone, service } = openHousehold(182 * scale, 1818 * scale);
        times.push(
          await processorTimeOf(async () => {
            await syncDevice(home, service);
            await syncDevice(phone, service);
          }),
        );
      }
      return times[1]! / times[0]!;
    },
  },
];
