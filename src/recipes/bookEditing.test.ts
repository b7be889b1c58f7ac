import { beforeEach, expect, test } from "vitest";
import { MASTER_RECIPE_BOOK_ID as MASTER, STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import {
  createRecipeBook,
  createRecipeBookChapter,
  deleteRecipeBook,
  deleteRecipeBookChapter,
  updateRecipeBook,
} from "./bookEditing";
import { readRecipeBookStructure } from "./books/recipeBookStructure";
import type { RecipeBook, SavedRecipe } from "./recipeRecords";
import { savedRecipe } from "./testing";
import { readRecipeVault } from "./vault/vaultStore";

const { recipeBooks, recipeBookChapters, recipes } = STORAGE_KEYS;

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const keep = (key: string, value: unknown) => store.setItem(key, JSON.stringify(value));
const contents = () => [recipeBooks, recipeBookChapters, recipes].map((key) => store.getItem(key));
const bookNames = () => readRecipeBookStructure().books.map(({ name }) => name);

function create(name: string): RecipeBook {
  const created = createRecipeBook(name);
  if (created.status !== "created") throw new Error(created.status);
  return created.book;
}

function keepRecipe(fields: Partial<SavedRecipe>): () => SavedRecipe {
  keep(recipes, [savedRecipe({ recipeRef: "#001", ...fields })]);
  return () => readRecipeVault().value[0]!;
}

test("a new household has the built-in books, and the structure stays the same object until it changes", () => {
  const structure = readRecipeBookStructure();
  expect([structure.books.length, structure.chapters.length]).toEqual([6, 25]);
  expect(readRecipeBookStructure()).toBe(structure);
  keep(recipeBooks, []);
  expect(readRecipeBookStructure()).toBe(structure);
});

test("books of the household show by age, under names of their own", () => {
  const own = (name: string, at: number) => ({ ...create(`Book ${at}`), name, createdAt: `2027-01-0${5 - at}` });
  keep(recipeBooks, [" ", "SOUPS", "soups", "Soups", "imported  recipes"].map(own));
  expect(bookNames().slice(6)).toEqual([
    "imported recipes (Personal)",
    "Soups",
    "soups (Personal)",
    "SOUPS (Personal 2)",
    "Recipe Book",
  ]);
});

test("books and chapters are created under new names only", () => {
  expect([" ", " imported  RECIPES "].map((name) => createRecipeBook(name).status)).toEqual(["empty", "duplicate"]);
  expect(contents()).toEqual([null, null, null]);
  const { id } = create("  Family   Soups ");
  expect(bookNames().at(-1)).toBe("Family Soups");

  const chapter = { group: "library", description: "Custom chapter in Family Soups.", sortOrder: 10 };
  expect(createRecipeBookChapter(id, "Clear")).toMatchObject({ status: "created", chapter });
  expect(createRecipeBookChapter(id, " clear").status).toBe("duplicate");
  expect(createRecipeBookChapter("gone", " ").status).toBe("missing-book");
  expect(createRecipeBookChapter(MASTER, "Breads")).toMatchObject({ chapter: { sortOrder: 420 } });
});

test("a new name reaches chapters and recipes; a built-in book under its own name isn't stored", () => {
  const recipe = keepRecipe({ recipeBookPlacements: [{ bookId: MASTER, chapterId: "mrb-soup" }], userFolder: "Soup" });
  expect(updateRecipeBook(MASTER, "Video recipes").status).toBe("duplicate-book-name");
  expect(updateRecipeBook(MASTER, "Ours", new Map([["mrb-soup", "lunch"]])).status).toBe("duplicate-chapter-name");
  expect(updateRecipeBook(MASTER, "Ours", new Map([["mrb-soup", " "]])).status).toBe("empty-chapter-name");
  expect(contents().slice(0, 2)).toEqual([null, null]);

  const { structure } = updateRecipeBook(MASTER, "Family  Favourites", new Map([["mrb-soup", "Broth"]]));
  expect(structure.books[0]!.name).toBe("Family Favourites");
  expect(structure.chapters.find(({ id }) => id === "mrb-soup")!.name).toBe("Broth");
  expect(recipe().userFolder).toBe("Broth");

  updateRecipeBook(MASTER, "Master Recipe Book", new Map([["mrb-soup", "Soup"]]));
  expect(contents().slice(0, 2)).toEqual(["[]", "[]"]);
});

test("recipes of a deleted book keep their other places, or go where imports go", () => {
  const { id } = create("Soups");
  createRecipeBookChapter(id, "Clear");
  const recipe = keepRecipe({ recipeBookPlacements: [{ bookId: id }, { bookId: MASTER, chapterId: "mrb-soup" }] });
  expect(deleteRecipeBook(id)).toMatchObject({ status: "deleted", deletedBookName: "Soups" });
  expect(recipe()).toMatchObject({ recipeBookIds: [MASTER], recipeBookChapterId: "mrb-soup" });

  expect(deleteRecipeBook(MASTER).structure).toMatchObject({ books: { length: 5 }, chapters: [] });
  expect(recipe()).toMatchObject({ recipeBookPlacements: [{ bookId: "imported-recipes" }] });
  expect(contents()[1]).toBe("[]");
  expect(["imported-recipes", "gone"].map((book) => deleteRecipeBook(book).status)).toEqual(["protected", "missing"]);
});

test("recipes of a deleted chapter stay in the book", () => {
  const place = { recipeBookIds: [MASTER], recipeBookChapterId: "mrb-dessert", userFolder: "Dessert" };
  const recipe = keepRecipe(place);
  expect(deleteRecipeBookChapter("mrb-dessert")).toMatchObject({ status: "deleted", recipeBookId: MASTER });
  expect(recipe()).toMatchObject({ recipeBookPlacements: [{ bookId: MASTER }], userFolder: "Dessert" });
  expect(readRecipeBookStructure().chapters.length).toBe(24);
  expect(deleteRecipeBookChapter("mrb-dessert").status).toBe("missing");
});

test.each([
  [recipeBooks, () => createRecipeBook("Soups")],
  [recipeBookChapters, () => createRecipeBookChapter(MASTER, "Breads")],
  [recipes, () => deleteRecipeBook(MASTER)],
  [recipes, () => deleteRecipeBookChapter("mrb-dessert")],
])("where %s can't be read, nothing is changed", (key, change) => {
  store.setItem(key, '{"id":1}');
  const before = contents();
  expect(change).toThrow("Provendi stopped before changing");
  expect(contents()).toEqual(before);
  expect(readRecipeBookStructure().books.length).toBe(6);
});
