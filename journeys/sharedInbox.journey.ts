import type { BrowserContext, Locator, Page } from "playwright-core";
import sharp from "sharp";
import { afterAll, beforeAll, expect, test } from "vitest";
import { planStockedProductProfile } from "../src/products/stockedProduct";
import { STORAGE_KEYS } from "../src/storage/keys";
import { LONGEST_STEP_MS, type RunningApp, startApp } from "./support/app";
import { openKitchen } from "./support/kitchen";
import { openDevices } from "./support/start";

let app: RunningApp;
let home: Page;
let away: Page;
let kitchen: BrowserContext;
let phone: BrowserContext;

beforeAll(async () => {
  const nobody = "http://127.0.0.1:9";
  app = await startApp({ productDatabases: { openFoodFacts: nobody, upcItemDb: nobody } });
  kitchen = await app.openHousehold("desktop", () => {
    const rice = { ingredientId: "ING-001172", ingredientName: "Basmati Rice", ingredientSource: "mil" } as const;
    const size = { barcode: "6001120000011", packageQuantity: 1, packageUnit: "kg" };
    const { profiles } = planStockedProductProfile({ ...rice, ...size, productName: "Tastic Rice" }, []);
    localStorage.setItem(STORAGE_KEYS.productCatalogue, JSON.stringify(profiles));
  });
  phone = await app.newHousehold("phone");
  home = await openDevices(kitchen, app.url);
  await press(home, "Create household");
  await press(home, "New code");
  const code = await home.locator("strong.pv-code").innerText();
  away = await openDevices(phone, app.url);
  await away.getByLabel("Household pairing code").fill(code);
  await press(away, "Join");
  await press(away, "Join Household");
  await away.getByText("completed its first synchronization").waitFor();
  await press(away, "Dismiss message");
});
afterAll(() => app?.close());

const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole("button", { name, exact: typeof name === "string" })
    .last()
    .click();

async function syncAll(...pages: readonly Page[]): Promise<void> {
  for (const page of pages) {
    await press(page, "Sync now");
    await page.getByText("Household synchronization completed.").waitFor();
    await press(page, "Dismiss message");
  }
}

async function choosePhoto(page: Page, button: string, background: string): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await press(page, button);
  const buffer = await sharp({ create: { width: 900, height: 1200, channels: 3, background } })
    .jpeg()
    .toBuffer();
  await (await chooser).setFiles({ name: "photo.jpg", mimeType: "image/jpeg", buffer });
}

async function openInbox(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`${app.url}?screen=pantry`);
  await page.locator(".pv-device-status").click();
  await press(page, "Scanned Product Inbox");
  return page;
}

/** The colour in the middle of a picture. */
const colourOf = (picture: Locator) =>
  picture.evaluate((image: HTMLImageElement) => {
    const canvas = new OffscreenCanvas(1, 1);
    const context = canvas.getContext("2d")!;
    if (image.naturalWidth > 0) context.drawImage(image, 0, 0, 1, 1);
    const [red = 0, green = 0, blue = 0] = context.getImageData(0, 0, 1, 1).data;
    return red > green && red > blue ? "red" : blue > red ? "blue" : "none";
  });

test("what one device has photographed waits on the other with its photos, and what is deleted is gone on both", async () => {
  const scan = await phone.newPage();
  await scan.goto(`${app.url}?screen=pantry`);
  await press(scan, "Scan");
  for (const colour of ["#c03020", "#c03020", "#c03020"]) {
    await press(scan, "No barcode — add front photo");
    await choosePhoto(scan, "Front from photo", colour);
    await press(scan, "Save Product");
    await scan.getByText("Product saved in Saved products.").waitFor();
  }
  await scan.getByRole("tab", { name: "Till slip" }).click();
  await choosePhoto(scan, "From photo", "#c03020");
  await press(scan, "Finish till slip");
  await scan.getByText("Your original photos are saved.").waitFor();
  await syncAll(away, home);

  const [list, own] = [await openInbox(kitchen), await openInbox(phone)];
  await list.getByText("Needs Attention (4)").waitFor();
  const pictures = list.getByLabel("Household Inbox").locator("img");
  await expect.poll(() => pictures.count(), { timeout: LONGEST_STEP_MS }).toBe(4);
  await press(list, "Process till slip");
  await press(list, "Fill out manually");
  await list.getByLabel("Receipt text").waitFor();
  await press(list, "Continue later");

  await list.getByLabel("Select all").check();
  await list.getByText("4 selected").waitFor();
  await phone.setOffline(true);
  await own.getByLabel("Select product: Saved product").first().check();
  await press(own, "Delete selected");
  await press(own, "Delete from shared list");
  await own.getByText("Needs Attention (3)").waitFor();
  await phone.setOffline(false);
  await syncAll(away, home);
  // Who had ticked it too sees one less.
  await list.getByText("3 selected").waitFor();
  await press(list, "Delete selected");
  await press(list, "Delete from shared list");
  await list.getByText("Inbox clear").waitFor();
  await syncAll(home, away);
  await own.getByText("Inbox clear").waitFor();
  const readScans = () =>
    away.evaluate((key) => JSON.parse(localStorage.getItem(key)!).length, STORAGE_KEYS.nativeScans);
  expect(await readScans()).toBe(3);
});

test("a package becomes an ingredient with its picture, on both devices, and a new picture takes its place", async () => {
  const pantry = await kitchen.newPage();
  await pantry.goto(`${app.url}?screen=pantry`);
  const buffer = await sharp({ create: { width: 900, height: 1200, channels: 3, background: "#c03020" } })
    .jpeg()
    .toBuffer();
  const run = await openKitchen(pantry);
  const photo = `data:image/jpeg;base64,${buffer.toString("base64")}`;
  await run("receiveScan", "product", [photo], { name: "Sunday Grains", packageQuantity: "500", packageUnit: "g" });
  await pantry.locator(".pv-device-status").click();
  await press(pantry, "Scanned Product Inbox");
  await press(pantry, "Process Product");
  await press(pantry, "Create in Pantry");
  await press(pantry, "Save to Pantry");
  await pantry.getByText("500 g was added").waitFor();
  await press(pantry, "Close dialog");
  await syncAll(home, away);
  const shelf = await phone.newPage();
  await shelf.goto(`${app.url}?screen=pantry`);
  for (const page of [pantry, shelf]) await press(page, /^Enough/);
  const tile = (page: Page) =>
    page
      .getByRole("button", { name: /Sunday Grains/ })
      .locator("img")
      .first();
  const showsEverywhere = async (colour: string) => {
    for (const page of [pantry, shelf]) {
      await expect.poll(() => colourOf(tile(page)), { timeout: LONGEST_STEP_MS }).toBe(colour);
    }
  };
  await showsEverywhere("red");

  await pantry.getByRole("button", { name: /Sunday Grains/ }).click();
  await press(pantry, "Saved Products");
  await press(pantry, "Edit Product");
  await choosePhoto(pantry, "From photo", "#2030c0");
  await press(pantry, "Turn image");
  await press(pantry, "Save");
  await pantry.getByText("saved product details were updated").waitFor();
  await press(pantry, "Close dialog");
  await press(pantry, "Close viewer");
  await syncAll(home, away);
  await showsEverywhere("blue");
});

test("what somebody fills out about a package outlives a reload, and is there for the other device", async () => {
  const scan = await phone.newPage();
  await scan.goto(`${app.url}?screen=pantry`);
  await press(scan, "Scan");
  await press(scan, "No barcode — add front photo");
  await choosePhoto(scan, "Front from photo", "#c03020");
  await press(scan, "Stock Product");
  await press(scan, "Stock as identified");
  await scan.getByLabel("Ingredient name").pressSequentially("Chilli jam");
  // The form keeps it sooner than a person reloads.
  await expect.poll(async () => JSON.stringify(await phone.storageState({ indexedDB: true }))).toContain("Chilli jam");
  await scan.reload();
  expect(await scan.getByLabel("Ingredient name").inputValue()).toBe("Chilli jam");
  await scan.getByLabel("Amount per package").pressSequentially("340");
  await press(scan, "Save Product for later");
  await scan.getByText("Chilli jam").waitFor();
  await syncAll(away, home);
  const list = await openInbox(kitchen);
  await press(list, "Process product");
  await list.getByRole("heading", { name: "Chilli jam" }).waitFor();
  await list.getByText("× 340 g").waitFor();
  // It isn't this device's scan. What is typed here still goes with it once it is let go.
  await press(list, "Change package size");
  await list.getByLabel("Amount per package").fill("287");
  await press(list, "Save Product for later");
  await list.getByText("Ready to process").waitFor();
  await syncAll(home, away);
  await press(scan, "Open Chilli jam");
  await scan.getByText("× 287 g").waitFor();
});
