import { beforeEach, expect, test } from "vitest";
import { createEmptyPantryState } from "../../pantry/canonicalState";
import { readPantryState } from "../../pantry/pantryState";
import { DEFAULT_SETTINGS, readSettingsRecords } from "../../settings/settings";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { readStoredValue, writeStoredValue } from "../../storage/storedValues";
import { installDeviceStore } from "../../testing/deviceStore";
import { settleLoadedBooks } from "../upkeep";
import {
  applyProvendiStartupEnvironment,
  initializeProvendiStartupEnvironment,
  resolveStartupSelection,
} from "./startupSelection";

const MASTER_BOOK = "test-master-recipe-book";
const loadedBooks = () => readStoredValue(STORAGE_KEYS.loadedRecipeBookIds, []).value;

beforeEach(() => {
  installDeviceStore();
});

test.each<[preferred: string[] | undefined, available: string[], expected: string[]]>([
  [
    [" b ", "a", "b"],
    ["a", "b", "c"],
    ["b", "a"],
  ],
  [["gone"], ["a", "main"], ["main"]],
  [undefined, ["a", "b"], ["a"]],
  [["a"], [], []],
])("of %j, with %j existing, %j are loaded", (preferred, available, expected) => {
  expect(resolveStartupSelection(preferred, available, "main")).toEqual(expected);
});

test("an older household takes its defaults from what this device has loaded, which stays loaded", () => {
  const pantry = { ...createEmptyPantryState("2027-01-01T00:00:00.000Z"), loadedPantryIds: ["my-pantry", "gone"] };
  writeStoredValue(STORAGE_KEYS.pantryState, pantry);
  writeStoredValue(STORAGE_KEYS.loadedRecipeBookIds, ["baking", "deleted"]);

  const selection = initializeProvendiStartupEnvironment(readSettingsRecords().merged, [MASTER_BOOK, "baking"]);
  expect(selection).toMatchObject({ migratedExistingSelection: true, recipeBookSelectionChanged: false });
  expect(readSettingsRecords().merged).toMatchObject({
    defaultLoadedPantryIds: ["my-pantry"],
    defaultLoadedRecipeBookIds: ["baking"],
  });
  expect(readPantryState().value.loadedPantryIds).toEqual(["my-pantry"]);
  expect(loadedBooks()).toEqual(["baking", "deleted"]);
});

test("defaults that name only deleted books become the master book, or else the first there is", () => {
  const settings = { ...DEFAULT_SETTINGS, defaultLoadedRecipeBookIds: ["deleted"] };
  writeStoredValue(STORAGE_KEYS.householdSettings, settings);
  expect(initializeProvendiStartupEnvironment(settings, ["baking"]).settings.defaultLoadedRecipeBookIds).toEqual([
    "baking",
  ]);
  expect(readSettingsRecords().household.value.defaultLoadedRecipeBookIds).toEqual(["baking"]);
});

test("the household's defaults are loaded when asked for; nothing is written when no book exists", () => {
  const settings = { ...DEFAULT_SETTINGS, defaultLoadedPantryIds: ["my-pantry"], defaultLoadedRecipeBookIds: ["b"] };
  applyProvendiStartupEnvironment(settings, ["a", "b"]);
  expect(readPantryState().value).toMatchObject({ loadedPantryIds: ["my-pantry"], activePantryId: "my-pantry" });
  expect(loadedBooks()).toEqual(["b"]);
  applyProvendiStartupEnvironment(settings, []);
  expect(loadedBooks()).toEqual(["b"]);
});

test.each([
  ["recipe books", STORAGE_KEYS.recipeBooks],
  ["pantries", STORAGE_KEYS.pantryState],
])("while the %s can't be read, nothing that the household loads counts as gone", async (_, key) => {
  const chosen = { defaultLoadedPantryIds: ["summer-house"], defaultLoadedRecipeBookIds: ["baking"] };
  writeStoredValue(STORAGE_KEYS.householdSettings, { ...DEFAULT_SETTINGS, ...chosen });
  getDeviceStore()!.setItem(key, "{damaged");
  await settleLoadedBooks();
  expect(readSettingsRecords().merged).toMatchObject(chosen);
});
