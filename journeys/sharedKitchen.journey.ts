import type { BrowserContext, Page } from "playwright-core";
import sharp from "sharp";
import { afterAll, beforeAll, expect, test } from "vitest";
import { savedRecipe } from "../src/recipes/testing";
import { writeRecipeVault } from "../src/recipes/vault/vaultStore";
import { changeShoppingList } from "../src/shopping/shoppingList";
import { STORAGE_KEYS } from "../src/storage/keys";
import { LONGEST_STEP_MS, type RunningApp, startApp } from "./support/app";
import { createHousehold, openDevices, syncNow } from "./support/household";

let app: RunningApp;
let home: Page;
let phone: Page;
let kept: BrowserContext;
let away: BrowserContext;

const row = (name: string) => ({ id: name, name, quantity: 1, unit: "kg", checked: false, notes: "" });

beforeAll(async () => {
  const nobody = "http://127.0.0.1:9";
  app = await startApp({ productDatabases: { openFoodFacts: nobody, upcItemDb: nobody } });
  const picture = await sharp({ create: { width: 900, height: 600, channels: 3, background: "#c04030" } })
    .jpeg()
    .toBuffer();
  const thumbnailUrl = `data:image/jpeg;base64,${picture.toString("base64")}`;
  kept = await app.openHousehold("desktop", () => {
    writeRecipeVault([savedRecipe({ id: "soup", title: "Leek soup", thumbnailUrl })]);
    changeShoppingList(() => ({ items: [row("Flour"), row("Rice")] }));
  });
  away = await app.openHousehold("phone", () => {
    writeRecipeVault([savedRecipe({ id: "own", title: "Phone pie" })]);
  });
  [home, phone] = [await kept.newPage(), await away.newPage()];
});
afterAll(() => app?.close());

async function readTitles(page: Page): Promise<string[]> {
  return page.evaluate(() =>
    JSON.parse(localStorage.getItem("provendi-ai.recipes") ?? "[]").map((r: { title: string }) => r.title),
  );
}

test("a device that joins takes over the household's kitchen, warned before", async () => {
  await openDevices(home, app.url);
  const code = await createHousehold(home);

  await openDevices(phone, app.url);
  await phone.getByLabel("Provendi Setup").selectOption("Shared household");
  await phone.getByLabel("Household pairing code").fill(code);
  await phone.getByRole("button", { name: "Join" }).click();
  await phone.getByText("will replace that content on this device").waitFor();
  await phone.getByRole("button", { name: "Join Household" }).click();
  await phone.getByText("completed its first synchronization").waitFor();
  expect(await readTitles(phone)).toEqual(["Leek soup"]);
  await phone.getByRole("button", { name: "Dismiss message" }).click();
});

test("what both tick in the shop without a network is in both trolleys, also where the list is open", async () => {
  const lists = await Promise.all([kept, away].map((device) => device.newPage()));
  for (const list of lists) await list.goto(`${app.url}?screen=shop`);
  const [atHome, inShop] = lists as [Page, Page];
  const tick = (page: Page, name: string) => page.getByRole("checkbox", { name: `${name} in trolley` });
  await tick(inShop, "Rice").waitFor();
  await Promise.all([kept, away].map((device) => device.setOffline(true)));
  for (const list of lists) await list.getByText("Shopping is offline").waitFor();
  await tick(atHome, "Flour").click();
  await tick(inShop, "Rice").click();
  await Promise.all([kept, away].map((device) => device.setOffline(false)));
  for (const page of [home, phone, home]) await syncNow(page);
  for (const list of lists) {
    await expect.poll(() => tick(list, "Flour").isChecked()).toBe(true);
    await expect.poll(() => tick(list, "Rice").isChecked()).toBe(true);
  }
});

test("what is put on the list just before the phone is put away is on the other device", async () => {
  const inShop = await away.newPage();
  await inShop.goto(`${app.url}?screen=shop`);
  await inShop.getByRole("button", { name: "Add Item" }).first().tap();
  await inShop.getByLabel("Item name").pressSequentially("candles");
  // Without a screen, no browser hides a page.
  await inShop.evaluate(() =>
    addEventListener("click", () => {
      Object.defineProperty(document, "visibilityState", { value: "hidden" });
      document.dispatchEvent(new Event("visibilitychange"));
    }),
  );
  await inShop.getByRole("button", { name: "Finish" }).tap();
  const readList = async () => {
    await syncNow(home);
    return home.evaluate((key) => localStorage.getItem(key) ?? "", STORAGE_KEYS.shoppingItems);
  };
  await expect.poll(readList).toContain("candles");
});

test("a recipe's picture follows it", async () => {
  // The upkeep has put it among the device's pictures by now.
  for (const page of [home, phone]) await syncNow(page);
  const recipes = await away.newPage();
  await recipes.goto(`${app.url}?screen=recipes`);
  const width = () =>
    recipes.evaluate(() => Math.max(0, ...Array.from(document.images, (picture) => picture.naturalWidth)));
  await expect.poll(width, { timeout: LONGEST_STEP_MS }).toBeGreaterThan(100);
});

test("a package that one device has scanned is stocked on the other, by its photos, and each has a list of its own", async () => {
  const [scanning, other] = await Promise.all([kept, away].map((device) => device.newPage()));
  const openScan = async (page: Page) => {
    await page.goto(`${app.url}?screen=pantry`);
    await page.getByRole("button", { name: "Scan", exact: true }).click();
  };
  const openHistory = async (page: Page) => {
    await openScan(page);
    await page.getByRole("button", { name: "Open saved products" }).click();
  };
  await openScan(scanning!);
  await scanning!.getByRole("button", { name: "No barcode — add front photo" }).click();
  const chooser = scanning!.waitForEvent("filechooser");
  await scanning!.getByRole("button", { name: "Front from photo" }).click();
  const front = { create: { width: 800, height: 600, channels: 3 as const, background: "#3050a0" } };
  const buffer = await sharp(front).jpeg().toBuffer();
  await (await chooser).setFiles({ name: "front.jpg", mimeType: "image/jpeg", buffer });
  await scanning!.getByRole("button", { name: "Save Product" }).click();
  await scanning!.getByText("Product saved in Saved products.").waitFor();

  for (const page of [home, phone]) await syncNow(page);
  await openHistory(other!);
  await other!.getByRole("button", { name: "Open Saved product", exact: true }).click();
  const photo = other!.getByAltText("Front photo saved for this product");
  const width = () => photo.evaluate((picture: HTMLImageElement) => picture.naturalWidth);
  await expect.poll(width, { timeout: LONGEST_STEP_MS }).toBe(800);
  await syncNow(home);
  await openHistory(scanning!);
  await scanning!.getByText("In progress on another device").waitFor();
  expect(await scanning!.getByRole("button", { name: "Open Saved product", exact: true }).isDisabled()).toBe(true);

  await other!.getByRole("combobox", { name: "Match ingredient" }).fill("Butter");
  await other!.getByLabel("Amount per package").fill("500");
  await other!.getByRole("button", { name: "Continue to Stock Product" }).click();
  await other!.getByRole("button", { name: "Stock Product", exact: true }).click();
  await other!.getByText("Stocked").waitFor();
  await other!.getByRole("button", { name: "Delete Butter" }).click();
  await other!.getByRole("button", { name: "Delete from list" }).click();
  await other!.getByText("No scans in this list.").waitFor();
  for (const page of [phone, home]) await syncNow(page);
  await scanning!.getByText("Stocked").waitFor();
  await scanning!.goto(`${app.url}?screen=pantry`);
  await scanning!.getByText("500 g").waitFor();
});

test("a slip stocked without a network and butter counted meanwhile come out the same on both devices", async () => {
  const [shopper, counter] = await Promise.all([away, kept].map((device) => device.newPage()));
  const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last().click();
  await shopper!.goto(`${app.url}?screen=shop`);
  await press(shopper!, "Purchased");
  const chooser = shopper!.waitForEvent("filechooser");
  await press(shopper!, "From photo");
  const slip = { create: { width: 600, height: 900, channels: 3 as const, background: "#fffdf5" } };
  const buffer = await sharp(slip).jpeg().toBuffer();
  await (await chooser).setFiles({ name: "slip.jpg", mimeType: "image/jpeg", buffer });
  await press(shopper!, "Finish till slip");
  await press(shopper!, "Fill out manually");
  await counter!.goto(`${app.url}?screen=pantry`);

  await Promise.all([kept, away].map((device) => device.setOffline(true)));
  await shopper!.getByLabel("Receipt text").fill("Butter 500 g 74.95\nBrown rice 1 kg 42.99");
  await press(shopper!, "Apply text changes");
  await shopper!.getByLabel("I checked these item").check();
  await press(shopper!, "Confirm item and price pairings");
  await press(shopper!, "Stock this item");
  await shopper!.getByText("Receipt item 2 of 2").waitFor();
  await press(shopper!, "Stock this item");
  await press(shopper!, "Finish till slip");
  await counter!.getByText("500 g").click();
  await press(counter!, "Edit");
  await counter!.getByRole("spinbutton").first().fill("200");
  await press(counter!, "Save");
  await counter!.getByRole("dialog", { name: "Edit Pantry Ingredient" }).waitFor({ state: "detached" });
  await Promise.all([kept, away].map((device) => device.setOffline(false)));

  for (const page of [phone, home, phone]) await syncNow(page);
  for (const page of [shopper!, counter!]) {
    await page.goto(`${app.url}?screen=pantry`);
    await page.getByText("700 g").waitFor();
    await page.getByText("1 kg").waitFor();
  }
});
