import { expect, test } from "vitest";
import { MASTER_PANTRY_ID, MY_PANTRY_ID } from "../../storage/keys";
import { createEmptyPantryState } from "../canonicalState";
import { isBuiltInIngredient } from "../catalogueItems";
import type { PantryProfileRecord, PantryState, PantryStockItem } from "../pantryRecords";
import { migratePantryBuiltIns, type PantryMigrationStores } from "./builtInMigration";
import { getLegacyPresets } from "./legacyPresets";

const MADE = "2026-02-03T04:05:06.000Z";
const NOW = "2027-01-01T08:00:00.000Z";
const SAFFRON = "ING-001101";

const preset = (name: string, more: readonly string[] = [], members: Partial<PantryProfileRecord> = {}) => ({
  id: `preset-${name.toLowerCase()}`,
  name,
  ingredientIds: [...getLegacyPresets().get(name.toLowerCase())!, ...more],
  createdAt: MADE,
  ...members,
});

function kitchen(profiles: readonly PantryProfileRecord[], state: Partial<PantryState> = {}): PantryMigrationStores {
  const empty = createEmptyPantryState(MADE);
  return deepFreeze({
    pantryState: { ...empty, ...state, profiles: [...empty.profiles, ...profiles] },
    householdSettings: { defaultLoadedPantryIds: [MASTER_PANTRY_ID] },
    productProfiles: [],
    inboxRecords: [],
  });
}

function deepFreeze<Value>(value: Value): Value {
  if (typeof value === "object" && value !== null) Object.values(Object.freeze(value)).forEach(deepFreeze);
  return value;
}

const idsOf = ({ pantryState }: PantryMigrationStores) => pantryState.profiles.map(({ id }) => id);
const mine = ({ pantryState }: PantryMigrationStores) =>
  pantryState.profiles.find(({ id }) => id === MY_PANTRY_ID)!.ingredientIds;

test("presets that were made together go, and what the household had or added is in My Pantry", () => {
  expect([...getLegacyPresets().values()].every((ids) => [...ids].every(isBuiltInIngredient))).toBe(true);
  const before = kitchen(
    [
      preset("Basic"),
      preset("Essential"),
      preset("Breakfast"),
      preset("Dinner", [SAFFRON, "sauce"], { customCategoryPaths: [{ category: "Sauces", subCategory: "Hot" }] }),
      { id: "mine", name: "Cellar", ingredientIds: [SAFFRON], createdAt: MADE },
    ],
    {
      activePantryId: "preset-dinner",
      loadedPantryIds: ["preset-basic", "preset-dinner", "not here yet", MY_PANTRY_ID],
      stock: [{ id: "sauce", isCustom: true, customCategory: "Sauces", customSubCategory: "Hot" } as PantryStockItem],
    },
  );
  const { stores, actions } = migratePantryBuiltIns(before, NOW);
  expect(idsOf(stores)).toEqual([MASTER_PANTRY_ID, MY_PANTRY_ID, "mine"]);
  expect(mine(stores)).toEqual([...getLegacyPresets().get("basic")!, SAFFRON, "sauce"]);
  expect(stores.pantryState.profiles[1]!.customCategoryPaths).toEqual([{ category: "Sauces", subCategory: "Hot" }]);
  expect(stores.pantryState).toMatchObject({
    activePantryId: MASTER_PANTRY_ID,
    loadedPantryIds: [MY_PANTRY_ID, MASTER_PANTRY_ID, "not here yet"],
    retiredBuiltInPantryProfileIds: ["preset-basic", "preset-essential", "preset-breakfast", "preset-dinner"],
  });
  expect(actions).toContain("retired-built-in-pantries-removed:4");

  const again = migratePantryBuiltIns(deepFreeze(stores), NOW);
  expect(again.actions).toEqual(["current"]);
  for (const [name, store] of Object.entries(again.stores)) expect(store).toBe(stores[name as keyof typeof stores]);

  // A device that knows nothing of it brings one back.
  const { pantryState } = stores;
  const returned = {
    ...stores,
    pantryState: { ...pantryState, profiles: [...pantryState.profiles, preset("Lunch", [], { id: "preset-dinner" })] },
  };
  expect(idsOf(migratePantryBuiltIns(returned, NOW).stores)).toEqual(idsOf(stores));
});

test.each<[string, PantryProfileRecord[]]>([
  ["only two are as they were made", [preset("Basic"), preset("Lunch"), preset("Dinner", [SAFFRON])]],
  ["they were made at different times", [preset("Basic"), preset("Lunch"), preset("Dinner", [], { createdAt: NOW })]],
  ["two have one name", [preset("Basic"), preset("Lunch"), preset("Dinner"), preset("Dinner", [], { id: "other" })]],
  [
    "nobody knows when they were made",
    ["Basic", "Lunch", "Dinner"].map((name) => preset(name, [], { createdAtWasInferred: true })),
  ],
])("pantries with the presets' names stay when %s", (_, profiles) => {
  const before = kitchen(profiles);
  expect(migratePantryBuiltIns(before, NOW)).toEqual({ stores: before, actions: ["current"] });
});

test("the pantry of scanned products goes, and whatever names it names My Pantry", () => {
  const before: PantryMigrationStores = deepFreeze({
    ...kitchen([{ id: "scan-pantry", name: "Scanned", ingredientIds: [SAFFRON] }], {
      activePantryId: "scan-pantry",
      loadedPantryIds: ["scan-pantry"],
    }),
    householdSettings: { defaultLoadedPantryIds: ["scan-pantry", MASTER_PANTRY_ID] },
    productProfiles: [{ id: "a", defaultPantryProfileId: "scan-pantry" }, { id: "b" }],
    inboxRecords: [{ id: "c", destinationPantryProfileId: "scan-pantry" }],
  });
  const { stores } = migratePantryBuiltIns(before, NOW);
  expect(mine(stores)).toEqual([SAFFRON]);
  expect(stores).toMatchObject({
    pantryState: { activePantryId: MY_PANTRY_ID, loadedPantryIds: [MY_PANTRY_ID] },
    householdSettings: { defaultLoadedPantryIds: [MY_PANTRY_ID, MASTER_PANTRY_ID] },
    productProfiles: [{ id: "a", defaultPantryProfileId: MY_PANTRY_ID, updatedAt: NOW }, { id: "b" }],
    inboxRecords: [{ id: "c", destinationPantryProfileId: MY_PANTRY_ID, updatedAt: NOW }],
  });
  expect(stores.productProfiles[1]).toBe(before.productProfiles[1]);
});
