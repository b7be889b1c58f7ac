import { mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import drawing from "bwip-js/node";
import type { Page } from "playwright-core";
import sharp from "sharp";
import { afterAll, beforeAll, expect, test } from "vitest";
import { startProductDatabases } from "../server/products/testing";
import { type RunningApp, startApp } from "./support/app";

const RICE = "6001120000011";
const PASTA = "8076809513722";
const UNKNOWN = "96385074";

let databases: Awaited<ReturnType<typeof startProductDatabases>>;
let app: RunningApp;
beforeAll(async () => {
  databases = await startProductDatabases();
  databases.openFoodFacts = (gtin) => PRODUCTS[gtin];
  app = await startApp({
    productDatabases: databases.addresses,
    browserArgs: ["--use-fake-device-for-media-stream", `--use-file-for-fake-video-capture=${await filmPackage(RICE)}`],
  });
});
afterAll(async () => {
  await app.close();
  await databases.close();
});

const PRODUCTS: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  [RICE]: { product_name: "Tastic Basmati Rice", brands: "Tastic", quantity: "1 kg" },
  [PASTA]: { product_name: "Barilla Penne", brands: "Barilla" },
};

const FRAME = { width: 640, height: 480 };

async function drawPackage(barcode: string): Promise<Buffer> {
  return drawing.toBuffer({
    bcid: barcode.length === 8 ? "ean8" : "ean13",
    text: barcode,
    scale: 3,
    height: 22,
    includetext: true,
    paddingwidth: 14,
    paddingheight: 6,
    backgroundcolor: "FFFFFF",
  });
}

/** Twelve seconds before a camera: an empty table, a package that comes in, and a hand that holds it and sways. */
async function filmPackage(barcode: string): Promise<string> {
  const code = await drawPackage(barcode);
  const { width = 0, height = 0 } = await sharp(code).metadata();
  const table = { create: { ...FRAME, channels: 3 as const, background: "#c9bfae" } };
  const frames: Buffer[] = [];
  for (let at = 0; at < 360; at += 1) {
    const seconds = at / 30;
    const sway = Math.round(3 * Math.sin(seconds * 3));
    const left = Math.round((FRAME.width - width) / 2) + sway - Math.round(Math.max(0, 3 - seconds) * 300);
    const top = Math.round((FRAME.height - height) / 2);
    const isSeen = seconds > 2 && left >= 0;
    frames.push(
      await sharp(table)
        .composite(isSeen ? [{ input: code, left, top }] : [])
        .jpeg({ quality: 85 })
        .toBuffer(),
    );
  }
  const file = join(mkdtempSync(join(tmpdir(), "provendi-film-")), "package.mjpeg");
  writeFileSync(file, Buffer.concat(frames));
  return file;
}

const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole("button", { name, exact: typeof name === "string" })
    .last()
    .tap();

/** A photo of one, as a phone would have taken it. */
async function photograph(barcode: string) {
  const table = { create: { width: 1600, height: 1200, channels: 3 as const, background: "#c9bfae" } };
  const buffer = await sharp(table)
    .composite([
      {
        input: await sharp(await drawPackage(barcode))
          .resize(900)
          .toBuffer(),
      },
    ])
    .jpeg()
    .toBuffer();
  return { name: "package.jpg", mimeType: "image/jpeg", buffer };
}

async function choose(page: Page, button: string, barcode: string): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await press(page, button);
  await (await chooser).setFiles(await photograph(barcode));
}

async function openScan(page: Page): Promise<void> {
  await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Pantry" }).tap();
  await press(page, "Scan");
  await page.getByText("Tap Scan barcode or From photo.").waitFor();
}

const heading = (page: Page, name: string) => page.getByRole("heading", { name }).waitFor();
const savedNow = (page: Page) => page.getByText("Product saved in Saved products.").waitFor();

test("a package that is held before the camera is photographed by itself, and known", async () => {
  const page = await app.open("phone");
  await page.context().grantPermissions(["camera"]);
  await press(page, "Open menu");
  await press(page, /^Settings/);
  await page.getByRole("navigation", { name: "Settings" }).getByRole("button", { name: "Shop" }).click();
  await page.getByRole("combobox", { name: "Barcode Capture" }).selectOption("Automatic — hold steady");
  await page.getByText("Automatic barcode capture enabled on this device.").waitFor();
  await page.goto(app.url);
  await openScan(page);
  await press(page, "Scan barcode");
  await press(page, "Start camera");
  await page.getByText("flash 2 of 3").waitFor();
  await heading(page, "Tastic Basmati Rice");
  await page.getByText("Tastic · 1 kg").waitFor();
  await press(page, "Save Product");
  await savedNow(page);
  expect(page.scriptErrors).toEqual([]);
});

test("what a barcode doesn't tell is asked for, and all that was saved is found again", async () => {
  const page = await app.open("phone");
  await openScan(page);
  await choose(page, "From photo", PASTA);
  await page.getByText("Package size missing.").waitFor();
  await press(page, "Enter size manually");
  await page.getByLabel("Amount per package").fill("0,5");
  await page.getByLabel("Unit").selectOption("kg");
  await press(page, "Use entered size");
  await page.getByText("Barilla · 500 g").waitFor();
  await press(page, "Save Product");
  await savedNow(page);

  await choose(page, "From photo", UNKNOWN);
  await page.getByText("Barcode not found on Open Food Facts or UPCitemdb.").waitFor();
  await choose(page, "Front from photo", UNKNOWN);
  await press(page, "Save Product");
  await savedNow(page);

  const other = await page.context().newPage();
  await other.goto(app.url);
  for (const window of [page, other]) {
    await window.bringToFront();
    await window.reload();
    await openScan(window);
    await press(window, "Open saved products");
    await press(window, "Open Barilla Penne");
    await window.getByText("Barilla · 500 g").waitFor();
    await press(window, "Return to history");
    await press(window, `Open Barcode ${UNKNOWN}`);
    await window.getByAltText("Original scan photo 2").waitFor();
  }
});

test("without a network and at a database's limit the digits stay, and the product is found later", async () => {
  const page = await app.open("phone");
  await openScan(page);
  await page.context().setOffline(true);
  await choose(page, "From photo", RICE);
  await page.getByText("The barcode databases could not be reached.").waitFor();
  await page.getByText(`Barcode ${RICE} read. Database check is unfinished.`).waitFor();
  await page.context().setOffline(false);
  databases.openFoodFacts = () => "limit";
  await press(page, "Retry barcode lookup");
  await page.getByText("This is not a confirmed no-match.").waitFor();
  databases.openFoodFacts = (gtin) => PRODUCTS[gtin];
  await press(page, "Retry barcode lookup");
  await heading(page, "Tastic Basmati Rice");
});

test("a release that takes the build's files away stops no scan", async () => {
  const page = await app.open("phone");
  await openScan(page);
  await page.waitForLoadState("networkidle");
  await page.route("**/build/**", (route) => route.fulfill({ status: 404 }));
  await choose(page, "From photo", RICE);
  await heading(page, "Tastic Basmati Rice");
  await press(page, "Save Product");
  await savedNow(page);
  expect(page.scriptErrors).toEqual([]);
});

test("photos that were taken are kept, saved or cancelled as the user says", async () => {
  const page = await app.open("phone");
  page.on("dialog", (dialog) => dialog.accept());
  await openScan(page);
  await choose(page, "From photo", RICE);
  await heading(page, "Tastic Basmati Rice");
  await page.reload();
  await press(page, "Pantry");
  await press(page, "Scan");
  await heading(page, "Tastic Basmati Rice");
  await press(page, "Close dialog");
  await press(page, "Keep scanning");
  await press(page, "Close dialog");
  await press(page, "Save for later");
  await page.getByRole("dialog", { name: "Scan", exact: true }).waitFor({ state: "detached" });
  await openScan(page);
  await choose(page, "From photo", PASTA);
  await heading(page, "Barilla Penne");
  await press(page, "Close dialog");
  await press(page, "Cancel");
  await openScan(page);
  await press(page, "Open saved products");
  await page.getByRole("button", { name: "Open Tastic Basmati Rice" }).waitFor();
  expect(await page.getByRole("button", { name: "Open Barilla Penne" }).count()).toBe(0);
});
