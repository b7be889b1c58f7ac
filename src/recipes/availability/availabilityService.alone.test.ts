/*
 * Drives recipe availability from store changes through to published cards, with time and
 * animation frames moved by hand. `beforeEach` puts one settable clock under `performance.now` and
 * catches the requested frame in `nextFrame`; `drawFrames` runs such frames and counts the
 * readiness calculations in each. `openPage` starts the service on small stores, and `settle` also
 * gives the database its turns. Tests that call `openDatabase` open a second page on the same
 * database to act as the next start.
 */
import * as database from "fake-indexeddb";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createStore } from "zustand/vanilla";
import type { PantryItem } from "../../pantry/pantryRecords";
import { createKeptValues } from "../../shell/kept";
import type { Page } from "../../shell/pagePart";
import { STORAGE_KEYS } from "../../storage/keys";
import { installDeviceStore } from "../../testing/deviceStore";
import { calculateRecipeMatchSummary } from "../readiness";
import type { SavedRecipe } from "../recipeRecords";
import { pantryItem, recipeOf } from "../testing";
import keepRecipeAvailability from "./availabilityService";
import { recipeAvailability, selectedRecipeId } from "./availabilityState";

/**
 * Vitest moves `vi.mock` above the imports, so the clock its factory uses has to be hoisted too.
 */
const clock = vi.hoisted(() => ({ now: 0, recipeTakes: 0 }));

// The real calculation still runs, but each call first moves the clock by `recipeTakes`. That is
// how a recipe uses up the 8 ms budget of a frame without any real waiting.
vi.mock(import("../readiness"), async (importOriginal) => {
  const original = await importOriginal();
  const calculateRecipeMatchSummary = vi.fn<typeof original.calculateRecipeMatchSummary>((...given) => {
    clock.now += clock.recipeTakes;
    return original.calculateRecipeMatchSummary(...given);
  });
  return { ...original, calculateRecipeMatchSummary };
});
const calculate = vi.mocked(calculateRecipeMatchSummary);

let store: Storage;
/**
 * One place is enough: the scheduler asks for its next frame only at the end of the one before.
 */
let nextFrame: (() => void) | undefined;
beforeEach(() => {
  store = installDeviceStore();
  nextFrame = undefined;
  // The clock is changed in place, because the readiness mock and the `performance.now` spy both
  // read this same object.
  Object.assign(clock, { now: 1000, recipeTakes: 1 });
  vi.spyOn(performance, "now").mockImplementation(() => clock.now);
  vi.stubGlobal("requestAnimationFrame", (work: () => void) => {
    nextFrame = work;
    return 1;
  });
  vi.stubGlobal("cancelAnimationFrame", () => {
    nextFrame = undefined;
  });
  // Idle work runs inside the request itself, so cancelling it has nothing left to do.
  vi.stubGlobal("requestIdleCallback", (work: () => void) => void work());
  vi.stubGlobal("cancelIdleCallback", () => {});
  // Forgets the calls of the test before, but keeps the implementation that moves the clock.
  calculate.mockClear();
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** Draws frames until nothing waits for one, and tells how many recipes each of them worked out. */
function drawFrames(most = 100): number[] {
  const counts: number[] = [];
  for (let count = 0; nextFrame && count < most; count += 1) {
    const work = nextFrame;
    const before = calculate.mock.calls.length;
    // Emptied before the work runs, so that a frame requested by the work is kept and the loop
    // ends when none is.
    nextFrame = undefined;
    clock.now += 16;
    work();
    counts.push(calculate.mock.calls.length - before);
  }
  // Frames that worked nothing out are left out, so an empty list means that no readiness was
  // calculated.
  return counts.filter((count) => count > 0);
}

/** Gives the browser a database, where results are kept until the next start. */
function openDatabase(): void {
  for (const [name, part] of Object.entries(database)) if (name.startsWith("IDB")) vi.stubGlobal(name, part);
  // A new factory starts empty, so calling this again in a test also loses what was kept before.
  vi.stubGlobal("indexedDB", new database.IDBFactory());
}
/** As `drawFrames`, also for what follows from the database. */
async function settle(): Promise<number[]> {
  // Reads and writes of the database finish on later turns of the event loop, and may ask for
  // frames then. The number of turns is fixed, as nothing here tells when the database is done.
  const counts: number[] = [];
  for (let turn = 0; turn < 200; turn += 1) {
    counts.push(...drawFrames());
    await new Promise((resolve) => setImmediate(resolve));
  }
  return counts;
}

const BOOK = "test-master-recipe-book";
/**
 * Each call makes new objects with equal contents. What is remembered by object doesn't carry over
 * between two calls; only equal signatures let a result be used again.
 */
const curries = (count: number) =>
  Array.from({ length: count }, (_, at) =>
    recipeOf(["100 g rice"], {
      id: `curry-${at}`,
      title: "Curry",
      recipeRef: `#00${at}`,
      recipeBookPlacements: [{ bookId: BOOK }],
    }),
  );

function openPage(
  recipes: readonly SavedRecipe[],
  recipePantryItems: readonly PantryItem[] = [pantryItem("Rice", 500)],
) {
  const settings = { defaultRecipeServings: 4, recipeExcludedIngredientIds: [] as string[] };
  // These are the parts the service waits for; with one of them absent it would stay "unread" and
  // schedule nothing.
  const arrived = new Set(["recipes", "recipePantryItems", "loadedRecipeBookIds"]);
  const data = createStore(() => ({
    arrived,
    settings,
    recipes,
    recipePantryItems,
    stockedIngredients: [] as PantryItem[],
    loadedRecipeBookIds: [BOOK],
  }));
  const route = createStore(() => ({ activeScreen: "recipes" }));
  const page = { data, route, kept: createKeptValues() } as unknown as Page;
  const stop = keepRecipeAvailability(page);
  return { page, data, route, stop, read: () => page.kept.get(recipeAvailability) };
}

test("a start with an unchanged kitchen has every card at once and works out nothing", async () => {
  openDatabase();
  const unprinted = { ...curries(10)[9]!, servings: 0 };
  const first = openPage(curries(10).with(9, unprinted));
  // Kept results are read asynchronously, and the first frame is requested only after that. By
  // then the "preparing" state has been published.
  await expect.poll(() => nextFrame).toBeDefined();
  expect(first.read()).toMatchObject({ loading: true, progress: { done: 0, total: 10, phase: "preparing" } });
  expect(first.read().recipes.map(({ statusLabel }) => statusLabel)).toEqual(Array(10).fill("Calculating"));
  // Ten recipes of 1 ms each stay within the budget, so the limit of four a frame decides: 4, 4
  // and 2.
  expect(await settle()).toEqual([4, 4, 2]);
  expect(first.read()).toMatchObject({ loading: false, progress: { done: 10, total: 10, phase: "idle" } });
  first.stop();

  const next = openPage(curries(10).with(9, unprinted));
  expect(await settle()).toEqual([]);
  // Stopping the first page left its last state in place, so cards built from kept results can be
  // compared with calculated ones.
  expect(next.read()).toEqual(first.read());
  expect(next.read().recipes[9]!.servingsLabel).toBe("Servings not printed");
  expect(next.read().recipes.every(({ canMakeNow }) => canMakeNow)).toBe(true);
});

test("what isn't eaten is marked on every card that is ever shown, and a tick works no readiness out anew", () => {
  const rice = pantryItem("Rice", 500).id;
  const { page, data, read } = openPage(curries(10));
  drawFrames();
  const shown: (readonly string[] | undefined)[] = [];
  // Subscribed after the first calculation, so only what follows the tick is collected. Ten names
  // in all mean one publish of ten cards; an unmarked list in between would add ten more.
  page.kept.subscribe(() => shown.push(...read().recipes.map((card) => card.excludedIngredientNames)));
  const { settings } = data.getState();
  data.setState({ settings: { ...settings, recipeExcludedIngredientIds: [rice] } });
  expect(drawFrames()).toEqual([]);
  expect(shown).toEqual(Array(10).fill(["Rice"]));
});

test("results that take several turns to keep are all there at the next start", async () => {
  openDatabase();
  const first = openPage(curries(120));
  await settle();
  first.stop();
  openPage(curries(120));
  expect(await settle()).toEqual([]);
});

test("a slow recipe has its frame to itself, and lists grow in steps that screens can follow", () => {
  // At 9 ms a recipe is over the budget, so each frame ends after one. With the 16 ms between
  // frames a step takes 25 ms. The publish at 1000 ms puts the next off to 1500 ms, which is frame
  // 20, and frame 30 ends the work: two lists after subscribing.
  clock.recipeTakes = 9;
  const { page, read } = openPage(curries(30));
  const lists = new Set<unknown>();
  page.kept.subscribe(() => lists.add(read().recipes));
  expect(drawFrames()).toEqual(Array(30).fill(1));
  expect(lists.size).toBeGreaterThan(1);
  expect(lists.size).toBeLessThan(6);
});

test("cards in sight stay until a short calculation has ended, and are exchanged once", () => {
  const { page, data, read } = openPage(curries(5));
  drawFrames();
  const shown: (readonly [boolean, number])[] = [];
  page.kept.subscribe(() => shown.push([read().loading, read().recipes[0]!.missingCount]));
  data.setState({ recipePantryItems: [pantryItem("Rice", 50)] });
  drawFrames();
  // Two frames take 20 and 17 ms, well under the 100 ms of patience, so the old cards stay and
  // only the finished list is published.
  expect(shown).toEqual([[false, 1]]);
});

test("a changed pantry asks for all recipes again, a changed recipe for itself", () => {
  const { data, read } = openPage(curries(5));
  drawFrames();
  // Notes aren't part of the pantry's signature, so the service keeps its earlier list and sees no
  // change.
  data.setState({ recipePantryItems: [pantryItem("Rice", 500, { notes: "On the top shelf" })] });
  expect(drawFrames()).toEqual([]);
  data.setState({ recipePantryItems: [pantryItem("Rice", 50)] });
  expect(drawFrames()).toEqual([4, 1]);
  expect(read().recipes.map(({ missingCount }) => missingCount)).toEqual([1, 1, 1, 1, 1]);
  // All five recipes are new objects, but only the one with the new title has a new signature. The
  // first is dropped, and its result is forgotten with it.
  data.setState({
    recipes: curries(5)
      .with(2, { ...curries(5)[2]!, title: "Soup" })
      .slice(1),
  });
  expect(drawFrames()).toEqual([1]);
  expect(read().recipes.map(({ title }) => title)).toEqual(["#001 Curry", "#002 Soup", "#003 Curry", "#004 Curry"]);
});

test("each screen has the recipes it shows", () => {
  const [curry, other] = curries(2) as [SavedRecipe, SavedRecipe];
  const granola = { ...other, id: "granola", title: "Granola", recipeRef: "#007" };
  const elsewhere = { ...other, id: "elsewhere", recipeRef: "#008", recipeBookPlacements: [{ bookId: "soups" }] };
  const { page, route, read } = openPage([{ ...granola, ingredients: [] }, curry, elsewhere]);
  drawFrames();
  const list = (name: "recipes" | "dashboardRecipes") => read()[name].map(({ id }) => id);
  expect(list("recipes")).toEqual(["granola", "curry-0"]);
  // Its book isn't loaded, so it has a card only for as long as it is selected.
  page.kept.set(selectedRecipeId, "elsewhere");
  drawFrames();
  expect(list("recipes")).toEqual(["granola", "curry-0", "elsewhere"]);
  page.kept.set(selectedRecipeId, null);
  route.setState({ activeScreen: "dashboard" });
  // No frame is drawn here: all results are known, so the change of screen publishes at once.
  expect(list("dashboardRecipes")).toEqual(["curry-0"]);
  // Home doesn't publish `recipes`, so this is the list from when the selection was cleared.
  expect(list("recipes")).toHaveLength(2);
});

test("Home has its dinners first, and then learns how many other recipes are ready", () => {
  const [curry, second, third] = curries(3) as [SavedRecipe, SavedRecipe, SavedRecipe];
  const oats = recipeOf(["50 g oats"]).ingredients;
  const porridge = { ...second, id: "porridge", title: "Porridge", ingredients: oats };
  const granola = { ...third, id: "granola", title: "Granola", ingredients: recipeOf(["2 kg oats"]).ingredients };
  clock.recipeTakes = 9;
  const pantry = [pantryItem("Rice", 500), pantryItem("Oats", 500)];
  const { data, route, read } = openPage([porridge, granola, curry], pantry);
  route.setState({ activeScreen: "dashboard" });
  // One slow recipe fills the frame. It is the curry, although it is last in the list, because
  // recipes shown on Home go before the others.
  drawFrames(1);
  expect(read()).toMatchObject({ loading: false, dashboardRecipes: [{ id: "curry-0" }], progress: { total: 1 } });
  // Porridge and granola are still pending, and a count of part of them isn't published.
  expect(read().readyForOtherMeals).toBeUndefined();
  drawFrames();
  // The 500 g of oats cover the 50 g of the porridge but not the 2 kg of the granola.
  expect(read()).toMatchObject({ dashboardRecipes: [{ id: "curry-0" }], readyForOtherMeals: 1 });
  const { settings } = data.getState();
  data.setState({ settings: { ...settings, recipeExcludedIngredientIds: [pantry[1]!.id] } });
  drawFrames();
  expect(read().readyForOtherMeals).toBe(0);
});

test("work stops while another screen is shown, and goes on where it was", () => {
  const { route, read } = openPage(curries(6));
  drawFrames(1);
  route.setState({ activeScreen: "shop" });
  // Four of six were worked out before leaving. Leaving ends the loading state but keeps the total
  // and the cards.
  expect(read()).toMatchObject({ loading: false, progress: { total: 6, phase: "idle" } });
  expect(drawFrames()).toEqual([]);
  route.setState({ activeScreen: "recipes" });
  expect(drawFrames()).toEqual([2]);
});

test("a recipe that can't be worked out holds up no other, and is tried again", async () => {
  openDatabase();
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  // Only the first calculation throws; later calls use the usual implementation again.
  calculate.mockImplementationOnce(() => {
    throw new Error("broken");
  });
  const first = openPage(curries(3));
  await settle();
  const labels = first.read().recipes.map(({ statusLabel }) => statusLabel);
  expect(labels).toEqual(["Availability review needed", "Ready Now", "Ready Now"]);
  expect(warn).toHaveBeenCalledOnce();
  first.stop();
  openPage(curries(3));
  // The failed result has a data version that is never current, so it isn't saved, while the other
  // two are read back.
  expect(await settle()).toEqual([1]);
});

// Each row makes the kept results unreachable in its own way: without the store's entry, with an
// empty database, or with a value of another shape under the same key.
test.each([
  ["after a restore, which clears their name", () => store.removeItem(STORAGE_KEYS.recipeAvailabilityCache)],
  ["after an erase, which removes their database", openDatabase],
  [
    "where an older release kept them in the store",
    () => store.setItem(STORAGE_KEYS.recipeAvailabilityCache, JSON.stringify({ schemaVersion: 2, entries: [] })),
  ],
])("nothing is known %s, and it is kept anew", async (_when, lose) => {
  openDatabase();
  // Stopped while the kept results are still being read, this page must not start work when they
  // arrive.
  openPage(curries(3)).stop();
  const first = openPage(curries(3));
  await settle();
  first.stop();
  lose();
  const next = openPage(curries(3));
  expect(await settle()).toEqual([3]);
  next.stop();
  openPage(curries(3));
  expect(await settle()).toEqual([]);
});
