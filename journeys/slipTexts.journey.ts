/*
 * Checks that a receipt text returned by an outside reader goes through the user's confirmation
 * before it is stocked. The same journey runs once for Poe and once for Google Drive, with
 * createAccounts answering in their place. The choice of reader is written into the device store
 * before the page opens, and the text appears only once the app asks for a reading.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { setPoeReaderEnabled } from "../src/ai/accounts/poe/poeReader";
import { getDeviceStore } from "../src/storage/deviceStore";
import { STORAGE_KEYS } from "../src/storage/keys";
import { createAccounts } from "./support/accounts";
import { startApp } from "./support/app";
import { drawPage } from "./support/recipeModel";

/**
 * Two items and a total that adds up: 74.95 + 32.50 = 107.45. The journey later expects "1 of 2"
 * from it.
 */
const TEXT = "Corner Shop\nButter 500 g 74.95\nFresh milk 2L 32.50\nTotal 107.45";
/**
 * The stored choice and the connection that the played service reports must carry the same id.
 */
const CONNECTION = "google-1";
const DRIVE = {
  version: 1,
  reader: "google-drive",
  sendRecipeAndReceiptPhotos: true,
  connectionId: CONNECTION,
  approvedAt: "2026-12-31T12:00:00.000Z",
};

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last();
/**
 * Taps need a profile with touch, which the phone has.
 */
const press = (page: Page, name: string) => button(page, name).tap();

async function photograph(page: Page): Promise<void> {
  await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Shop" }).tap();
  await press(page, "Purchased");
  const chooser = page.waitForEvent("filechooser");
  await press(page, "From photo");
  await (await chooser).setFiles({ name: "slip.jpg", mimeType: "image/jpeg", buffer: await drawPage("white") });
  await page.getByText("Section 1 ready").waitFor();
  await press(page, "Finish till slip");
}

// The choices are functions because they write to the device store, which openHousehold installs
// just before it calls them.
test.each([
  ["poe", () => setPoeReaderEnabled("receipt", true)],
  ["google-drive", () => getDeviceStore()?.setItem(STORAGE_KEYS.recipeReader, JSON.stringify(DRIVE))],
])(
  "the text that %s returns is confirmed before anything is stocked",
  async (reader, choose) => {
    const accounts = createAccounts();
    accounts.poe = { supported: true, connected: true };
    accounts.drive = { state: "ready", message: "Google is ready.", capabilityVerified: true, id: CONNECTION };
    // The action runs before the answer is put together, so the reply to the read request already
    // carries the text.
    accounts.onAction["poe read"] = () => {
      accounts.poe = { ...accounts.poe, text: TEXT };
    };
    // The finished operation takes the id of the request that asked for it.
    accounts.onAction["drive read"] = ({ requestId }) => {
      accounts.operation = { id: requestId, status: "complete", rawText: TEXT };
    };
    const app = await startApp({ userAi: accounts.plugin });
    const household = await app.openHousehold("phone", choose);
    const page = await household.newPage();
    // While someone looks at pictures, a stuck step fails after ten seconds instead of the usual
    // two minutes.
    if (process.env.LOOK) page.setDefaultTimeout(10_000);
    await page.goto(app.url);
    await photograph(page);
    await page.getByText("Check the items and prices of your till slip").waitFor();
    if (process.env.LOOK) await page.screenshot({ path: `${process.env.LOOK}/text-${reader}.png` });
    // The price is split off: "Butter 500 g 74.95" becomes the item "Butter 500 g".
    expect(await page.getByLabel("Item 1", { exact: true }).inputValue()).toBe("Butter 500 g");
    expect(await button(page, "Confirm item and price pairings").isEnabled()).toBe(false);
    await page.getByLabel("I checked these item").check();
    await press(page, "Confirm item and price pairings");
    // Confirming the pairs stocks nothing yet; it only leads to the first item.
    await page.getByText("Receipt item 1 of 2 · 0 stocked").waitFor();
    // The acknowledgement is a request of its own and may come after the screen has moved on,
    // hence the poll.
    if (reader === "google-drive") await expect.poll(() => accounts.actions).toContain("drive acknowledge");
    // Closing also throws if the pages logged any loose writes.
    await app.close();
  },
  60_000,
);
