/*
 * Starts a household with stored products and a waiting scan, and takes that scan through the
 * inbox into the pantry, with a network and without. The stored state is written by fill, and both
 * tests begin from it in a household of their own. After stocking, they open the saved packages of
 * the same ingredient from the pantry and correct one of them. The order counts in the second
 * test, where two windows must both have the product open before either saves.
 */
import type { Page } from "playwright-core";
import sharp from "sharp";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { ScannedInboxRecord } from "../src/products/inbox/inboxRecords";
import type { ProductProfile } from "../src/products/productRecords";
import { planStockedProductProfile } from "../src/products/stockedProduct";
import { STORAGE_KEYS } from "../src/storage/keys";
import { type RunningApp, startApp } from "./support/app";
import { buildOf, isServedBy } from "./support/workers";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

/**
 * The same food that the tests type under "Match ingredient". That is how the open product and the
 * stored package come to stand under one ingredient in the pantry.
 */
const RICE = { ingredientId: "ING-001172", ingredientName: "Basmati Rice", ingredientSource: "mil" } as const;
const NOW = "2027-01-01T08:00:00.000Z";

/** A saved package, and what an earlier release has left of another scan. */
function fill(): void {
  const known = {
    ...RICE,
    barcode: "6001120000011",
    productName: "Tastik Rice",
    packageQuantity: 1,
    packageUnit: "kg",
  };
  // The stored package is made with the app's own planning, from an empty list, so its shape
  // follows the code that is being tested.
  const { profiles } = planStockedProductProfile(known, []);
  // Has no barcode and no ingredient yet. Its id is what the inbox record below points to with
  // productProfileId, so the two must be changed together.
  const open: ProductProfile = {
    schemaVersion: 1,
    id: "open",
    barcode: "",
    productName: "Sunday Grains",
    status: "needs-mil-match",
    packageQuantity: 1,
    packageUnit: "kg",
    createdAt: NOW,
    updatedAt: NOW,
  };
  const record: ScannedInboxRecord = {
    schemaVersion: 1,
    id: "waiting",
    source: "pantry",
    status: "needs-mil-match",
    barcode: "",
    productName: "Sunday Grains",
    productProfileId: "open",
    packageCount: 1,
    packageQuantity: 1,
    packageUnit: "kg",
    totalPrice: 40,
    currency: "ZAR",
    createdAt: NOW,
    updatedAt: NOW,
  };
  localStorage.setItem(STORAGE_KEYS.productCatalogue, JSON.stringify([...profiles, open]));
  // The second entry isn't a record at all. The inbox has to pass over it, which is why the test
  // expects "Needs Attention (1)" and not 2.
  localStorage.setItem(STORAGE_KEYS.scannedItemsInbox, JSON.stringify([record, { odd: true }]));
}

/**
 * A string must be the whole name, so "Save" doesn't press "Saved Products"; a pattern is for
 * names with a changing end. Where several buttons fit, the last in the document is taken.
 */
const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole("button", { name, exact: typeof name === "string" })
    .last()
    .tap();

async function openInbox(page: Page): Promise<void> {
  await page.locator(".pv-device-status").tap();
  await press(page, "Scanned Product Inbox");
}

test("what waits in the inbox is matched, stocked once and priced, and a saved package can be corrected", async () => {
  const context = await app.openHousehold("phone", fill);
  const page = await context.newPage();
  await page.goto(`${app.url}?screen=pantry`);
  await openInbox(page);
  await page.getByText("Needs Attention (1)").waitFor();
  await press(page, "Process Product");
  await page.getByLabel("Match ingredient").last().fill("Basmati Rice");
  await press(page, /^Save/);
  await page.getByText("is now matched to Basmati Rice").waitFor();
  // Half a package is refused, and nothing is stocked by that press: the later 2 packages give
  // exactly 2 kg.
  await page.getByLabel("Packages", { exact: true }).fill("1.5");
  await press(page, "Add to Pantry");
  await page.getByText("must be a whole number").waitFor();
  await page.getByLabel("Packages", { exact: true }).fill("2");
  await press(page, "Add to Pantry");
  await page.getByText(/^Sunday Grains added \d.* to Pantry\./).waitFor();
  await page.getByText("Inbox clear").waitFor();
  await press(page, "Close dialog");

  await press(page, /^Enough/);
  // 2 packages of 1 kg each. A record that was stocked twice would show more.
  await page.getByRole("button", { name: /Basmati Rice.*2 kg/ }).tap();
  await press(page, "Saved Products");
  // Tastik Rice from the start, and Sunday Grains since it was matched.
  await page.getByText("2 saved products").waitFor();
  await press(page, "Open Tastik Rice properties");
  await page.getByLabel("Product name").fill("Tastic Rice");
  await press(page, "Close dialog");
  // Closing with a changed name asks first, and the edit must go on as it was.
  await press(page, "Keep editing");
  // A locator looks anew each time it is used, so this one serves both for the count before the
  // photo and for the wait after it.
  const comparison = page.getByText("Optional independent image cross-check");
  // Nobody is asked to send pictures that aren't there.
  expect(await comparison.count()).toBe(0);
  // The chooser is awaited before the press that opens it, or the event could be missed.
  const chooser = page.waitForEvent("filechooser");
  await press(page, "From photo");
  // A plain coloured picture is enough, since nothing is read from it. It is higher than wide, and
  // it is turned before it is saved.
  const buffer = await sharp({ create: { width: 300, height: 400, channels: 3, background: "#aa3322" } })
    .jpeg()
    .toBuffer();
  await (await chooser).setFiles({ name: "front.jpg", mimeType: "image/jpeg", buffer });
  await press(page, "Turn image");
  await comparison.waitFor();
  await press(page, "Save");
  await page.getByText("saved product details were updated").waitFor();
  await page.getByRole("button", { name: "Open Tastic Rice properties" }).locator("img").waitFor();
  // The one 40 that fill writes is the total price of the inbox record, so the price has come
  // along with the stocking.
  await page.getByText(/Current price: .*40/).waitFor();
  await page.getByLabel("Select saved product: Tastic Rice").check();
  await press(page, "Delete selected");
  await press(page, "Remove from Saved Products");
  await page.getByText("1 entry removed.").waitFor();
  // Taken off the list of saved products, the package must still be in the stored catalogue.
  expect(await page.evaluate((key) => localStorage.getItem(key), STORAGE_KEYS.productCatalogue)).toContain("Tastic");
});

test("without a network a product is corrected and stocked, and of two windows the later one is told", async () => {
  const context = await app.openHousehold("phone", fill);
  const page = await context.newPage();
  await page.goto(`${app.url}?screen=pantry`);
  // The network may only go once the offline worker of this very build serves the page; before
  // that, what the page still needs could be out of reach.
  await isServedBy(page, await buildOf(page));
  await context.setOffline(true);
  await openInbox(page);
  await press(page, "Process Product");
  // The label and its value stand next to each other without a space, so the text is found as one
  // word.
  await page.getByText("BarcodeNone").tap();
  await page.getByLabel("Barcode", { exact: true }).fill("96385074");
  await page.getByText("Optional barcode database cross-check").tap();
  await press(page, "Cross-check barcode databases");
  // Without a network the cross-check says why it can't be done, and the product can still be
  // matched and stocked below.
  await page.getByText("The barcode databases can only be asked with a network.").waitFor();
  await page.getByLabel("Match ingredient").last().fill("Basmati Rice");
  await press(page, /^Save/);
  await page.getByText("is now matched to Basmati Rice").waitFor();
  await press(page, "Add to Pantry");
  await page.getByText(/^Sunday Grains added \d.* to Pantry\./).waitFor();
  await context.setOffline(false);

  // A second page of the same context shares its storage, as two windows of one browser do.
  const other = await context.newPage();
  // Both windows open the product under its old name before either saves. If the first saved
  // earlier, the second would start from the new state and there would be no conflict.
  for (const window of [page, other]) {
    await window.goto(`${app.url}?screen=pantry`);
    await press(window, /^Enough/);
    // One package of 1 kg this time, as the number of packages was left at the record's 1.
    await window.getByRole("button", { name: /Basmati Rice.*1 kg/ }).tap();
    await press(window, "Saved Products");
    await press(window, "Open Tastik Rice properties");
  }
  const name = (window: Page) => window.getByLabel("Product name");
  await name(page).fill("Tastic Rice");
  await name(other).fill("Tastic Basmati");
  await press(page, "Save");
  await page.getByText("saved product details were updated").waitFor();
  await press(other, "Save");
  await other.getByText("This product was changed elsewhere while you edited it.").waitFor();
  // The window that came later loses nothing: its text stays in the field after the refusal.
  expect(await name(other).inputValue()).toBe("Tastic Basmati");

  // Another food than was thought: it waits to be stocked as that.
  await press(page, "Open Tastic Rice properties");
  // Rice becomes butter, so the package can't simply stay as it is. It turns up in the inbox
  // again, ready to be added to the pantry.
  await page.getByLabel("Match ingredient").last().fill("Butter");
  await press(page, "Save");
  await page.getByRole("dialog", { name: "Scanned Product Inbox" }).getByText("is now matched to Butter").waitFor();
  await page.getByRole("button", { name: "Add to Pantry" }).waitFor();
});
