import { expect, test } from "vitest";
import { MASTER_RECIPE_BOOK_ID as MASTER } from "../storage/keys";
import { BUILT_IN_RECIPE_BOOK_CHAPTERS, BUILT_IN_RECIPE_BOOKS } from "./books/builtInRecipeBooks";
import {
  getRecipeBookPlacements,
  isEditableRecipeBook,
  normalizeRecipeBookPlacements,
  placeRecipeInRecipeBook,
  recipeHasBookPlacement,
  recipeIsInRecipeBooks,
  removeRecipeBookPlacement,
} from "./recipeBooks";
import type { RecipeBook, RecipeBookStructure } from "./recipeRecords";
import { savedRecipe } from "./testing";

const soups: RecipeBook = { ...BUILT_IN_RECIPE_BOOKS[0]!, id: "soups", name: "Soups", kind: "custom" };
const clear = { id: "clear", recipeBookId: "soups", name: "Clear", group: "library", sortOrder: 10 } as const;
const structure: RecipeBookStructure = {
  books: [...BUILT_IN_RECIPE_BOOKS, soups],
  chapters: [...BUILT_IN_RECIPE_BOOK_CHAPTERS, { ...clear, description: "" }],
};
const inSoupsAndMaster = savedRecipe({
  recipeBookPlacements: [{ bookId: "soups" }, { bookId: MASTER, chapterId: "mrb-soup" }],
});

test.each([
  [{ recipeBookPlacements: [{ bookId: "soups", chapterId: "clear" }] }, { bookId: "soups", chapterId: "clear" }],
  [
    { recipeBookIds: [MASTER], recipeBookChapterId: "mrb-soup" },
    { bookId: MASTER, chapterId: "mrb-soup" },
  ],
  [{ recipeBookPlacements: [{ bookId: "" }], userFolder: "My photo only recipes" }, { bookId: "photo-only-recipes" }],
  [{ sourceType: "youtube", importMode: "videoOnly" }, { bookId: "video-only-recipes" }],
  [{ sourceType: "book-photo", tags: [" Photo-Only "] }, { bookId: "photo-only-recipes" }],
  [{ sourceType: "book-photo", tags: ["youtube"] }, { bookId: "scanned-recipes" }],
  [{ tags: ["youtube"] }, { bookId: "video-recipes" }],
  [{ tags: ["master-recipe-book"] }, { bookId: MASTER }],
  [{}, { bookId: "imported-recipes" }],
] as const)("a recipe with %j stands at %j", (fields, placement) => {
  const normalized = normalizeRecipeBookPlacements(savedRecipe(fields));
  expect(normalized.recipeBookPlacements).toEqual([placement]);
  expect(normalizeRecipeBookPlacements(normalized)).toEqual(normalized);
});

test("a recipe is copied beside its other places, or moved away from them", () => {
  const copied = placeRecipeInRecipeBook(
    inSoupsAndMaster,
    { bookId: "soups", chapterId: "clear" },
    "copy",
    structure,
    "now",
  );
  expect(copied).toMatchObject({
    recipeBookPlacements: [
      { bookId: MASTER, chapterId: "mrb-soup" },
      { bookId: "soups", chapterId: "clear" },
    ],
    recipeBookIds: [MASTER, "soups"],
    userFolder: "Clear",
    tags: ["custom-recipe-book", "library"],
    updatedAt: "now",
  });
  expect(copied.recipeBookChapterId).toBeUndefined();

  expect(placeRecipeInRecipeBook(copied, { bookId: MASTER }, "move", structure)).toMatchObject({
    recipeBookPlacements: [{ bookId: MASTER, chapterId: "mrb-breakfast" }],
    recipeBookChapterId: "mrb-breakfast",
    userFolder: "Breakfast",
    tags: ["custom-recipe-book", "library", "master-recipe-book", "eatingTime"],
  });
  expect(placeRecipeInRecipeBook(copied, { bookId: "gone" }, "move", structure)).toMatchObject({
    recipeBookIds: ["imported-recipes"],
    userFolder: "Imported Recipes",
  });
});

test("a recipe leaves a place, but never its last one", () => {
  const left = removeRecipeBookPlacement(inSoupsAndMaster, { bookId: "soups", chapterId: "" }, structure);
  expect(left).toMatchObject({
    status: "removed",
    recipe: { recipeBookIds: [MASTER], recipeBookChapterId: "mrb-soup", userFolder: "Soup" },
  });
  const last = { bookId: MASTER, chapterId: "mrb-soup" };
  expect(removeRecipeBookPlacement(left.recipe, last, structure)).toEqual({
    status: "last-placement-retained",
    recipe: left.recipe,
  });
  expect(removeRecipeBookPlacement(left.recipe, { bookId: MASTER }, structure).status).toBe("placement-not-found");
});

test("books and chapters let their recipes through", () => {
  expect(recipeIsInRecipeBooks(inSoupsAndMaster, ["soups"])).toBe(true);
  expect(recipeIsInRecipeBooks(inSoupsAndMaster, [])).toBe(false);
  expect(recipeHasBookPlacement(inSoupsAndMaster, { bookId: "soups", chapterId: "mrb-soup" })).toBe(false);
  expect(recipeHasBookPlacement(inSoupsAndMaster, { bookId: MASTER, chapterId: "mrb-soup" })).toBe(true);
  expect(getRecipeBookPlacements(savedRecipe())).toEqual([{ bookId: "imported-recipes" }]);
});

test("the household may delete its own books and the Master Recipe Book", () => {
  expect(structure.books.filter(isEditableRecipeBook).map(({ id }) => id)).toEqual([MASTER, "soups"]);
  expect(isEditableRecipeBook({ ...soups, isProtected: true })).toBe(false);
});
