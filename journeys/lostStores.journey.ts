/*
 * Checks that a device which loses parts of its storage has them again after an exchange, and that
 * the loss does not spread to the rest of the household. Two browser contexts share one household:
 * home is filled with a kitchen and one excluded ingredient, while phone starts empty and joins
 * with the code that home gives. The cases run in turn on the same two pages. Each takes texts
 * from phone, opens the app there again, exchanges in both directions and compares both kitchens
 * with the one read from home beforehand.
 */
import type { BrowserContext, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { readPantryState } from "../src/pantry/pantryState";
import { readSettingsRecords, saveSettingsRecords } from "../src/settings/settings";
import { SECOND_COPY_DATABASE } from "../src/storage/copyDatabase";
import { STORAGE_KEYS } from "../src/storage/keys";
import { installDeviceStore } from "../src/testing/deviceStore";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { type RunningApp, startApp } from "./support/app";
import { createHousehold, openDevices, syncNow } from "./support/household";

let app: RunningApp;
let home: Page;
let phone: Page;

beforeAll(async () => {
  app = await startApp({ host: "localhost" });
  const contexts: BrowserContext[] = [
    await app.openHousehold("desktop", () => {
      fillKitchen();
      saveSettingsRecords({ ...readSettingsRecords().merged, recipeExcludedIngredientIds: ["ING-000017"] });
    }),
    await app.openHousehold("phone", () => undefined),
  ];
  [home, phone] = [await contexts[0]!.newPage(), await contexts[1]!.newPage()];
  await openDevices(home, app.url);
  const code = await createHousehold(home);
  await openDevices(phone, app.url);
  await phone.getByLabel("Provendi Setup").selectOption("Shared household");
  await phone.getByLabel("Household pairing code").fill(code);
  await phone.getByRole("button", { name: "Join", exact: true }).click();
  const confirm = phone.getByRole("button", { name: "Join Household" });
  const done = phone.getByText("completed its first synchronization");
  await confirm.click();
  await done.waitFor();
  await phone.getByRole("button", { name: "Dismiss message" }).click();
  // Home goes first so that its kitchen is there for phone to fetch; its second turn lets it take
  // in what phone sent.
  for (const page of [home, phone, home]) await syncNow(page);
});
afterAll(() => app?.close());

/** Takes texts away behind the app's back, and what it would put back from its second copy. */
const lose = (page: Page, keys: readonly string[]) =>
  page.evaluate(
    ([lost, database]) => {
      for (const key of lost) localStorage.removeItem(key);
      return new Promise((resolve, reject) => {
        // A deletion waits while a connection to the database is still open. The blocked event is
        // not handled, so the promise settles once the copy is really gone or the request has
        // failed.
        const request = indexedDB.deleteDatabase(database);
        request.onsuccess = resolve;
        request.onerror = reject;
      });
    },
    [keys, SECOND_COPY_DATABASE] as const,
  );

/** What the household has, wants to have, and doesn't eat, as this device would show it. */
async function readKitchen(page: Page) {
  const store = installDeviceStore();
  // The app's own readers take no page as an argument, so the page's localStorage is copied into a
  // store in the test process, where they can read it.
  for (const [key, text] of Object.entries(await page.evaluate(() => ({ ...localStorage })))) store.setItem(key, text);
  const { stock } = readPantryState().value;
  return {
    stock: new Map(stock.map(({ id, quantity, minimumStock }) => [id, [quantity, minimumStock]])),
    excluded: readSettingsRecords().merged.recipeExcludedIngredientIds,
  };
}

const { pantryStockLedger, pantryState, householdSettings, syncRecordIndex, syncOutbox, storageManifest } =
  STORAGE_KEYS;

test.each([
  ["its stock record", [pantryStockLedger]],
  ["its pantries", [pantryState]],
  ["its settings", [householdSettings]],
  [
    "all of them, and what it knew of its household",
    [pantryStockLedger, pantryState, householdSettings, syncRecordIndex, syncOutbox, storageManifest],
  ],
])(
  "a device that has lost %s has the same as before after an exchange, and so has its household",
  async (_what, keys) => {
    const kitchen = await readKitchen(home);
    // Without this, two empty kitchens would compare as equal and the test would prove nothing.
    expect([...kitchen.stock.values()].filter(([, minimum]) => minimum! > 0).length).toBeGreaterThan(5);
    expect(kitchen.excluded).toEqual(["ING-000017"]);
    await lose(phone, keys);
    await openDevices(phone, app.url);
    // Phone goes first, while it still lacks the texts, because that is when it could pass its
    // loss on. Home then takes in whatever phone sent, and the last turn gives phone the outcome.
    for (const page of [phone, home, phone]) await syncNow(page);
    for (const page of [phone, home]) expect(await readKitchen(page)).toEqual(kitchen);
  },
);
