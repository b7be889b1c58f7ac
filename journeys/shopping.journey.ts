import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { recipeOf } from "../src/recipes/testing";
import { saveNewRecipeToVault } from "../src/recipes/vault/vaultSaves";
import { MASTER_RECIPE_BOOK_ID } from "../src/storage/keys";
import { type RunningApp, startApp } from "./support/app";
import { untilSaved } from "./support/saved";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

const recipe = (title: string, lines: readonly string[]) =>
  saveNewRecipeToVault(recipeOf(lines, { title, recipeBookPlacements: [{ bookId: MASTER_RECIPE_BOOK_ID }] }));

const choose = (page: Page, screen: string) => page.getByRole("button", { name: screen, exact: true }).tap();
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const rows = (page: Page) => page.locator(".pv-shopping-row");
/** Whatever stands between two words: an amount never parts from its unit. */
const readRows = async (page: Page) => (await rows(page).allInnerTexts()).map((text) => text.replace(/\s+/g, " "));
const ticks = (page: Page, name: string) => page.getByRole("checkbox", { name: `${name} in trolley` });

async function sendToShop(page: Page, title: string): Promise<void> {
  await choose(page, "Recipes");
  await page.locator(".pv-recipe-card", { hasText: title }).tap();
  await button(page, "To Shopping List").tap();
  await page.getByRole("heading", { level: 2, name: title }).waitFor();
}

test("what two recipes lack is sent to the list, ticked in the shop and put into stock, with one thumb", async () => {
  const context = await app.openHousehold("phone", () => {
    recipe("Butter cake", ["200 g butter", "250 g flour", "4 eggs"]);
    recipe("Shortbread", ["100 g butter"]);
  });
  const page = await context.newPage();
  await page.goto(app.url);
  await sendToShop(page, "Butter cake");
  expect(await readRows(page)).toEqual([
    "Butter Needed: 200 g Buy: 1 block / 500 g",
    "All-Purpose Flour Needed: 250 g Buy: 1 packet / 500 g",
    "Egg Needed: 4 Buy: 1 carton / 12",
  ]);

  await sendToShop(page, "Shortbread");
  expect((await readRows(page)).at(-1)).toMatch(/^Butter #002 Shortbread Needed: 100 g Already included under #001/);
  await ticks(page, "Butter").last().tap();
  await ticks(page, "Egg").tap();
  const areTicked = () =>
    ticks(page, "Butter").evaluateAll((boxes) => boxes.map((box) => (box as HTMLInputElement).checked));
  expect(await areTicked()).toEqual([true, true]);

  await untilSaved(page);
  await page.reload();
  await choose(page, "Shop");
  await rows(page).first().waitFor();
  expect(await areTicked()).toEqual([true, true]);

  await page
    .getByRole("button", { name: /^Butter/ })
    .first()
    .tap();
  await button(page, "Edit").first().tap();
  await page.getByRole("spinbutton", { name: "Total ingredient stock" }).fill("500");
  await button(page, "Save").tap();
  await button(page, "Close viewer").tap();
  await button(page, "Reset List").tap();
  await button(page, "Reset").tap();
  await page.getByText("No shopping items").waitFor();

  await choose(page, "Recipes");
  await page.locator(".pv-recipe-card", { hasText: "Shortbread" }).getByText("Ready Now").waitFor();
});

test("Shop says what Purchased does until somebody has read it, and each press on Add Ingredient adds what was typed", async () => {
  const context = await app.newHousehold("phone");
  const page = await context.newPage();
  await page.goto(app.url);
  await choose(page, "Shop");
  const notice = button(page, "Dismiss automatic shopping workflow guidance");
  // Nothing reads slips here.
  expect(await notice.innerText()).not.toContain("AI");
  await notice.tap();

  await button(page, "Add Item").first().tap();
  for (const text of ["tea", "2 milk", "foil"]) {
    await page.keyboard.type(text);
    await page.getByRole("button", { name: /^Add (?:Ingredient|“foil”)$/ }).tap();
  }
  await button(page, "Finish").tap();
  await rows(page).nth(2).waitFor();
  expect(await readRows(page)).toEqual(["Black Tea", "Milk Needed: 2 cartons Buy: 2 cartons / 2 L", "foil"]);
  await untilSaved(page);
  await page.reload();
  await choose(page, "Shop");
  await rows(page).nth(2).waitFor();
  expect(await notice.count()).toBe(0);
});
