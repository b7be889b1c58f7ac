import { beforeEach, expect, test, vi } from "vitest";
import { MASTER_PANTRY_ID, MY_PANTRY_ID, STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { getCatalogueItems } from "./catalogueItems";
import { deleteCustomPantryIngredient, saveCustomPantryItemToProfiles } from "./customIngredients";
import {
  addPantryIngredientsToProfile,
  addPantryIngredientToProfile,
  movePantryIngredientToProfile,
  removePantryIngredientFromProfile,
  removePantryIngredientsFromProfile,
} from "./membership";
import {
  createCustomPantryProfileFromIngredients,
  createEmptyCustomPantryProfile,
  deleteCustomPantryProfile,
  duplicatePantryProfileAsCustom,
  renameCustomPantryProfile,
} from "./pantryEditing";
import { getPantryProfileDisplayName } from "./pantryNames";
import {
  activateExistingPantryIngredient,
  adjustPantryItemStock,
  savePantryItemStock,
  updatePantryIngredientAvailabilityBatch,
} from "./pantryOperations";
import { readPantryState, saveLoadedPantryIds } from "./pantryState";
import { applyPantryStockUpdate } from "./stockUpdate";
import { resolvePantryVisibility } from "./writeTarget";

const APPLE = "ING-000035";
const ALMOND_MILK = "ING-000023";
const EGG = "ING-000459";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const apple = getCatalogueItems().get(APPLE)!;
const heldBy = (pantryId: string) => readPantryState().value.profiles.find(({ id }) => id === pantryId)?.ingredientIds;
const quantityOf = (id: string) => readPantryState().value.stock.find((item) => item.id === id)?.quantity;
const storedText = () => store.getItem(STORAGE_KEYS.pantryState);

test("an ingredient taken out of its pantry and put back has the amount it had", () => {
  const { item } = saveCustomPantryItemToProfiles({ name: "Chilli oil", unit: "litre", quantity: 250 });
  expect(heldBy(MY_PANTRY_ID)).toEqual([item.id]);
  expect(removePantryIngredientFromProfile(item.id, MY_PANTRY_ID)).toMatchObject({ ok: true, alreadyAbsent: false });
  expect(heldBy(MY_PANTRY_ID)).toEqual([]);
  expect(addPantryIngredientToProfile(item.id, MY_PANTRY_ID)).toMatchObject({ ok: true, alreadyPresent: false });
  expect([heldBy(MY_PANTRY_ID), quantityOf(item.id)]).toEqual([[item.id], 250]);
});

test("the first ingredient of a new kitchen goes into its pantry, and again writes nothing", () => {
  expect(addPantryIngredientsToProfile([` ${APPLE} `, EGG, EGG], MY_PANTRY_ID)).toEqual({
    ok: true,
    destinationPantryProfileId: MY_PANTRY_ID,
    destinationPantryName: "Pantry",
    addedCount: 2,
  });
  const before = storedText();
  expect(addPantryIngredientsToProfile([EGG], MY_PANTRY_ID)).toMatchObject({ ok: true, addedCount: 0 });
  expect(removePantryIngredientsFromProfile([ALMOND_MILK], MY_PANTRY_ID)).toMatchObject({
    removedCount: 0,
    alreadyAbsentCount: 1,
  });
  expect(storedText()).toBe(before);
});

test.each<[string, () => { ok: boolean; error?: string }, string]>([
  ["adding nothing", () => addPantryIngredientsToProfile([], MY_PANTRY_ID), "The pantry ingredient was not found."],
  ["adding nowhere", () => addPantryIngredientsToProfile([APPLE], " "), "Choose a destination pantry."],
  ["adding to no pantry", () => addPantryIngredientsToProfile([APPLE], "x"), "The destination pantry was not found."],
  [
    "adding to the catalogue",
    () => addPantryIngredientsToProfile([APPLE], MASTER_PANTRY_ID),
    "All ingredients is a protected view. Choose a pantry that holds stock.",
  ],
  [
    "adding the unknown",
    () => addPantryIngredientsToProfile(["x"], MY_PANTRY_ID),
    "The pantry ingredient was not found.",
  ],
  ["removing nothing", () => removePantryIngredientsFromProfile([" "], "x"), "Select at least one pantry ingredient."],
  [
    "removing from the catalogue",
    () => removePantryIngredientsFromProfile([APPLE], MASTER_PANTRY_ID),
    "All ingredients is a protected view. Remove membership from a writable pantry.",
  ],
  ["moving nowhere", () => movePantryIngredientToProfile(APPLE, MY_PANTRY_ID, ""), "Choose a destination pantry."],
])("%s is refused", (_name, act, error) => {
  expect(act()).toMatchObject({ ok: false, error });
  expect(storedText()).toBeNull();
});

test("what can't be read is refused and left alone", () => {
  store.setItem(STORAGE_KEYS.pantryState, "{}");
  expect(addPantryIngredientsToProfile([APPLE], MY_PANTRY_ID)).toEqual({
    ok: false,
    error: "Pantry locations are not available.",
  });
  expect(deleteCustomPantryIngredient("x").reason).toBe("Pantry data is unavailable.");
  expect(updatePantryIngredientAvailabilityBatch([{ item: apple, availableInPantry: true }])).toEqual([]);
  expect(() => createEmptyCustomPantryProfile("Shed")).toThrow("unreadable pantry data");
  expect(storedText()).toBe("{}");
});

test("moving takes an ingredient along, except out of the catalogue", () => {
  const { profile: shed } = createEmptyCustomPantryProfile("Shed");
  expect(movePantryIngredientToProfile(APPLE, MASTER_PANTRY_ID, MY_PANTRY_ID)).toMatchObject({
    sourceMembershipRetained: true,
  });
  expect(heldBy(MASTER_PANTRY_ID)).toContain(APPLE);
  movePantryIngredientToProfile(APPLE, MY_PANTRY_ID, shed.id);
  expect([heldBy(MY_PANTRY_ID), heldBy(shed.id)]).toEqual([[], [APPLE]]);
});

test("pantry names: what is taken, what is permanent, and what people see", () => {
  for (const name of [" my  PANTRY", "Pantry"]) {
    expect(() => createEmptyCustomPantryProfile(name)).toThrow("A pantry already uses that name.");
  }
  expect(createEmptyCustomPantryProfile(" ").profile.name).toBe("Custom");
  const { profile } = createEmptyCustomPantryProfile("Cold");
  const rename = (id: string, name: string) => renameCustomPantryProfile(id, name).status;
  expect([
    rename("gone", "x"),
    rename(MY_PANTRY_ID, "x"),
    rename(profile.id, " "),
    rename(profile.id, "all INGREDIENTS"),
    rename(profile.id, "Custom"),
    rename(profile.id, " Fridge "),
  ]).toEqual(["missing", "protected", "empty", "duplicate", "duplicate", "updated"]);
  // From now on it is the household's one fridge.
  expect(rename(profile.id, "Cold")).toBe("protected");
  expect(deleteCustomPantryProfile(profile.id).deleted).toBe(false);
  expect(() => createEmptyCustomPantryProfile("fridge")).toThrow("A pantry already uses that name.");
  expect(readPantryState().value.profiles.map(getPantryProfileDisplayName)).toEqual([
    "All ingredients",
    "Pantry",
    "Custom",
    "Fridge",
  ]);
});

test("a pantry is created from ingredients, copied, and deleted while it is active", () => {
  savePantryItemStock(APPLE, { quantity: 3, unit: "kg" });
  const { profile } = createCustomPantryProfileFromIngredients("Cellar", [apple]);
  const copy = duplicatePantryProfileAsCustom(profile.id, "").profile;
  expect(copy).toMatchObject({ name: "Cellar copy", items: [{ id: APPLE, quantity: 3000 }] });
  expect(duplicatePantryProfileAsCustom("gone", "x").profile).toBeUndefined();
  saveLoadedPantryIds([profile.id]);
  expect(deleteCustomPantryProfile(profile.id).deleted).toBe(true);
  expect(readPantryState().value).toMatchObject({
    activePantryId: MASTER_PANTRY_ID,
    loadedPantryIds: [MASTER_PANTRY_ID],
  });
});

test("the household's own ingredients: where they go, how they are measured, and how they leave", () => {
  expect(() => saveCustomPantryItemToProfiles({ name: "Bun", unit: "each" })).toThrow("must use grams");
  const { item, profiles } = saveCustomPantryItemToProfiles({
    name: " Curry paste ",
    unit: "kg",
    category: "Sauces",
    subCategory: "Pastes",
    newPantryName: "Cellar",
    targetPantryProfileIds: [MASTER_PANTRY_ID],
  });
  expect(item).toMatchObject({ name: "Curry paste", unit: "g" });
  expect(profiles.filter(({ items }) => items.some(({ id }) => id === item.id)).map(({ name }) => name)).toEqual([
    "Cellar",
  ]);
  expect(deleteCustomPantryIngredient(APPLE)).toMatchObject({ deleted: false, removedFromPantryCount: 0 });
  expect(deleteCustomPantryIngredient(item.id)).toEqual({ deleted: true, removedFromPantryCount: 1 });
  expect(readPantryState().value).toMatchObject({ stock: [], profiles: [{}, {}, { customCategoryPaths: [] }] });
});

test("stock is set and adjusted in the ingredient's own unit, never below nothing", () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  expect(savePantryItemStock(APPLE, { quantity: 2, unit: "kg" })).toMatchObject({ quantity: 2000, unit: "g" });
  expect(savePantryItemStock(APPLE, { unit: "ml", notes: "Sour" })).toMatchObject({ quantity: 2000, notes: "Sour" });
  expect(savePantryItemStock(APPLE, { unit: "kg" })).toMatchObject({ quantity: 2000, unit: "g" });
  expect(warn).toHaveBeenCalledExactlyOnceWith(`[Pantry] Invalid pantry stock unit skipped for ${APPLE}: ml`);
  expect(adjustPantryItemStock(APPLE, -2500)).toMatchObject([{ quantity: 0 }]);
  expect(savePantryItemStock("unknown", { quantity: 1 })).toBeUndefined();
  expect(adjustPantryItemStock(APPLE, Number.NaN)).toEqual([]);
});

test("package sizes: unusable ones change nothing, and cleared ones stay cleared", () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const { item } = saveCustomPantryItemToProfiles({
    name: "Tahini",
    unit: "g",
    packageSizes: [{ id: "jar", size: 300, unit: "g", label: "jar", active: true }],
  });
  expect(applyPantryStockUpdate(item, { packageSizes: [{ size: 1, unit: "ml" }] }).packageSizes).toEqual(
    item.packageSizes,
  );
  const larger = { id: "tub", size: 1, unit: "kg", label: " tub ", active: true };
  expect(savePantryItemStock(item.id, { packageSizes: [larger] })).toMatchObject({ size: 1, packageLabel: "tub" });
  expect(savePantryItemStock(item.id, { packageSizes: [] })?.packageSizes).toBeUndefined();
});

test("an own ingredient without package sizes gets none, however often it is saved", () => {
  const { item } = saveCustomPantryItemToProfiles({ name: "Gran's rub", unit: "g", quantity: 80 });
  for (const quantity of [60, 40]) expect(savePantryItemStock(item.id, { quantity })?.packageSizes).toBeUndefined();
});

test("ingredients are put into pantries and taken out in one go, whatever their stock", () => {
  savePantryItemStock(APPLE, { quantity: 500 });
  const { profile: shed } = createEmptyCustomPantryProfile("Shed");
  const changes = [
    { item: apple, availableInPantry: true },
    { item: getCatalogueItems().get(EGG)!, availableInPantry: false },
  ];
  const touched = updatePantryIngredientAvailabilityBatch(changes, [MY_PANTRY_ID, shed.id, MASTER_PANTRY_ID]);
  expect(touched.map(({ id }) => id)).toEqual([APPLE, APPLE]);
  expect([heldBy(shed.id), quantityOf(APPLE)]).toEqual([[APPLE], 500]);
  updatePantryIngredientAvailabilityBatch([{ item: apple, availableInPantry: false }], [shed.id]);
  expect([heldBy(MY_PANTRY_ID), heldBy(shed.id)]).toEqual([[APPLE], []]);
  // The active pantry is the catalogue's, which takes nothing.
  expect(activateExistingPantryIngredient(EGG).updatedItems).toHaveLength(1);
  expect(heldBy(MY_PANTRY_ID)).toEqual([APPLE, EGG]);
});

test("one pantry is always visible, and new stock goes to a visible one", () => {
  const profiles = [MASTER_PANTRY_ID, "bar", MY_PANTRY_ID].map((id) => ({ id }));
  const resolve = (hiddenPantryIds: string[], defaultStockPantryId = "") =>
    Object.values(resolvePantryVisibility(profiles, { hiddenPantryIds, defaultStockPantryId }));
  expect(resolve([])).toEqual([["bar", MY_PANTRY_ID], MY_PANTRY_ID]);
  expect(resolve([], "bar")).toEqual([["bar", MY_PANTRY_ID], "bar"]);
  expect(resolve([MY_PANTRY_ID], MY_PANTRY_ID)).toEqual([["bar"], "bar"]);
  expect(resolve(["bar", MY_PANTRY_ID], "bar")).toEqual([[MY_PANTRY_ID], MY_PANTRY_ID]);
  expect(resolvePantryVisibility([{ id: MASTER_PANTRY_ID }], {}).defaultPantryId).toBe("");
});
