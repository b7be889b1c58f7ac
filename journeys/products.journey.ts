import { afterAll, beforeAll, expect, test } from "vitest";
import { addPantryIngredientsToProfile } from "../src/pantry/membership";
import { savePantryItemStock } from "../src/pantry/pantryOperations";
import { recipeOf } from "../src/recipes/testing";
import { saveNewRecipeToVault } from "../src/recipes/vault/vaultSaves";
import { MASTER_RECIPE_BOOK_ID, MY_PANTRY_ID } from "../src/storage/keys";
import { type RunningApp, startApp } from "./support/app";
import { untilSaved } from "./support/saved";
import { buildOf, isServedBy } from "./support/workers";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const FLOUR = "ING-000017";

function fill(): void {
  savePantryItemStock(FLOUR, { quantity: 600 });
  addPantryIngredientsToProfile([FLOUR], MY_PANTRY_ID);
  saveNewRecipeToVault(
    recipeOf(["1 kg all-purpose flour"], {
      title: "Farm loaf",
      category: "Mains",
      servings: 4,
      instructions: ["Knead and bake."],
      recipeBookPlacements: [{ bookId: MASTER_RECIPE_BOOK_ID }],
    }),
  );
}

test("two brands of flour are kept apart and baked as one, without a network", async () => {
  const context = await app.openHousehold("phone", fill);
  const page = await context.newPage();
  await page.goto(app.url);
  await isServedBy(page, await buildOf(page));
  await context.setOffline(true);

  const viewer = page.getByRole("dialog", { name: "All-Purpose Flour", exact: true });
  const editor = page.getByRole("dialog", { name: "Edit Pantry Ingredient" });
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  const amount = (name: string) => editor.getByRole("spinbutton", { name });
  const edit = async (product: string) => {
    await viewer.getByRole("button", { name: "Edit" }).last().tap();
    await editor.getByRole("combobox", { name: "Brand / product" }).selectOption({ label: product });
  };
  const save = async () => {
    await button("Save").tap();
    await editor.waitFor({ state: "detached" });
  };
  const openFlour = async () => {
    await button("Pantry").tap();
    await page.locator(".pv-ingredient-card", { hasText: "All-Purpose Flour" }).first().tap();
    await viewer.waitFor();
  };
  /** The ingredient's stock, then that of each product. */
  const readStock = async () => [
    await viewer.locator(".pv-total .pv-quantity").innerText(),
    ...(await viewer.locator("summary", { hasText: " · " }).allInnerTexts()),
  ];

  await openFlour();
  await edit("Add brand / product…");
  await editor.getByRole("textbox", { name: "Brand / product name" }).fill("Golden Fields");
  await amount("Assign from unassigned").fill("900");
  await amount("Package size").fill("500");
  await save();
  expect(await readStock()).toEqual(["600 g", "Golden Fields · 600 g"]);

  await edit("Unbranded — market / loose ingredient");
  await amount("Product stock after saving").fill("500");
  await save();
  await edit("Golden Fields");
  const sent = editor.getByRole("button", { name: "Add to Shop" });
  await sent.tap();
  await editor.getByText("added to shopping list").waitFor();
  await sent.tap();
  await button("Cancel edits").tap();

  await untilSaved(page);
  await page.reload();
  await openFlour();
  expect(await readStock()).toEqual(["1.1 kg", "Golden Fields · 600 g", "Unbranded · 500 g"]);
  await button("Close viewer").tap();

  await button("Shop").tap();
  await page.locator(".pv-shopping-row", { hasText: "Golden Fields" }).getByText("2 packages / 1 kg").waitFor();

  await button("Home").tap();
  await page.locator(".pv-recipe-card:visible", { hasText: "Farm loaf" }).first().tap();
  await page.getByRole("dialog").getByRole("button", { name: "Cook", exact: true }).tap();
  await button("Made This").tap();
  await button("Confirm Deduction").tap();
  await page.getByText("1 Pantry item deducted.").waitFor();
  await button("Close").tap();
  await openFlour();
  expect(await readStock()).toEqual(["100 g", "Golden Fields · 0 g", "Unbranded · 100 g"]);
});
