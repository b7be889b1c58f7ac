/*
 * Tests organizing recipes through the running app in a browser: adding by shortcut and by
 * dragging, removing, deleting while the recipe changes underneath, and deleting several at once.
 * Each test opens the app with its own recipes through openRecipes, acts on the visible controls,
 * then checks both the message on the page and the recipes in the vault. The id of the Sunday book
 * is shared by the tests and set anew at each opening.
 */
import { beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { pantryPart } from "../../../pantry/pagePart";
import { MASTER_RECIPE_BOOK_ID, STORAGE_KEYS } from "../../../storage/keys";
import { writeStoredValue } from "../../../storage/storedValues";
import { withStoredData } from "../../../storage/withStoredData";
import { choose, openApp } from "../../../testing/openApp";
import { createRecipeBook } from "../../bookEditing";
import { IMPORTED_RECIPES_BOOK_ID } from "../../books/builtInRecipeBooks";
import { saveLoadedRecipeBookIds } from "../../books/loadedBooks";
import { recipesPart } from "../../pagePart";
import { getRecipeBookPlacements } from "../../recipeBooks";
import { fileRecipes } from "../../recipeFiling";
import type { SavedRecipe } from "../../recipeRecords";
import { savedRecipe } from "../../testing";
import { readRecipeVault, writeRecipeVault } from "../../vault/vaultStore";
import { recipeScreensPart } from "../pagePart";

const button = (name: string | RegExp) => page.getByRole("button", { name });
const outcome = (text: string) => expect.element(page.getByText(text)).toBeVisible();
/**
 * Reads the stored vault and not the page. Gives undefined for a recipe that is gone, which keeps
 * a deleted recipe apart from one without books.
 */
const booksOf = (id: string) => {
  const recipe = readRecipeVault().value.find((candidate) => candidate.id === id);
  return recipe && getRecipeBookPlacements(recipe).map(({ bookId }) => bookId);
};
const recipeIn = (id: string, bookId: string): SavedRecipe =>
  savedRecipe({ id, title: `Soup ${id}`, recipeBookPlacements: [{ bookId }] });

/**
 * The id is known only once the book is created, so this may be read only after openRecipes has
 * finished.
 */
let sunday: string;
/**
 * One of the recipes must have the id a, because the wait at the end looks for Soup a as the sign
 * that the list is drawn.
 */
async function openRecipes(...recipes: SavedRecipe[]): Promise<void> {
  await openApp(recipesPart, pantryPart, recipeScreensPart);
  await withStoredData(() => {
    writeRecipeVault(recipes);
    const created = createRecipeBook("Sunday");
    sunday = created.status === "created" ? created.book.id : "";
    // Sunday is left out of the loaded books, so the tests start from a list that shows other
    // books than the destination.
    saveLoadedRecipeBookIds([MASTER_RECIPE_BOOK_ID, IMPORTED_RECIPES_BOOK_ID]);
  });
  await choose("Recipes");
  await expect.element(page.getByText("Soup a")).toBeVisible();
}

/**
 * Opens the organizer first and then its menu. The name is looked for inside the menu's group,
 * since other buttons on the page can carry the name of the same book.
 */
async function chooseDestination(name: string): Promise<void> {
  await button("Add recipes to a book").click();
  await button(/^Recipe book destination/).click();
  await page.getByRole("group", { name: "Recipe book destinations" }).getByRole("button", { name }).click();
}

beforeEach(() => page.viewport(1280, 900));

test("a card goes to a book by its shortcut after a question, by dragging at once, and out again", async () => {
  await openRecipes(recipeIn("a", MASTER_RECIPE_BOOK_ID), recipeIn("b", MASTER_RECIPE_BOOK_ID));
  await chooseDestination("Sunday");
  await button(/^Add .*Soup a to Sunday/).click();
  await button("Add to book").click();
  await outcome("Soup a was added to Sunday. Its other recipe-book placements were kept.");
  // The order counts too: the new placement comes after the one that was kept.
  expect(booksOf("a")).toEqual([MASTER_RECIPE_BOOK_ID, sunday]);

  await page.getByText("Soup b").dropTo(page.getByRole("region", { name: "Organize recipes in a recipe book" }));
  await outcome("Soup b was added to Sunday.");
  expect(booksOf("b")).toEqual([MASTER_RECIPE_BOOK_ID, sunday]);

  // Views the destination itself, which turns the shortcuts on its cards from adding to removing.
  await button(/^Sunday: Add destination/).click();
  await button(/^Remove .*Soup b from Sunday/).click();
  await button("Remove from book").click();
  await outcome("Soup b was removed from Sunday.");
  expect(booksOf("b")).toEqual([MASTER_RECIPE_BOOK_ID]);
});

test("a question to delete for good deletes nothing that stands elsewhere by now", async () => {
  await openRecipes(recipeIn("a", IMPORTED_RECIPES_BOOK_ID));
  await chooseDestination("Imported Recipes");
  await button(/^Imported Recipes: /).click();
  await button(/^Delete .*Soup a from Provendi/).click();
  // Files the recipe in a second book while the question is already open. The deletion must go by
  // the placements stored now and not by those the question began with.
  await withStoredData(() => fileRecipes(["a"], { bookId: sunday }, "copy"));
  await button("Delete from Provendi").last().click();
  await outcome("Soup a stands in another recipe book by now, so it was not deleted.");
  expect(booksOf("a")).toEqual([IMPORTED_RECIPES_BOOK_ID, sunday]);
});

test("of three recipes that are deleted together the one in a plan stays ticked, with the reason", async () => {
  const recipes = ["a", "b", "c"].map((id) => recipeIn(id, MASTER_RECIPE_BOOK_ID));
  await openRecipes(...recipes);
  // The occasion refers to b by its recipeId, and that reference is what must keep b from being
  // deleted.
  await withStoredData(() =>
    writeStoredValue(STORAGE_KEYS.recipeOccasions, [
      { id: "braai", name: "Braai", items: [{ id: "planned", recipeId: "b", recipeTitle: "Soup b" }] },
    ]),
  );
  await button("List view").click();
  for (const { title } of recipes) await page.getByRole("checkbox", { name: `Select ${title}` }).click();
  await button("Delete").click();
  await page.getByRole("button", { name: "Delete selected recipes", exact: true }).click();
  await outcome("2 recipes deleted. 1 still belong to an Occasion or Meal Plan and were kept.");
  await expect.element(page.getByRole("checkbox", { name: "Select Soup b" })).toBeChecked();
  // Shows that the vault agrees with the message: a and c are really gone, and only b is left.
  expect(readRecipeVault().value.map(({ id }) => id)).toEqual(["b"]);
});
