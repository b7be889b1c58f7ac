/*
 * Takes a household with milk and beef mince from noting package dates to the morning after the
 * mince has expired. The pantry and two recipes are written before the page opens, and the page
 * runs on a set clock, which makes "today" and "in 2 days" fixed. The helpers go through the same
 * ingredient view for both foods: one opens the dates, the other leaves only after the saving is
 * confirmed. The last part depends on the dates saved earlier and on the clock moving past
 * midnight in the open page.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { savePantryItemStock } from "../src/pantry/pantryOperations";
import { recipeOf } from "../src/recipes/testing";
import { saveNewRecipeToVault } from "../src/recipes/vault/vaultSaves";
import { MASTER_RECIPE_BOOK_ID } from "../src/storage/keys";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

const [MILK, MINCE] = ["ING-000816", "ING-000094"];
const recipe = (title: string, lines: readonly string[]) =>
  saveNewRecipeToVault(recipeOf(lines, { title, recipeBookPlacements: [{ bookId: MASTER_RECIPE_BOOK_ID }] }));
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const card = (page: Page, title: string) => page.locator(".pv-recipe-card:visible", { hasText: title });

/** Opens the date of an ingredient's only package. */
async function openDates(page: Page, ingredient: string): Promise<void> {
  await page.getByRole("combobox", { name: "Search" }).fill(ingredient);
  await page.getByRole("option").first().tap();
  await button(page, "Edit").last().tap();
  await page.getByRole("button", { name: /^Dates of/ }).tap();
}

/**
 * Waits for the confirmation before closing anything, then leaves in two steps: first the editing,
 * then the viewer around it.
 */
async function leaveIngredient(page: Page): Promise<void> {
  await page.getByText("Dates saved.").waitFor();
  await button(page, "Cancel edits").tap();
  await button(page, "Close viewer").tap();
}

test("a household notes its packages' dates, cooks what won't keep, and no longer counts on what has expired", async () => {
  const context = await app.openHousehold("phone", () => {
    savePantryItemStock(MILK, { quantity: 1000 });
    savePantryItemStock(MINCE, { quantity: 500 });
    recipe("Breakfast porridge", ["500 ml milk"]);
    recipe("Meatballs for dinner", ["500 g beef mince", "100 ml milk"]);
  });
  const page = await context.newPage();
  // The clock must be in place before the page loads, or its first reading of the time would be
  // the real one.
  await page.clock.install({ time: new Date("2027-03-05T20:00:00") });
  await page.goto(app.url);
  await card(page, "Meatballs").getByText("Ready Now").waitFor();
  await button(page, "Open menu").tap();
  await button(page, "Prices & Costs").tap();
  await page.getByRole("checkbox", { name: "Capture expiry and best-before dates" }).tap();
  await page.getByText("Package date tracking enabled.").waitFor();

  await button(page, "Pantry").tap();
  await openDates(page, "beef mince");
  const expiry = page.getByLabel("Use by / Expiry");
  await expiry.focus();
  // The first lacks a year, the second is 31 February. They are typed because fill refuses a
  // malformed date. Focus is set once before the loop, so the second round types wherever "Clear
  // expiry" has left it.
  for (const wrong of ["0231", "02312027"]) {
    await page.keyboard.type(wrong);
    await page.getByLabel("Best before").focus();
    await page.getByText("Enter a complete valid date, including the year").waitFor();
    expect(await button(page, "Save dates").isDisabled()).toBe(true);
    await button(page, "Clear expiry").tap();
  }
  await expiry.fill("2027-03-05");
  await button(page, "Save dates").tap();
  await leaveIngredient(page);
  await openDates(page, "milk");
  await expiry.fill("2027-03-07");
  await button(page, "Save dates").tap();
  await leaveIngredient(page);

  await button(page, "Home").tap();
  await button(page, "Use soon, 2 ingredients with date reminders").tap();
  // The soonest date comes first, and a package that expires today still counts as usable.
  await expect
    .poll(() => page.locator(".pv-dated-when").allInnerTexts())
    .toEqual(["Expires today · 500 g", "Expires in 2 days · 1 litre"]);
  await button(page, "What can I cook?").tap();
  await page.getByText("Uses: Milk", { exact: true }).waitFor();
  await card(page, "Breakfast porridge").last().tap();
  await page.getByRole("dialog", { name: "Breakfast porridge" }).waitFor();
  await button(page, "Next").tap();
  await page.getByRole("dialog", { name: "Meatballs" }).waitFor();
  await button(page, "Close viewer").tap();
  await page.getByText("Uses: Milk", { exact: true }).waitFor();
  await button(page, "Close dialog").tap();

  // The device sleeps over midnight.
  await page.clock.fastForward("10:00:00");
  // Ten hours after 20:00 it is 06:00 on 6 March: the mince of 5 March has expired, the milk of 7
  // March has not.
  await card(page, "Meatballs").getByText("1 Ingredient Away").waitFor();
  await button(page, "Pantry").tap();
  await page.getByRole("button", { name: /^Enough/ }).tap();
  // Expired food stays in the pantry with its amount; it just isn't counted on for cooking.
  await page.locator(".pv-ingredient-card", { hasText: "Beef Mince" }).getByText("500 g").waitFor();
  await button(page, "Recipes").tap();
  await card(page, "Meatballs").tap();
  await button(page, "To Shopping List").tap();
  // The recipe needs 500 g and none of the expired 500 g is set against it, so the whole amount is
  // to be bought.
  await page.getByText("Needed: 500 g").waitFor();
});
