/*
 * Runs `createLocalData` on the browser's real storage with readers made for the test, and follows
 * its state as stored values change. The tests cover the three moments at which a reader may run,
 * "start", "idle" and "needed", as well as erased devices and failing reads. Reading is
 * asynchronous, so they poll for a state before they go on. Storage is cleared before each test
 * and the last started data is stopped after it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { StoreApi } from "zustand/vanilla";
import { DATA_EPOCH_STORAGE_KEY } from "../../storage/dataEpoch";
import { clearStorageExceptDataEpoch } from "../../storage/deviceReset";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { readStoredValue, writeStorageBatch, writeStoredValue } from "../../storage/storedValues";
import type { LocalRecords, RecordReader } from "../pagePart";
import { createLocalData } from "./localData";

/** Records of the test's own, which the page's types know nothing of. */
type Known = {
  ready: boolean;
  startupError?: string;
  shops: unknown;
  recipes: unknown;
  arrived: ReadonlySet<string>;
  lost: ReadonlySet<string>;
};

/**
 * The read is a mock around real storage, so a test can count the calls or make one fail. The
 * names in `empty` are the records that the reader provides.
 */
function reader(name: "shops" | "recipes", key: string, when: RecordReader["when"]) {
  const read = vi.fn(() => ({ [name]: readStoredValue(key, []).value }) as Partial<LocalRecords>);
  return {
    read,
    empty: { [name]: [] } as Partial<LocalRecords>,
    keys: [key],
    when,
    // Has the shape of a module that was imported on demand.
    load: async () => ({ default: read }),
  };
}

let stop: (() => void) | undefined;
beforeEach(() => clearStorageExceptDataEpoch());
afterEach(() => stop?.());

function start(...readers: RecordReader[]) {
  const data = createLocalData(readers);
  stop = data.start();
  return { ...data, state: data.state as unknown as StoreApi<Known> };
}

test("the page is ready before the large records are read, and changes read only what they touch", async () => {
  writeStoredValue(STORAGE_KEYS.recipes, ["soup"]);
  const shops = reader("shops", STORAGE_KEYS.savedShops, "start");
  const recipes = reader("recipes", STORAGE_KEYS.recipes, "idle");
  const { state } = start(shops, recipes);
  const seen: unknown[] = [];
  // Only states from readiness on are kept, so an empty list in the first one proves that the page
  // didn't wait for the recipes.
  state.subscribe((now) => now.ready && seen.push(now.recipes));
  await expect.poll(() => state.getState().recipes).toEqual(["soup"]);
  expect(seen[0]).toEqual([]);

  // Neither reader follows the household settings, so that key must cause no read.
  writeStorageBatch([
    { key: STORAGE_KEYS.savedShops, serializedValue: '["market"]' },
    { key: STORAGE_KEYS.householdSettings, serializedValue: "{}" },
  ]);
  writeStoredValue(STORAGE_KEYS.savedShops, ["market", "baker"]);
  await expect.poll(() => state.getState().shops).toEqual(["market", "baker"]);
  // The shops were read once at the start and once for both writes together, the recipes only
  // once.
  expect([shops.read.mock.calls.length, recipes.read.mock.calls.length]).toEqual([2, 1]);
});

test("nothing of an erased device is shown again", async () => {
  writeStoredValue(STORAGE_KEYS.recipes, ["soup"]);
  const recipes = reader("recipes", STORAGE_KEYS.recipes, "idle");
  const { state, refresh } = start(recipes);
  await expect.poll(() => state.getState().recipes).toEqual(["soup"]);

  clearStorageExceptDataEpoch();
  // A new random value makes the epoch differ from the one the data was read under.
  getDeviceStore()?.setItem(DATA_EPOCH_STORAGE_KEY, `reset-${Math.random()}`);
  const seen: unknown[] = [];
  state.subscribe((now) => seen.push([now.recipes, now.arrived.has("recipes")]));
  refresh();
  await expect.poll(() => state.getState().arrived.has("recipes")).toBe(true);
  // The first recorded change is left out. After it the old recipes may not appear, whether marked
  // as arrived or not.
  expect(seen.slice(1)).not.toContainEqual([["soup"], expect.anything()]);
  expect(seen.at(-1)).toEqual([[], true]);
});

test("a failed read keeps what was there, and is an error only where nothing was", async () => {
  const recipes = reader("recipes", STORAGE_KEYS.recipes, "idle");
  // Only the first read fails, later ones go to storage again.
  recipes.read.mockImplementationOnce(() => {
    throw new Error("damaged");
  });
  const { state, refresh } = start(recipes);
  await expect.poll(() => state.getState()).toMatchObject({ ready: false, startupError: expect.any(String) });

  // Writing the key is enough to have it read again, with no call to `refresh`.
  writeStoredValue(STORAGE_KEYS.recipes, ["soup"]);
  await expect.poll(() => state.getState().recipes).toEqual(["soup"]);
  recipes.read.mockImplementationOnce(() => {
    throw new Error("damaged");
  });
  refresh();
  // The reads are the failed first one, the one after the write and this failing one. The count is
  // polled because the state isn't expected to change.
  await expect.poll(() => recipes.read.mock.calls.length).toBe(3);
  expect(state.getState()).toMatchObject({ ready: true, startupError: undefined, recipes: ["soup"] });
});

test("what one screen needs is read and followed from its first visit on, and leaves all others alone", async () => {
  writeStoredValue(STORAGE_KEYS.savedShops, ["market"]);
  const shops = reader("shops", STORAGE_KEYS.savedShops, "needed");
  // This failure stays in store until the first read, which must not come before `want`.
  shops.read.mockImplementationOnce(() => {
    throw new Error("damaged");
  });
  const { state, refresh, want } = start(shops, reader("recipes", STORAGE_KEYS.recipes, "idle"));
  await expect.poll(() => state.getState().arrived.has("recipes")).toBe(true);
  refresh();
  writeStoredValue(STORAGE_KEYS.savedShops, ["market", "baker"]);
  writeStoredValue(STORAGE_KEYS.recipes, ["soup"]);
  // The recipes were written after the shops, so once they show, the change of the shops has had
  // its chance to cause a read.
  await expect.poll(() => state.getState().recipes).toEqual(["soup"]);
  expect(shops.read).not.toHaveBeenCalled();

  want(Object.keys(shops.empty) as (keyof LocalRecords)[]);
  // Unlike a failure at the start, this one leaves the page ready and only lists the record as
  // lost.
  await expect.poll(() => state.getState()).toMatchObject({ ready: true, lost: new Set(["shops"]) });
  // Coming back online has the lost record read again, and this time the mock reads storage.
  window.dispatchEvent(new Event("online"));
  await expect.poll(() => state.getState().shops).toEqual(["market", "baker"]);
  writeStoredValue(STORAGE_KEYS.savedShops, []);
  await expect.poll(() => state.getState().shops).toEqual([]);
});
