/*
 * Damages what a filled kitchen has in localStorage, then shows that the app says what it could
 * not read, claims nothing untrue and leaves the damaged text alone. The first two groups of tests
 * break a whole entry through openDamaged, while the last puts one odd row into lists that are
 * otherwise good. The damage is handed over when the household is opened, before the page goes to
 * the app.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { STORAGE_KEYS } from "../src/storage/keys";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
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
  [STORAGE_KEYS.recipes, "Some of your recipes could not be read"],
])("%s that can't be read is no empty kitchen, and stays as it is", async (key, sentence) => {
  // Without its last nine characters the JSON has lost its closing bracket, so the entry as a
  // whole can't be parsed.
  const page = await openDamaged(key, (text) => text.slice(0, -9));
  const damaged = await stored(page, key);
  for (const screen of ["Home", "Pantry", "Recipes"]) {
    await open(page, screen);
    await page.getByText(sentence).waitFor();
    // Counting does not wait as waitFor does. The sentence above has to come first, or a screen
    // not yet drawn would pass with a count of 0.
    for (const untrue of ["Nothing is in stock yet", "No recipes saved yet", "Pantry is empty", "Ingredients Away"]) {
      expect(await page.getByText(untrue).filter({ visible: true }).count(), `${screen}: ${untrue}`).toBe(0);
    }
  }
  expect(await stored(page, key)).toBe(damaged);
});

test.each([STORAGE_KEYS.pantryStockLedger, STORAGE_KEYS.stockPurchases])(
  "without %s the pantry has the amounts saved with it, and keeps them",
  async (key) => {
    const page = await openDamaged(key, () => "{broken");
    await open(page, "Pantry");
    await page.getByText("Your stock record could not be read").waitFor();
    // The amount must have a digit from 1 to 9 before its unit: "250 g" is found, "0 g" is not.
    await page
      .getByText(/\b[1-9][\d.]* (?:g|kg|ml|L)\b/)
      .first()
      .waitFor();
    expect(await stored(page, key)).toBe("{broken");
  },
);

test("one odd row in each list hides itself alone: it is named, and the others are shown and changed", async () => {
  // The odd row is a copy of the first with a wrong id, ingredients and unit. It stands before the
  // good rows, so a reader that gave up at the first fault would show none of them.
  const damage = (rows: object[]) => [{ ...rows[0], id: "odd", ingredients: null, unit: 5 }, ...rows];
  const context = await app.openHousehold("phone", () => {
    fillKitchen();
    for (const key of [STORAGE_KEYS.recipes, STORAGE_KEYS.shoppingItems]) {
      localStorage.setItem(key, JSON.stringify(damage(JSON.parse(localStorage.getItem(key)!))));
    }
    const pantry = JSON.parse(localStorage.getItem(STORAGE_KEYS.pantryState)!);
    localStorage.setItem(STORAGE_KEYS.pantryState, JSON.stringify({ ...pantry, stock: damage(pantry.stock) }));
    localStorage.setItem(STORAGE_KEYS.savedShops, JSON.stringify([null, { id: "market", name: "Market" }]));
  });
  const page = await context.newPage();
  await page.goto(app.url);
  // Shop comes last because the steps after the loop go on from that screen.
  for (const [screen, sentence] of [
    ["Home", "Ready Now"],
    ["Recipes", "1 recipe could not be read: “"],
    ["Pantry", "1 ingredient could not be read"],
    ["Shop", "1 item of the list could not be read: “"],
  ] as const) {
    await open(page, screen);
    await page.getByText(sentence).first().waitFor();
  }
  await page.getByText("1 shop could not be read. It is kept as it is.").waitFor();
  await page.getByRole("checkbox", { name: "Puff Pastry in trolley" }).tap();
  await expect
    .poll(() => stored(page, STORAGE_KEYS.shoppingItems))
    .toMatch(/"checked":true.*"checked":true.*"checked":true/);
  // The tap has made the app write the list anew, so this shows that a row it can't read is
  // written back with the others.
  expect(await stored(page, STORAGE_KEYS.shoppingItems)).toContain('"id":"odd"');
});
