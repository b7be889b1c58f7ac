import { beforeEach, expect, test } from "vitest";
import { MASTER_RECIPE_BOOK_ID as MASTER, STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { createRecipeBook, createRecipeBookChapter } from "./bookEditing";
import { IMPORTED_RECIPES_BOOK_ID as IMPORTED, SCANNED_RECIPES_BOOK_ID as SCANNED } from "./books/builtInRecipeBooks";
import {
  getRecipeOrganizerMode,
  getRecipeQuickViewMode,
  isRecipeAtDestination,
  listRecipeBookDestinations,
  type RecipeOrganizerMode,
} from "./books/destinations";
import readLoadedRecipeBooks, { saveLoadedRecipeBookIds } from "./books/loadedBooks";
import { readRecipeBookStructure } from "./books/recipeBookStructure";
import { discardRecipeBook } from "./discardBook";
import { getRecipeBookPlacements } from "./recipeBooks";
import { fileRecipes, takeStoredRecipeFromPlace } from "./recipeFiling";
import type { SavedRecipe } from "./recipeRecords";
import { savedRecipe } from "./testing";
import { deleteSavedRecipes } from "./vault/deleteRecipe";
import { readRecipeVault, writeRecipeVault } from "./vault/vaultStore";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

function create(name: string): string {
  const created = createRecipeBook(name);
  if (created.status !== "created") throw new Error(created.status);
  return created.book.id;
}

function createChapter(bookId: string, name: string): string {
  const created = createRecipeBookChapter(bookId, name);
  if (created.status !== "created") throw new Error(created.status);
  return created.chapter.id;
}

const recipeIn = (id: string, ...bookIds: string[]): SavedRecipe =>
  savedRecipe({ id, title: id, recipeBookPlacements: bookIds.map((bookId) => ({ bookId })) });
const placesOf = (id: string) =>
  getRecipeBookPlacements(readRecipeVault().value.find((recipe) => recipe.id === id)!).map((place) =>
    [place.bookId, place.chapterId].filter(Boolean).join("/"),
  );

test("recipes are filed in a chapter, or in a book that has none", () => {
  const sunday = create("Sunday");
  const labelsOf = () =>
    listRecipeBookDestinations(readRecipeBookStructure()).flatMap(({ bookId, label }) =>
      bookId === sunday ? label : [],
    );
  expect(labelsOf()).toEqual(["Sunday"]);
  createChapter(sunday, "Roasts");
  createChapter(sunday, "Puddings");
  expect(labelsOf()).toEqual(["Sunday / Roasts", "Sunday / Puddings"]);
});

test("many recipes are moved or copied in one write, and none to a place that is gone", () => {
  const sunday = create("Sunday");
  const roasts = { bookId: sunday, chapterId: createChapter(sunday, "Roasts") };
  const puddings = { bookId: sunday, chapterId: createChapter(sunday, "Puddings") };
  writeRecipeVault([recipeIn("a", IMPORTED), recipeIn("b", IMPORTED, SCANNED), recipeIn("c", IMPORTED)]);
  const key = STORAGE_KEYS.recipes;
  let writes = 0;
  const setItem = store.setItem.bind(store);
  store.setItem = (name, value) => {
    if (name.includes(key)) writes += 1;
    setItem(name, value);
  };
  expect(fileRecipes(["a", "b", "gone"], roasts, "copy")?.map(({ id }) => id)).toEqual(["a", "b"]);
  expect(writes).toBe(1);
  expect(["a", "b", "c"].map(placesOf)).toEqual([
    [IMPORTED, `${sunday}/${roasts.chapterId}`],
    [IMPORTED, SCANNED, `${sunday}/${roasts.chapterId}`],
    [IMPORTED],
  ]);
  // Of a book's chapters a recipe stands in one.
  fileRecipes(["a"], puddings, "copy");
  fileRecipes(["b"], puddings, "move");
  expect(["a", "b"].map(placesOf)).toEqual([
    [IMPORTED, `${sunday}/${puddings.chapterId}`],
    [`${sunday}/${puddings.chapterId}`],
  ]);
  const before = readRecipeVault().value;
  expect(fileRecipes(["c"], { bookId: sunday }, "move")).toBeNull();
  expect(fileRecipes(["c"], { bookId: "gone" }, "move")).toBeNull();
  expect(readRecipeVault().value).toBe(before);
});

test("out of its last book a recipe falls into the one for its kind, and no further", () => {
  const sunday = create("Sunday");
  writeRecipeVault([recipeIn("typed", sunday), { ...recipeIn("photographed", sunday), sourceType: "book-photo" }]);
  const take = (id: string, bookId: string) => takeStoredRecipeFromPlace(id, { bookId })?.status;
  expect([take("typed", sunday), take("photographed", sunday)]).toEqual(["imported", "imported"]);
  expect([placesOf("typed"), placesOf("photographed")]).toEqual([[IMPORTED], [SCANNED]]);
  expect([take("typed", IMPORTED), take("typed", sunday), take("gone", sunday)]).toEqual([
    "last-placement-retained",
    "placement-not-found",
    undefined,
  ]);
});

test("where the user files a photographed recipe, it stays", () => {
  writeRecipeVault([{ ...recipeIn("photographed", SCANNED), sourceType: "book-photo" }]);
  const [recipe] = fileRecipes(["photographed"], { bookId: IMPORTED }, "move")!;
  writeRecipeVault([{ ...recipe!, title: "Changed" }]);
  expect(placesOf("photographed")).toEqual([IMPORTED]);
});

test("with a book its device shows the books into which the recipes fell, and never none", () => {
  const sunday = create("Sunday");
  writeRecipeVault([recipeIn("alone", sunday), recipeIn("also", sunday, MASTER)]);
  saveLoadedRecipeBookIds([MASTER, sunday]);
  expect(discardRecipeBook(sunday).status).toBe("deleted");
  expect(readLoadedRecipeBooks().loadedRecipeBookIds).toEqual([MASTER, IMPORTED]);
  expect([placesOf("alone"), placesOf("also")]).toEqual([[IMPORTED], [MASTER]]);

  const only = create("Only");
  saveLoadedRecipeBookIds([only]);
  discardRecipeBook(only);
  expect(readLoadedRecipeBooks().loadedRecipeBookIds).toHaveLength(6);
  expect(discardRecipeBook(IMPORTED).status).toBe("protected");
});

test("of many recipes those that a plan needs are kept, and those that have changed since the question", async () => {
  writeRecipeVault([recipeIn("a", IMPORTED), recipeIn("b", IMPORTED), recipeIn("c", IMPORTED, MASTER)]);
  const items = [{ id: "planned", recipeId: "b", recipeTitle: "B" }];
  store.setItem(STORAGE_KEYS.recipeOccasions, JSON.stringify([{ id: "braai", name: "Braai", items }]));
  const mayDelete = (recipe: SavedRecipe) => getRecipeBookPlacements(recipe).length === 1;
  const results = await deleteSavedRecipes(["a", "b", "c", "gone"], { mayDelete });
  expect([...results.values()].map(({ status }) => status)).toEqual([
    "deleted",
    "used-by-occasion",
    "changed",
    "missing",
  ]);
  expect(readRecipeVault().value.map(({ id }) => id)).toEqual(["b", "c"]);
});

test.each<[Parameters<typeof getRecipeOrganizerMode>, RecipeOrganizerMode]>([
  [[false, true, true, true], "choose-destination"],
  [[true, true, true, true], "delete"],
  [[true, true, true], "remove"],
  [[true, true, false, true], "choose-destination"],
  [[true, false, true, true], "already-added"],
  [[true, false, false, true], "add"],
])("the card of %j offers %s", (facts, mode) => {
  expect(getRecipeOrganizerMode(...facts)).toBe(mode);
});

test("the tab of a book says what it stands for", () => {
  const modes: Parameters<typeof getRecipeQuickViewMode>[] = [
    ["a", "a", "a", true],
    ["a", "a", "a", false],
    ["a", "b", "a", false],
    ["a", "b", "b", true],
  ];
  expect(modes.map((facts) => getRecipeQuickViewMode(...facts))).toEqual(["remove", "view", "add", "neutral"]);
  expect(isRecipeAtDestination(recipeIn("a", MASTER), { bookId: MASTER, chapterId: "mrb-dinner" })).toBe(false);
});
