import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { recipeOf } from "../src/recipes/testing";
import { saveNewRecipeToVault } from "../src/recipes/vault/vaultSaves";
import { addSavedShop } from "../src/shopping/savedShops";
import { MASTER_RECIPE_BOOK_ID } from "../src/storage/keys";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

async function recordPrice(page: Page, ingredient: string, price: string, isCutOff = false): Promise<void> {
  await button(page, "Pantry").tap();
  await page.getByRole("combobox", { name: "Search" }).fill(ingredient);
  await page.getByRole("option").first().tap();
  await button(page, "Edit").last().tap();
  await page.getByLabel(/^Product price for/).fill(price);
  if (isCutOff) {
    // The form keeps it sooner than a person taps again.
    await expect
      .poll(async () => JSON.stringify(await page.context().storageState({ indexedDB: true })))
      .toContain(price);
    page.once("dialog", (question) => question.accept());
    await page.reload();
    await page.getByText("This was not saved when Provendi was closed.").waitFor();
    expect(await page.getByLabel(/^Product price for/).inputValue()).toBe(price);
  }
  await button(page, "Save").tap();
  await page.getByText("Recent purchases (1)").waitFor();
  await button(page, "Close viewer").tap();
}

async function readCosting(page: Page): Promise<string> {
  await button(page, "Recipes").tap();
  await page.locator(".pv-recipe-card", { hasText: "Dough" }).tap();
  await button(page, "Costing").tap();
  const text = (await page.locator(".pv-cost").innerText()).replace(/\s+/g, " ");
  await button(page, "Return to recipe").tap();
  await button(page, "Close viewer").tap();
  return text;
}

test("a household records what it paid, and sees what a recipe and its shopping cost", async () => {
  const context = await app.openHousehold("phone", () => {
    const place = { bookId: MASTER_RECIPE_BOOK_ID };
    const lines = ["500 g flour", "2 eggs", "250 ml water"];
    saveNewRecipeToVault(recipeOf(lines, { title: "Dough", servings: 4, recipeBookPlacements: [place] }));
    addSavedShop("Corner Market");
  });
  const page = await context.newPage();
  await page.goto(app.url);
  await button(page, "Open menu").tap();
  await button(page, "Prices & Costs").tap();
  await button(page, "Costing off").tap();
  await page.getByLabel("Prices and costs currency").selectOption("ZAR");
  await page.getByText("confirmed ZAR records").waitFor();
  expect(await readCosting(page)).toMatch(/Not available.*Includes estimated prices\./);

  await recordPrice(page, "flour", "13,99");
  await recordPrice(page, "eggs", "36,00", true);
  await page.reload();
  expect(await readCosting(page)).toMatch(/19\.99 Cost Per Serving: \D*5\.00 .*All required ingredients priced/);

  await page.locator(".pv-recipe-card", { hasText: "Dough" }).tap();
  await button(page, "To Shopping List").tap();
  await page.getByText(/^Estimated .*13\.99 from Corner Market\.$/).waitFor();
  await page.getByText("2 of 2 items priced for Corner Market").waitFor();

  await button(page, "Open menu").tap();
  await button(page, "Prices & Costs").tap();
  await page.getByRole("button", { name: /^Delete Egg price from/ }).tap();
  await button(page, "Delete Price").tap();
  await page.getByText("Egg price deleted.").waitFor();
  expect(await readCosting(page)).toContain("Cost incomplete — 1 ingredient needs a price.");
});
