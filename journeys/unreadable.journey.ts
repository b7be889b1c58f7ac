import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { STORAGE_KEYS } from "../src/storage/keys";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

/** The full kitchen with one stored text changed behind the app's back. */
async function openDamaged(key: string, damage: (text: string) => string): Promise<Page> {
  const context = await app.openHousehold("phone", () => {
    fillKitchen();
    localStorage.setItem(key, damage(localStorage.getItem(key)!));
  });
  const page = await context.newPage();
  await page.goto(app.url);
  return page;
}

const open = (page: Page, screen: string) => page.getByRole("button", { name: screen, exact: true }).tap();
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);

test.each([
  [STORAGE_KEYS.pantryState, "Your pantry could not be read"],
  [STORAGE_KEYS.pantryStockLedger, "Your pantry could not be read"],
  [STORAGE_KEYS.recipes, "Some of your recipes could not be read"],
])("%s that can't be read is no empty kitchen, and stays as it is", async (key, sentence) => {
  const page = await openDamaged(key, (text) => text.slice(0, -9));
  const damaged = await stored(page, key);
  for (const screen of ["Home", "Pantry", "Recipes"]) {
    await open(page, screen);
    await page.getByText(sentence).waitFor();
    for (const untrue of ["Nothing is in stock yet", "No recipes saved yet", "Pantry is empty", "Ingredients Away"]) {
      expect(await page.getByText(untrue).filter({ visible: true }).count(), `${screen}: ${untrue}`).toBe(0);
    }
  }
  expect(await stored(page, key)).toBe(damaged);
});

test("one odd row leaves the rest of the shopping list to be shopped", async () => {
  const page = await openDamaged(STORAGE_KEYS.shoppingItems, (text) => {
    const [row, ...others] = JSON.parse(text) as object[];
    return JSON.stringify([{ ...row, packageCount: null }, { id: 7 }, ...others]);
  });
  await open(page, "Shop");
  await page.getByText("Puff Pastry").waitFor();
  await page.getByRole("checkbox", { name: "Puff Pastry in trolley" }).tap();
  await expect
    .poll(() => stored(page, STORAGE_KEYS.shoppingItems))
    .toMatch(/"checked":true.*"checked":true.*"checked":true/);
  expect(await stored(page, STORAGE_KEYS.shoppingItems)).toContain('{"id":7}');
});
