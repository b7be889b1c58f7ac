/*
 * Drives the browser through a confirmed shopping trip that is written to storage before a page
 * opens: first its stocking from two windows at once, then the removal of its till slip. One
 * running app serves both tests, and each of them seeds its own household with a single trip.
 * openTrip brings a fresh page to the opened trip, by way of openShop, and the tests go on from
 * there by the names of buttons. Screenshots are taken only when LOOK names a folder.
 */
import type { BrowserContext, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { confirmedTrip } from "../src/receipts/earlier/testing";
import { STORAGE_KEYS } from "../src/storage/keys";
import { writeStoredValue } from "../src/storage/storedValues";
import { type RunningApp, startApp } from "./support/app";
import { openKitchen } from "./support/kitchen";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

const ANDROID = "?provendiAndroidVersion=1.0.0&provendiAndroidVersionCode=1";
const look = async (page: Page, name: string) => {
  if (process.env.LOOK) await page.screenshot({ path: `${process.env.LOOK}/${name}.png` });
};
/**
 * The last match is taken because a name can occur more than once on the page: "Stock Pantry" is
 * pressed once to begin the choices and again to carry them out.
 */
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last();
/**
 * Drops the keys and sorts the amounts as numbers, so a comparison doesn't depend on the order of
 * the entries. Without the comparator, sort would compare them as text and put 1000 before 250.
 */
const held = async (page: Page) => Object.values(await (await openKitchen(page))("readHeld")).sort((a, b) => a - b);

async function openShop(page: Page): Promise<void> {
  await page.goto(app.url + ANDROID);
  await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Shop" }).tap();
}

async function openTrip(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  await openShop(page);
  await button(page, "Expand shopping trips").tap();
  await page.locator(".pv-trip-open").tap();
  return page;
}

test("a trip that two windows stock at the same time comes into the pantry once", async () => {
  const household = await app.openHousehold("phone", () =>
    writeStoredValue(STORAGE_KEYS.shoppingHistory, [confirmedTrip("trip")]),
  );
  // Both windows open the trip before either one stocks it, so both start from a trip that can
  // still be stocked.
  const windows = [await openTrip(household), await openTrip(household)];
  for (const [at, page] of windows.entries()) {
    await button(page, "Stock Pantry").tap();
    // What one window has classified, the other one knows.
    if (at === 0) await button(page, "Keep on receipt only: Sunlight").tap();
    await button(page, "Match Ingredient: Blue thingies").tap();
    const match = page.getByRole("dialog", { name: "Match Receipt Item" });
    await match.getByRole("searchbox").or(match.getByRole("combobox")).fill("butter");
    await match.getByRole("radio", { name: /^Butter\s*Dairy/ }).check();
    // The comma is a decimal sign here: 0,5 kg of butter has to arrive as the 500 in the final
    // amounts, next to the 250 of the custom ingredient.
    await match.getByLabel("Quantity bought").fill("0,5");
    await match.getByLabel("Unit", { exact: true }).fill("kg");
    await look(page, "trips-match");
    await match.getByRole("button", { name: "Use Selected Ingredient" }).tap();
    await button(page, "Add as Custom Pantry Ingredient: Auntie's secret sauce").tap();
    await page.getByLabel("Pantry amount").fill("250");
    await look(page, "trips-own");
    await button(page, "Save Target").tap();
    await button(page, "Skip: Cake flour").tap();
    for (const state of ["REVIEWED", "ADDED AS CUSTOM"]) await page.getByText(state, { exact: true }).waitFor();
    // Two rows end up as skipped: Sunlight, which is kept on the receipt only, and Cake flour. The
    // second window has to show both as well, though Sunlight was decided in the first.
    await expect.poll(() => page.getByText("SKIPPED", { exact: true }).count()).toBe(2);
    await look(page, "trips-decided");
  }
  // Neither press waits for the other, so the two windows compete for the same trip.
  await Promise.all(windows.map((page) => button(page, "Stock Pantry").tap()));
  const outcomes = await Promise.all(
    windows.map((page) =>
      page
        .getByText(/food item\(s\) stocked|has already been stocked/)
        .first()
        .innerText(),
    ),
  );
  // Which window wins is left open. Sorting puts the text that begins with "2" before the one that
  // begins with "T", whichever came first.
  expect(outcomes.sort()).toEqual([
    "2 food item(s) stocked. 0 household item(s) saved. 2 skipped.",
    "This shopping trip has already been stocked.",
  ]);
  // Stocking twice would show here as doubled amounts or further entries, and both windows have to
  // read the same stock.
  for (const page of windows) expect(await held(page)).toEqual([250, 500]);
});

test("on Android, a slip can be taken off its trip, which stays as it is", async () => {
  const page = await openTrip(
    await app.openHousehold("phone", () => writeStoredValue(STORAGE_KEYS.shoppingHistory, [confirmedTrip("trip")])),
  );
  await button(page, "Delete till slip evidence").tap();
  await look(page, "trips-delete-slip");
  await button(page, "Delete Evidence").tap();
  // count() reads at once without waiting, so this button has to appear first; the counts below
  // would otherwise describe the page before the deletion.
  await button(page, "Scan Till Slip").waitFor();
  await look(page, "trips-slip-deleted");
  expect(await page.getByRole("list", { name: "Purchased items" }).getByRole("listitem").count()).toBe(4);
  expect(await button(page, "Delete till slip evidence").count()).toBe(0);
  expect(await button(page, "Stock Pantry").count()).toBe(0);
});
