/*
 * Checks the hook in a real browser with two windows: one book is created in this window and one
 * in another, and both must reach the same mounted component.
 */
import { expect, test } from "vitest";
import { STORAGE_KEYS } from "../../storage/keys";
import { removeStoredValue } from "../../storage/storedValues";
import { openWindow } from "../../testing/openWindow";
import { render } from "../../testing/render";
import { createRecipeBook } from "../bookEditing";
import { useRecipeBookStructure } from "./useRecipeBookStructure";

/**
 * Kept outside the component, because counting in state would itself cause draws.
 */
let drawn = 0;

function Books() {
  drawn += 1;
  const { books } = useRecipeBookStructure();
  return books.map(({ name }) => name).join(", ");
}

test("a screen sees the books of this window and of others, and is drawn only when they change", async () => {
  render(<Books />);
  createRecipeBook("Soups");
  await expect.poll(() => document.body.textContent).toContain("Photo Only Recipes, Soups");
  const other = openWindow();
  const { createRecipeBook: createElsewhere } =
    await other.import<typeof import("../bookEditing")>("/src/recipes/bookEditing.ts");
  createElsewhere("Breads");
  await expect.poll(() => document.body.textContent).toContain("Soups, Breads");
  // One draw for mounting, one for Soups and one for Breads.
  expect(drawn).toBe(3);
  other.close();
  // The stored books outlive the test, so they are removed.
  removeStoredValue(STORAGE_KEYS.recipeBooks);
});
