import { beforeEach, expect, test, vi } from "vitest";
import { UNKNOWN_TIME } from "../base/unknownTime";
import { parseStockLedger, serializeStockLedger } from "../stock/ledgerFormat";
import { stockRow } from "../stock/testing";
import { MASTER_PANTRY_ID, MY_PANTRY_ID, STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { createEmptyPantryState } from "./canonicalState";
import { getCatalogueItems } from "./catalogueItems";
import { buildPantryItemView, buildPantryProfileViews, selectLoadedPantryItems } from "./itemViews";
import type { PantryItem, PantryProfileRecord, PantryState } from "./pantryRecords";
import {
  planPantryStateCommit,
  readPantryState,
  saveLoadedPantryIds,
  savePantryProfiles,
  savePantryStockItems,
  updatePantryState,
} from "./pantryState";
import { toPantryStockItem } from "./stockItems";

const APPLE = "ING-000035";
const ALMOND_MILK = "ING-000023";
const EGG = "ING-000459";
const TIME = "2027-01-01T08:00:00.000Z";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const item = (id: string, members: Partial<PantryItem> = {}): PantryItem => ({
  ...getCatalogueItems().get(id)!,
  ...members,
});
const custom = (id: string, members: Partial<PantryItem> = {}): PantryItem =>
  item(APPLE, {
    id: `pantry-custom-${id}`,
    name: id,
    category: "Sauces",
    subCategory: "Hot",
    packageSizes: undefined,
    ...members,
  });
const storeState = (members: object) =>
  store.setItem(STORAGE_KEYS.pantryState, JSON.stringify({ ...createEmptyPantryState(TIME), ...members }));
const stored = (): PantryState => JSON.parse(store.getItem(STORAGE_KEYS.pantryState)!);
const pantry = (id: string, ingredientIds: string[]): PantryProfileRecord => ({ id, name: id, ingredientIds });
const quantityOf = (id: string) => readPantryState().value.stock.find((one) => one.id === id)?.quantity;

test("a new kitchen reads as empty, and its first save stores pantries and stock together", () => {
  const untouched = readPantryState();
  expect(untouched.status).toBe("missing");
  expect(untouched.value.profiles.map(({ id, ingredientIds }) => [id, ingredientIds.length])).toEqual([
    [MASTER_PANTRY_ID, getCatalogueItems().size],
    [MY_PANTRY_ID, 0],
  ]);
  savePantryStockItems([item(APPLE, { quantity: 2, unit: "kg" })]);
  expect(readPantryState().status).toBe("available");
  expect(quantityOf(APPLE)).toBe(2000);
  expect(parseStockLedger(store.getItem(STORAGE_KEYS.pantryStockLedger)!)?.ledger.transactions).toHaveLength(1);
});

test("stock that arrived before any pantry did is there, and settings leave it alone", () => {
  const eggs = stockRow({ transactionId: "eggs", ingredientId: EGG, quantityDelta: 6, unit: "each" });
  store.setItem(
    STORAGE_KEYS.pantryStockLedger,
    serializeStockLedger({ schemaVersion: 1, transactions: [eggs], updatedAt: TIME }),
  );
  expect([readPantryState().status, quantityOf(EGG)]).toEqual(["missing", 6]);
  updatePantryState((state) => ({ ...state, activePantryId: MY_PANTRY_ID }));
  expect([readPantryState().status, quantityOf(EGG)]).toEqual(["available", 6]);
});

test("a save that changes no quantity writes the pantries alone", () => {
  savePantryStockItems([item(APPLE, { quantity: 2000 })]);
  const { writes } = planPantryStateCommit({ ...readPantryState().value, activePantryId: MY_PANTRY_ID });
  expect(writes.map(({ key }) => key)).toEqual([STORAGE_KEYS.pantryState]);
});

test("when one of the two can't be stored, neither changes", () => {
  savePantryStockItems([item(APPLE, { quantity: 2000 })]);
  const before = [store.getItem(STORAGE_KEYS.pantryState), store.getItem(STORAGE_KEYS.pantryStockLedger)];
  const setItem = store.setItem;
  store.setItem = (key, text) => {
    if (key === STORAGE_KEYS.pantryState && text !== before[0]) throw new Error("The disk is gone.");
    setItem(key, text);
  };
  expect(() => savePantryStockItems([item(APPLE, { quantity: 1 })])).toThrow("The disk is gone.");
  expect([store.getItem(STORAGE_KEYS.pantryState), store.getItem(STORAGE_KEYS.pantryStockLedger)]).toEqual(before);
  expect(quantityOf(APPLE)).toBe(2000);
});

test("stock that another window receives during a save is kept", () => {
  savePantryStockItems([item(APPLE, { quantity: 2000 })]);
  let runs = 0;
  updatePantryState((state) => {
    if (++runs === 1) {
      const { ledger } = parseStockLedger(store.getItem(STORAGE_KEYS.pantryStockLedger)!)!;
      const arrived = stockRow({ transactionId: "arrived", ingredientId: EGG, quantityDelta: 6, unit: "each" });
      const transactions = [...ledger.transactions, arrived];
      store.setItem(STORAGE_KEYS.pantryStockLedger, serializeStockLedger({ ...ledger, transactions }));
    }
    return { ...state, activePantryId: MY_PANTRY_ID };
  });
  // The eggs' own record is still on its way: they count all the same.
  expect([quantityOf(APPLE), quantityOf(EGG)]).toEqual([2000, 6]);
});

test("unreadable pantries or stock are never written over", () => {
  storeState({ schemaVersion: 2 });
  const text = store.getItem(STORAGE_KEYS.pantryState);
  expect(readPantryState()).toMatchObject({ status: "malformed", value: { activePantryId: MASTER_PANTRY_ID } });
  expect(() => saveLoadedPantryIds([MY_PANTRY_ID])).toThrow(
    "Provendi stopped before changing unreadable pantry data: Validation failed",
  );
  expect(store.getItem(STORAGE_KEYS.pantryState)).toBe(text);

  storeState({});
  store.setItem(STORAGE_KEYS.pantryStockLedger, "{}");
  expect(() => savePantryStockItems([item(APPLE)])).toThrow("Pantry stock audit could not be read safely.");
  expect(store.getItem(STORAGE_KEYS.pantryStockLedger)).toBe("{}");
});

test("odd rows of the two lists hide themselves alone, and stay until somebody changes what they stand for", () => {
  savePantryStockItems([item(EGG, { quantity: 6 }), item(APPLE, { quantity: 2000, notes: "red" }), custom("Chutney")]);
  savePantryProfiles([{ id: MY_PANTRY_ID, name: "My Pantry", items: [custom("Chutney"), item(APPLE)] }]);
  const { stock, profiles } = stored();
  const oddStock = stock.map((row) => (row.id === EGG ? row : { ...row, quantity: "some" }));
  const oddPantries = [{ ...pantry("a", []), name: 5 }, null];
  storeState({ stock: [...oddStock, 5], profiles: [...profiles, ...oddPantries], loadedPantryIds: null });

  // Of an ingredient of the catalogue only the household's own settings are missing.
  expect([EGG, APPLE, "pantry-custom-Chutney"].map(quantityOf)).toEqual([6, 2000, undefined]);
  savePantryProfiles([...buildPantryProfileViews(readPantryState().value), { id: "b", name: "Cellar", items: [] }]);
  savePantryStockItems([item(EGG, { quantity: 5 })]);
  expect(stored().stock).toEqual([expect.objectContaining({ quantity: 5 }), ...oddStock.slice(1), 5]);
  expect(stored().profiles).toEqual(expect.arrayContaining(oddPantries));
  expect(stored().profiles[1]).toMatchObject({ id: MY_PANTRY_ID, ingredientIds: [APPLE, "pantry-custom-Chutney"] });

  savePantryStockItems([item(APPLE, { quantity: 1000 })]);
  expect([quantityOf(APPLE), stored().stock.length]).toEqual([1000, 4]);
});

test("without a readable record, the household's own pantry holds what is stocked", () => {
  savePantryStockItems([item(EGG, { quantity: 6 })]);
  storeState({ stock: stored().stock, profiles: [{ id: MY_PANTRY_ID, ingredientIds: 5 }] });
  expect(readPantryState().value.profiles[1]).toMatchObject({ id: MY_PANTRY_ID, ingredientIds: [EGG] });
});

test("stock is kept in the catalogue's units, each ingredient once", () => {
  storeState({
    stock: [
      { id: "ING-001603", quantity: 1, unit: "g", updatedAt: TIME },
      { id: "ING-001257", quantity: "1.23456", unit: "kg", minimumStock: 0.5, updatedAt: TIME },
      { id: APPLE, quantity: 3, unit: "each", notes: "x" },
      { id: EGG, quantity: 6, unit: "each" },
      { id: "pantry-custom-a", quantity: 2, unit: "cup", storageLocation: "shelf" },
    ],
  });
  expect(readPantryState().value.stock).toMatchObject([
    { id: "ING-001257", quantity: 1234.56, unit: "g", minimumStock: 500 },
    {
      id: APPLE,
      quantity: 0,
      unit: "g",
      notes:
        "x Previous non-egg count stock (3 each) needs review. Provendi did not invent a gram or millilitre value.",
    },
    { id: EGG, quantity: 6, unit: "each" },
    { id: "pantry-custom-a", quantity: 2, unit: "cup", storageLocation: "pantry", isCustom: true },
  ]);
  // What was counted in pieces stays in the ledger, but is no amount in grams, and later amounts can be saved.
  const counted = stockRow({ transactionId: "old", ingredientId: APPLE, quantityDelta: 3, unit: "each" });
  store.setItem(
    STORAGE_KEYS.pantryStockLedger,
    serializeStockLedger({ schemaVersion: 1, transactions: [counted], updatedAt: TIME }),
  );
  expect(quantityOf(APPLE)).toBe(0);
  for (const quantity of [500, 200]) {
    savePantryStockItems([item(APPLE, { quantity })]);
    expect(quantityOf(APPLE)).toBe(quantity);
  }
});

test("the built-in pantries are always there, and the selection always names pantries", () => {
  const [first, ...others] = [...getCatalogueItems().keys()];
  storeState({
    profiles: [
      { ...pantry(MASTER_PANTRY_ID, [...others, "pantry-custom-a"]), name: "Renamed", updatedAt: TIME },
      pantry("bar", [APPLE, APPLE, "ING-001603"]),
    ],
    activePantryId: "gone",
    loadedPantryIds: ["gone"],
    retiredBuiltInPantryProfileIds: ["old", "old", MY_PANTRY_ID],
    updatedAt: "2027-01-02T08:00:00.000Z",
  });
  const { profiles, ...state } = readPantryState().value;
  expect(profiles.map(({ id, name, updatedAt }) => [id, name, updatedAt])).toEqual([
    [MASTER_PANTRY_ID, "Master Pantry", TIME],
    [MY_PANTRY_ID, "My Pantry", UNKNOWN_TIME],
    ["bar", "bar", undefined],
  ]);
  expect(profiles.map(({ ingredientIds }) => ingredientIds)).toEqual([
    [first, ...others],
    ["pantry-custom-a"],
    [APPLE, "ING-001257"],
  ]);
  expect(state).toMatchObject({
    activePantryId: MASTER_PANTRY_ID,
    loadedPantryIds: [MASTER_PANTRY_ID],
    retiredBuiltInPantryProfileIds: ["old"],
  });
});

test("devices put the same records right alike, whatever the time and the order of their lists", () => {
  const stock = [
    { id: "ING-001603", quantity: 1, unit: "g", notes: "by an old id" },
    { id: "ING-001257", quantity: 2, unit: "kg", notes: "by today's" },
    { id: EGG, quantity: 6, unit: "each" },
  ];
  const profiles = [pantry("shed", [APPLE]), { ...pantry("bar", []), createdAt: TIME }, pantry(MASTER_PANTRY_ID, [])];
  const readOn = (day: string, members: object) => {
    vi.setSystemTime(day);
    storeState(members);
    return readPantryState().value;
  };
  const first = readOn("2027-01-02", { stock, profiles });
  const second = readOn("2027-01-03", { stock: stock.toReversed(), profiles: profiles.toReversed() });
  vi.useRealTimers();
  expect(second.profiles).toEqual(first.profiles);
  expect(second.stock.toReversed()).toEqual(first.stock);
  expect(first.stock.map(({ notes }) => notes)).toEqual(["by today's", ""]);
});

test("what a newer release noted on pantries and stock outlives changes made here", () => {
  savePantryStockItems([item(APPLE, { quantity: 2000 })]);
  const { stock, profiles } = stored();
  const noted = <Row extends object>(row: Row) => ({ ...row, since: "next year" });
  storeState({ ...noted({}), stock: stock.map(noted), profiles: profiles.map(noted) });
  savePantryStockItems([item(APPLE, { quantity: 500, notes: "Red" })]);
  savePantryProfiles(buildPantryProfileViews(readPantryState().value));
  const after = stored();
  expect(after.stock).toMatchObject([noted({ id: APPLE, notes: "Red" })]);
  expect([after, ...after.profiles]).toMatchObject([noted({}), noted({}), noted({})]);
});

test("only what a deleted pantry alone held goes with it", () => {
  savePantryStockItems([custom("shared"), custom("lonely"), custom("taken out"), item(APPLE)]);
  const ids = (...names: string[]) => names.map((name) => `pantry-custom-${name}`);
  updatePantryState((state) => ({
    ...state,
    profiles: [...state.profiles, pantry("bar", [...ids("shared", "lonely"), APPLE]), pantry("shed", ids("shared"))],
  }));
  const stockIds = () => readPantryState().value.stock.map(({ id }) => id);

  const views = buildPantryProfileViews(readPantryState().value);
  savePantryProfiles(views.map((view) => ({ ...view, name: `${view.name}!` })));
  expect(stockIds()).toHaveLength(4);
  savePantryProfiles(views.filter(({ id }) => id !== "bar"));
  expect(stockIds()).toEqual([...ids("shared", "taken out"), APPLE]);
});

test("an ingredient is shown as the household keeps it, over what the catalogue says", () => {
  const view = (members: Partial<PantryItem>, id = ALMOND_MILK) =>
    buildPantryItemView(toPantryStockItem(item(id, members)), id, TIME);
  const carton = { id: "p", size: 750, unit: "ml", label: "carton", active: true } as const;
  expect(view({ packageSizes: [carton], notes: "Oat is fine too" })).toMatchObject({
    name: "Almond Milk",
    size: 750,
    packageLabel: "carton",
    notes: "Oat is fine too",
    alwaysInStock: undefined,
  });
  const loose = { method: "loose-by-weight", retailUnit: "kg", priceBasisUnit: "kg" } as const;
  expect(view({ purchaseRule: loose, roundShoppingToPackageSize: true }, APPLE)).toMatchObject({
    defaultPurchaseUnit: "kg",
    roundShoppingToPackageSize: false,
  });
  expect(buildPantryItemView(undefined, "pantry-custom-gone", TIME)).toBeNull();
  expect(
    buildPantryItemView(toPantryStockItem(custom("Chilli", { unit: "ml" })), "pantry-custom-Chilli", TIME),
  ).toMatchObject({
    name: "Chilli",
    category: "Sauces",
    unitType: "volume",
  });
});

test("the loaded pantries show each of their ingredients once", () => {
  storeState({
    profiles: [pantry("a", [APPLE, EGG]), pantry("b", [EGG, "pantry-custom-gone"])],
    loadedPantryIds: ["b", "a"],
  });
  expect(selectLoadedPantryItems(readPantryState().value).map(({ id }) => id)).toEqual([EGG, APPLE]);
  expect(saveLoadedPantryIds(["a", "gone"])).toMatchObject({ loadedPantryIds: ["a"], activePantryId: "a" });
  const { updatedAt } = stored();
  store.setItem = () => expect.unreachable();
  expect(saveLoadedPantryIds(["a"])).toMatchObject({ loadedPantryIds: ["a"], updatedAt });
});
