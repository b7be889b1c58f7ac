/*
 * Starts the app on storage left in an older form and checks that an unfinished purchase, or a
 * year of finished ones, is taken over exactly once. Two tests fill a household and work through
 * the dialogs for weighing, stocking and giving up. The other two use a browser profile on disk:
 * they fill it, kill the browser in the middle of the work and open the same profile again.
 * Results are read through the kitchen helper as trips, prices, shopping list and held amounts,
 * since a message on the page wouldn't show a duplicate.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { resolveConnectedMilIngredientIdentity } from "../src/catalogue/identity/lookup";
import { earlierTrip } from "../src/receipts/earlier/testing";
import { STORAGE_KEYS } from "../src/storage/keys";
import { writeStoredValue } from "../src/storage/storedValues";
import { type RunningApp, startApp } from "./support/app";
import { openBrowser } from "./support/browser";
import { openKitchen } from "./support/kitchen";
import { buildOf, isServedBy } from "./support/workers";

// A phone with what an earlier version of the Android app had kept, such as a purchase that was never finished.

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const FLOUR = resolveConnectedMilIngredientIdentity("Cake flour")!.ingredientId;
const startedAt = new Date().toISOString();
const row = { id: "tomatoes", name: "Tomatoes", quantity: 400, unit: "g", checked: true, notes: "" };
/**
 * Of the two items on the list only the tomatoes belong to the purchase, so the tea has to remain
 * whatever happens to it. The line total of 25.5 comes back as a price of 2550 once the trip is
 * saved.
 */
const UNFINISHED = {
  [STORAGE_KEYS.shoppingItems]: [row, { ...row, id: "tea", name: "Tea" }],
  [STORAGE_KEYS.savedShops]: [{ id: "spar", name: "Spar", createdAt: startedAt, updatedAt: startedAt }],
  [STORAGE_KEYS.pendingShoppingPurchase]: {
    schemaVersion: 1,
    shopId: "spar",
    shoppingItemIds: ["tomatoes"],
    startedAt,
    operationId: "operation",
    confirmedTillSlip: {
      id: "slip",
      currency: "NAD",
      lines: [
        {
          id: "line",
          kind: "product",
          included: true,
          description: "TOMATOES",
          lineTotal: 25.5,
          quantity: 1,
          matchTarget: "item:0",
          purchaseClass: "food",
          productLabelEvidence: {
            productProfileId: "p",
            scanInboxItemId: "s",
            imageCount: 1,
            name: "Tomatoes",
            barcode: "6001120000011",
          },
        },
      ],
    },
  },
};

/**
 * Takes pictures only when LOOK names a folder; otherwise the call does nothing.
 */
const look = async (page: Page, name: string) => {
  if (process.env.LOOK) await page.screenshot({ path: `${process.env.LOOK}/${name}.png` });
};
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last();
const weights = (page: Page) => page.getByRole("dialog", { name: "Confirm Purchased Weights" });
const stock = (page: Page) => page.getByRole("dialog", { name: "Stock Pantry" });

/**
 * Loads the page anew each time, so calling it again also tests what survives a restart. The two
 * parameters present the page as the installed Android app.
 */
async function openShop(page: Page): Promise<void> {
  await page.goto(`${app.url}?provendiAndroidVersion=1.0.0&provendiAndroidVersionCode=1`);
  await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Shop" }).tap();
}

async function openPhone(): Promise<Page> {
  const context = await app.openHousehold("phone", () => {
    for (const [key, value] of Object.entries(UNFINISHED)) writeStoredValue(key, value);
  });
  const page = await context.newPage();
  await openShop(page);
  return page;
}

/**
 * The amount is typed with a decimal comma and in kilograms, although the list says 400 g: 0,65 kg
 * must be held as 650.
 */
async function weigh(page: Page): Promise<void> {
  await weights(page).getByLabel("Actual amount bought: Tomatoes").fill("0,65");
  await weights(page).getByLabel("Unit: Tomatoes").selectOption("kg");
  await weights(page).getByRole("button", { name: "Continue" }).tap();
}

test("an unfinished purchase asks for what was weighed, waits as long as it must, and goes on without a network", async () => {
  const page = await openPhone();
  await weights(page).waitFor();
  await look(page, "earlier-5-weights");
  // Cancelling only puts the question off: the purchase can be resumed, and the next start asks
  // again.
  await weights(page).getByRole("button", { name: "Cancel" }).tap();
  await button(page, "Resume saved purchase").waitFor();
  await look(page, "earlier-6-resume");
  await openShop(page);
  await weights(page).waitFor();
  // Offline, the page depends on its worker. The network may go only once the worker serves this
  // very build.
  await isServedBy(page, await buildOf(page));
  await page.context().setOffline(true);
  await weigh(page);
  await stock(page).waitFor();
  await look(page, "earlier-7-stock");
  await button(page, "Stock Pantry").tap();
  await page.getByText("1 food item(s) stocked.").waitFor();
  expect(Object.values(await (await openKitchen(page))("readHeld"))).toEqual([650]);
});

test("an unfinished purchase is given up once the user has said so twice, and the list stays as it was", async () => {
  const page = await openPhone();
  await weights(page).getByRole("button", { name: "Cancel" }).tap();
  await button(page, "Review discard option").tap();
  await look(page, "earlier-8-discard");
  await button(page, "Discard and Start Again").tap();
  await button(page, "Resume saved purchase").waitFor({ state: "detached" });
  await look(page, "earlier-9-discarded");
  await openShop(page);
  await button(page, "Purchased").waitFor();
  expect(await (await openKitchen(page))("readShopping")).toEqual({ trips: 0, prices: [], list: ["Tomatoes", "Tea"] });
  // Counting doesn't wait, so it comes after the "Purchased" button has shown that the view is
  // ready.
  expect(await weights(page).count()).toBe(0);
});

/** A browser that finds this on its disk, and keeps it when it is killed. */
async function openLeft(profile: string, left: Readonly<Record<string, unknown>>) {
  // The first round writes the values and closes the browser in an orderly way; the next finds
  // them and hands the browser over. What is returned was thus read back from disk, and killing it
  // later can't lose it.
  for (;;) {
    const browser = await openBrowser(profile);
    await browser.page.goto(new URL("/privacy", app.url).href);
    const isThere = (key: string) => localStorage.getItem(key) !== null;
    // One key stands for all, because they are written together in a single call.
    if (await browser.page.evaluate(isThere, Object.keys(left)[0]!)) return browser;
    await browser.page.evaluate((values) => {
      for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value));
    }, left);
    await browser.close();
  }
}

test("an unfinished purchase is finished once, whenever the phone ends", async () => {
  // The browser is killed at once or 60 ms after "Continue", to catch the saving at different
  // points.
  for (const delay of [0, 60]) {
    const profile = mkdtempSync(join(tmpdir(), "provendi-"));
    const first = await openLeft(profile, UNFINISHED);
    await openShop(first.page);
    await weigh(first.page);
    await first.page.waitForTimeout(delay);
    await first.kill();

    const second = await openBrowser(profile);
    await openShop(second.page);
    // Either the question about weights or the saved trips may appear, depending on how far the
    // first browser got. Waiting for one alone would hang in the other case.
    await weights(second.page).or(button(second.page, "Expand shopping trips")).first().waitFor();
    const kitchen = await openKitchen(second.page);
    // No trip means that nothing was saved before the kill, so the purchase is finished now. With
    // a trip there, weighing again would be a second purchase.
    if ((await kitchen("readShopping")).trips === 0) {
      await weigh(second.page);
      await stock(second.page).waitFor();
    }
    expect(await kitchen("readShopping"), `after ${delay} ms`).toEqual({ trips: 1, prices: [2550], list: ["Tea"] });
    await second.close();
    // A browser that has just ended may hold its files a little longer, so the removal is tried
    // again.
    rmSync(profile, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  }
});

test("purchases of a year are taken over once, also when the phone ends meanwhile", async () => {
  const flour = { name: "Cake flour", quantity: 100, price: 1000, ingredientId: FLOUR };
  // 52 trips with 25 lines each make 1300 purchases; at 100 each they come to 130,000 of flour.
  const trips = Array.from({ length: 52 }, (_, at) => earlierTrip(`trip-${at}`, Array(25).fill(flour)));
  const profile = mkdtempSync(join(tmpdir(), "provendi-"));
  const first = await openLeft(profile, { [STORAGE_KEYS.shoppingHistory]: trips });
  // Returns as soon as the page begins to arrive, since waiting for it to load could miss the
  // moment sought below.
  await first.page.goto(app.url, { waitUntil: "commit" });
  const isStored = (key: string) => localStorage.getItem(key) !== null;
  // Looks every millisecond, so that the kill comes right after the first stored purchases,
  // perhaps before the takeover is through.
  await first.page.waitForFunction(isStored, STORAGE_KEYS.stockPurchases, { polling: 1 });
  await first.kill();

  const second = await openBrowser(profile);
  await second.page.goto(app.url);
  const kitchen = await openKitchen(second.page);
  const read = async () => [(await kitchen("readShopping")).prices.length, await kitchen("readHeld")];
  // The second start may still be at work, hence the polling. Lost lines would leave the numbers
  // lower, a repeated takeover higher.
  await expect.poll(read).toEqual([1300, { [FLOUR]: 130_000 }]);
  await second.close();
  rmSync(profile, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});
