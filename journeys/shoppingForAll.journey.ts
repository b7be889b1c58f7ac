import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { recipeOf } from "../src/recipes/testing";
import { saveNewRecipeToVault } from "../src/recipes/vault/vaultSaves";
import { MASTER_RECIPE_BOOK_ID } from "../src/storage/keys";
import { type RunningApp, startApp } from "./support/app";
import { buildOf, isServedBy } from "./support/workers";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const rows = async (page: Page) =>
  (await page.locator(".pv-shopping-row").allInnerTexts()).map((text) => text.replace(/\s+/g, " ").trim());

/** Opens an ingredient from the pantry's search, with its editor. */
async function edit(page: Page, ingredient: string): Promise<void> {
  await page.getByRole("combobox", { name: "Search" }).fill(ingredient);
  await page.getByRole("option").first().tap();
  await button(page, "Edit").last().tap();
}

test("a recipe on Home, the pantry and the user's own words fill one list, also without a network", async () => {
  const context = await app.openHousehold("phone", () => {
    const place = { bookId: MASTER_RECIPE_BOOK_ID };
    saveNewRecipeToVault(recipeOf(["200 g butter"], { title: "Shortbread", recipeBookPlacements: [place] }));
  });
  const page = await context.newPage();
  await page.goto(app.url);
  await page.locator(".pv-recipe-card:visible", { hasText: "Shortbread" }).tap();
  await button(page, "To Shopping List").tap();
  await page.locator(".pv-shopping-row").waitFor();
  expect(await rows(page)).toEqual(["Butter Needed: 200 g Buy: 1 block / 500 g"]);

  await isServedBy(page, await buildOf(page));
  await context.setOffline(true);
  await button(page, "Add Item").tap();
  await page.getByLabel("Search food ingredients").fill("bread");
  await button(page, "Select Bread").tap();
  await button(page, "Add Ingredient").tap();
  await page.getByLabel("Item name").fill("bin bags");
  await button(page, "Add Other Item").tap();
  await button(page, "Finish").tap();
  await page.getByText("2 items added to the shopping list.").waitFor();

  await button(page, "Pantry").tap();
  await edit(page, "rice");
  await page.getByRole("spinbutton", { name: "Minimum stock" }).fill("500");
  await page.getByRole("spinbutton", { name: "Total ingredient stock" }).fill("200");
  await button(page, "Save").tap();
  await button(page, "Close viewer").tap();
  await edit(page, "baked beans");
  await button(page, "Add to Shop").tap();
  await page.getByText(/^Baked Beans added to shopping list/).waitFor();
  await button(page, "Cancel edits").tap();
  await button(page, "Close viewer").tap();

  await button(page, "Shop").tap();
  for (const outcome of ["1 low-stock item added.", "1 already on the list."]) {
    await button(page, "Low Stock").tap();
    await page.getByText("In stock: 200 g - Minimum: 500 g - Add: 300 g").waitFor();
    await button(page, "Add to Shopping List").tap();
    await page.getByText(outcome).waitFor();
  }
  await context.setOffline(false);
  await page.reload();
  await button(page, "Shop").tap();
  await page.getByText("bin bags").waitFor();
  expect(await rows(page)).toEqual([
    "Butter Needed: 200 g Buy: 1 block / 500 g",
    "Bread",
    "bin bags",
    "Baked Beans Needed: 1 tin / 410 g Buy: 1 tin / 410 g",
    expect.stringMatching(/^Rice Needed: 300 g/),
  ]);
});
