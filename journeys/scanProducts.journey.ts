/*
 * Scans drawn barcodes through the camera and from photos, and follows each product until it is
 * saved, stocked, undone or discarded. The product databases are local ones, and the tests decide
 * what they answer by setting openFoodFacts: a product, nothing, or "limit". That setting is
 * shared by the whole file, so a test that changes it must set it back, or later tests will get
 * the wrong answers. The camera's picture is a short film, which has to be ready before the
 * browser starts. The tests with photos draw theirs when they need them.
 */
import { mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import drawing from "bwip-js/node";
import type { Page } from "playwright-core";
import sharp from "sharp";
import { afterAll, beforeAll, expect, test } from "vitest";
import { startProductDatabases } from "../server/products/testing";
import { LONGEST_STEP_MS, type RunningApp, startApp } from "./support/app";

/**
 * RICE and PASTA are in PRODUCTS below and UNKNOWN isn't. The lengths matter too: drawPackage
 * picks the kind of barcode by them.
 */
const RICE = "6001120000011";
const PASTA = "8076809513722";
const UNKNOWN = "96385074";

let databases: Awaited<ReturnType<typeof startProductDatabases>>;
let app: RunningApp;
beforeAll(async () => {
  // The order is fixed: the app needs the addresses of the databases, and the browser gets the
  // film's path as a start argument.
  databases = await startProductDatabases();
  // A barcode that isn't in the table gives undefined, which stands for a product that the
  // database doesn't know. PRODUCTS is declared further down, but this runs after the whole module
  // has been read.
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

/**
 * The pasta has no quantity on purpose: it is the product whose package size has to be asked for.
 * The rice brings its 1 kg along and can be stocked at once.
 */
const PRODUCTS: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  [RICE]: { product_name: "Tastic Basmati Rice", brands: "Tastic", quantity: "1 kg" },
  [PASTA]: { product_name: "Barilla Penne", brands: "Barilla" },
};

const FRAME = { width: 640, height: 480 };

/**
 * 8 digits are drawn as EAN-8 and anything else as EAN-13. The white padding is needed, as a
 * barcode can't be read without an empty margin around it.
 */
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
  // 360 pictures at 30 for each second make the 12 seconds.
  for (let at = 0; at < 360; at += 1) {
    const seconds = at / 30;
    const sway = Math.round(3 * Math.sin(seconds * 3));
    // The package rests in the middle and sways by up to 3 pixels. Before the third second it is
    // 300 pixels further left for each second that is missing: at 2.5 seconds, 150 pixels.
    const left = Math.round((FRAME.width - width) / 2) + sway - Math.round(Math.max(0, 3 - seconds) * 300);
    const top = Math.round((FRAME.height - height) / 2);
    // Nothing is shown in the first 2 seconds, and after that only a package that is wholly inside
    // the left edge.
    const isSeen = seconds > 2 && left >= 0;
    frames.push(
      await sharp(table)
        .composite(isSeen ? [{ input: code, left, top }] : [])
        .jpeg({ quality: 85 })
        .toBuffer(),
    );
  }
  // An MJPEG film is nothing but JPEG pictures one after another, so joining the buffers is
  // enough.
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
  // Much larger than the film's frames. Without a position given, sharp puts the package in the
  // middle, 900 of the 1600 pixels wide.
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

/**
 * Answers the file chooser that a button opens. The wait starts before the press, as the event
 * isn't kept for those who come late.
 */
async function choose(page: Page, button: string, barcode: string): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await press(page, button);
  await (await chooser).setFiles(await photograph(barcode));
}

async function openScan(page: Page): Promise<void> {
  await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Pantry" }).tap();
  await press(page, "Scan");
  // This line stands there while no scan is open, so the function fits an empty Scan only. A test
  // that comes back to an unfinished scan has to find its own way in.
  await page.getByText("Tap Scan barcode or From photo.").waitFor();
}

/** The code that a page has got so far, but for workers: without them the page does their work itself. */
const readScripts = (page: Page) =>
  page.evaluate(() =>
    performance
      .getEntriesByType("resource")
      .map(({ name }) => name)
      .filter((name) => /\.(?:js|wasm)$/.test(name) && !name.includes("Worker-")),
  );

const heading = (page: Page, name: string) => page.getByRole("heading", { name }).waitFor();
const savedNow = (page: Page) => page.getByText("Product saved in Saved products.").waitFor();

test("a package that is held before the camera is photographed by itself, and known", async () => {
  const page = await app.open("phone");
  await page.context().grantPermissions(["camera"]);
  await press(page, "Open menu");
  await press(page, /^Settings/);
  await page.getByRole("navigation", { name: "Settings" }).getByRole("button", { name: "Shop" }).click();
  // The choice belongs to the device, so it must outlast the new opening of the page below.
  await page.getByRole("combobox", { name: "Barcode Capture" }).selectOption("Automatic — hold steady");
  await page.getByText("Automatic barcode capture enabled on this device.").waitFor();
  await page.goto(app.url);
  await openScan(page);
  await press(page, "Scan barcode");
  await press(page, "Start camera");
  // No button is pressed between starting the camera and this text: the package that is held still
  // in the film sets it off.
  await page.getByText("flash 2 of 3").waitFor();
  await heading(page, "Tastic Basmati Rice");
  await press(page, "Save Product for later");
  await savedNow(page);
  expect(page.scriptErrors).toEqual([]);
});

test("what a barcode doesn't tell is asked for, and all that was saved is found again", async () => {
  const page = await app.open("phone");
  await openScan(page);
  await choose(page, "From photo", PASTA);
  await page.getByText("Package size missing.").waitFor();
  await press(page, "Enter size manually");
  // A comma must do as a decimal sign: 0,5 kg comes back as 500 g.
  await page.getByLabel("Amount per package").fill("0,5");
  await page.getByLabel("Unit").selectOption("kg");
  await press(page, "Use entered size");
  await page.getByText("Barilla · 500 g").waitFor();
  await press(page, "Save Product");
  await savedNow(page);

  await choose(page, "From photo", UNKNOWN);
  await page.getByText("Barcode not found on Open Food Facts or UPCitemdb.").waitFor();
  // With no name to be had, the front photo is what the user can tell the product by. It is looked
  // for again at the end.
  await choose(page, "Front from photo", UNKNOWN);
  await press(page, "Save Product");
  await savedNow(page);

  const other = await page.context().newPage();
  await other.goto(app.url);
  // Everything is read back twice, in the reloaded page and in a second window of the same
  // browser, so it must have come from storage and not from the page's memory.
  for (const window of [page, other]) {
    await window.bringToFront();
    await window.reload();
    await openScan(window);
    await press(window, "Open saved products");
    await press(window, "Open Barilla Penne");
    await window.getByText("× 500 g").waitFor();
    await press(window, "Return to history");
    await press(window, `Open Barcode ${UNKNOWN}`);
    await window.getByAltText("Front photo saved for this product").waitFor();
  }
});

test("without a network and at a database's limit the digits stay, and the product is found later", async () => {
  const page = await app.open("phone");
  await openScan(page);
  await page.context().setOffline(true);
  await choose(page, "From photo", RICE);
  await page.getByText("The barcode databases could not be reached.").waitFor();
  // The barcode is read on the device, so its digits are there although no database could be
  // asked.
  await page.getByText(`Barcode ${RICE} read. Database check is unfinished.`).waitFor();
  await page.context().setOffline(false);
  // A database at its limit hasn't said that the product doesn't exist, and the page must not
  // claim so. The same scan is then tried again without a new photo.
  databases.openFoodFacts = () => "limit";
  await press(page, "Retry barcode lookup");
  await page.getByText("This is not a confirmed no-match.").waitFor();
  databases.openFoodFacts = (gtin) => PRODUCTS[gtin];
  await press(page, "Retry barcode lookup");
  await heading(page, "Tastic Basmati Rice");
});

test("a release that takes the build's files away stops no scan", async () => {
  const stockRice = async (page: Page) => {
    await choose(page, "From photo", RICE);
    await heading(page, "Tastic Basmati Rice");
    await press(page, "Stock Product");
    await page.getByText("successfully stocked to Pantry").waitFor();
  };
  // This page goes the whole way while the files are there, just to learn which scripts a scan
  // needs.
  const earlier = await app.open("phone");
  await openScan(earlier);
  await stockRice(earlier);
  const needed = await readScripts(earlier);

  const page = await app.open("phone");
  await openScan(page);
  // All of it comes with Scan, before there is a photo.
  const readMissing = async () => {
    // The list is read anew on each poll, as scripts go on arriving after Scan has opened. Empty
    // means that whatever the first page needed has been fetched here too.
    const scripts = await readScripts(page);
    return needed.filter((name) => !scripts.includes(name));
  };
  await expect.poll(readMissing, { timeout: LONGEST_STEP_MS }).toEqual([]);
  // From here the build is gone for this page, so the same steps work only with what it already
  // has.
  await page.route("**/build/**", (route) => route.fulfill({ status: 404 }));
  await stockRice(page);
  expect(page.scriptErrors).toEqual([]);
});

test("photos that were taken are kept, saved or cancelled as the user says", async () => {
  const page = await app.open("phone");
  // If the page asks before it is reloaded with an open scan, the answer is yes, and the reload
  // goes on.
  page.on("dialog", (dialog) => dialog.accept());
  await openScan(page);
  await choose(page, "From photo", PASTA);
  await heading(page, "Barilla Penne");
  await page.reload();
  // Goes in without openScan, which would wait for the line of an empty Scan. Here the scan from
  // before the reload must be back.
  await press(page, "Pantry");
  await press(page, "Scan");
  await heading(page, "Barilla Penne");
  await press(page, "Close dialog");
  await press(page, "Keep scanning");
  // Keeping on and closing again shows that the first question has neither saved nor thrown away
  // anything.
  await press(page, "Close dialog");
  await press(page, "Save for later");
  await page.getByRole("dialog", { name: "Scan", exact: true }).waitFor({ state: "detached" });
  await openScan(page);
  await choose(page, "From photo", UNKNOWN);
  await page.getByText("Barcode not found on Open Food Facts or UPCitemdb.").waitFor();
  await press(page, "Close dialog");
  await press(page, "Discard photos");
  await openScan(page);
  await press(page, "Open saved products");
  await page.getByRole("button", { name: "Open Barilla Penne" }).waitFor();
  // The count doesn't wait, so the saved pasta is awaited first. Only then does 0 mean that the
  // discarded scan is really not in the list.
  expect(await page.getByRole("button", { name: `Open Barcode ${UNKNOWN}` }).count()).toBe(0);
});

const stocked = (page: Page, text: string) => page.getByText(`stocked to Pantry. ${text} saved`).waitFor();

test("a known package is in the pantry with one press, its next one needs no request, and either can be undone", async () => {
  const page = await app.open("phone");
  await press(page, "Open menu");
  await press(page, "Prices & Costs");
  await page.getByRole("checkbox", { name: "Capture expiry and best-before dates" }).tap();
  await page.getByText("Package date tracking enabled.").waitFor();
  await openScan(page);
  await choose(page, "From photo", RICE);
  await page.getByLabel("Number of packages").fill("3");
  await press(page, "Dates");
  await press(page, "Different dates");
  // Three packages are split into two groups with a date each, and both must be counted when they
  // are saved.
  await page.getByLabel("Use by / Expiry group 1").fill("2027-02-01");
  await page.getByLabel("Use by / Expiry group 2").fill("2027-03-01");
  await press(page, /^Save dates/);
  await page.getByText("2 date groups recorded").waitFor();
  await press(page, "Stock Product");
  // 3 packages of 1 kg.
  await stocked(page, "3 kg");

  // Were the database asked now, it would give no product. The second package is stocked all the
  // same, from what is known since the first.
  databases.openFoodFacts = () => "limit";
  await choose(page, "From photo", RICE);
  await press(page, "Stock Product");
  await stocked(page, "1 kg");
  databases.openFoodFacts = (gtin) => PRODUCTS[gtin];

  await press(page, "Open saved products");
  // There are two entries with this name by now. The last is the one with 3 packages, as the
  // amount at the end shows.
  await page.getByRole("button", { name: "Open Tastic Basmati Rice" }).last().tap();
  await press(page, "Undo");
  await press(page, "Undo purchase");
  await page.getByText("Stocking undone").waitFor();
  await page.reload();
  await press(page, "Pantry");
  // 3 kg and 1 kg were stocked and the 3 kg undone, so 1 kg is left, also after a reload.
  await page.getByRole("button", { name: /Basmati Rice.*1 kg/ }).waitFor();
  expect(page.scriptErrors).toEqual([]);
});

test("what no database knows is filled out, also without a network, and found again by its next package", async () => {
  const page = await app.open("phone");
  await openScan(page);
  // The network stays away until the end of the test, so the product is filled out, stocked and
  // recognised again without it.
  await page.context().setOffline(true);
  await choose(page, "From photo", UNKNOWN);
  await press(page, "Fill out manually");
  await press(page, "Stock as identified");
  await page.getByLabel("Ingredient name").fill("Biltong Dust");
  await page.getByLabel("Amount per package").fill("100");
  await press(page, "Continue to Stock Product");
  await press(page, "Stock Product");
  await stocked(page, "100 g");
  await choose(page, "From photo", UNKNOWN);
  // The same barcode now gives the name that was typed in, though no database knows it.
  await heading(page, "Biltong Dust");
  await press(page, "Stock Product");
  await stocked(page, "100 g");
  await page.context().setOffline(false);
});

test("products that were saved are checked together after a restart, and each is finished", async () => {
  const page = await app.open("phone");
  await openScan(page);
  // At the limit neither product can be looked up, so both are saved with just their digits.
  databases.openFoodFacts = () => "limit";
  for (const barcode of [RICE, PASTA]) {
    await choose(page, "From photo", barcode);
    await page.getByText("This is not a confirmed no-match.").waitFor();
    await press(page, "Save Product");
    await savedNow(page);
  }
  // Set back before the reload, so that the check which follows can find both products.
  databases.openFoodFacts = (gtin) => PRODUCTS[gtin];
  await page.reload();
  await openScan(page);
  await press(page, "Open saved products");
  await page.getByLabel("Select all").check();
  await press(page, "Stock Products (2)");
  await press(page, "Open Tastic Basmati Rice");
  await press(page, "Stock Product");
  await press(page, "Open Barilla Penne");
  // The rice was stocked with one press, but the pasta's size isn't in the database and has to be
  // typed first.
  await page.getByLabel("Amount per package").fill("500");
  await press(page, "Continue to Stock Product");
  await press(page, "Stock Product");
  // A count is taken at once, so it is polled until both products are marked as stocked.
  await expect.poll(() => page.getByText("Stocked").count()).toBe(2);
  expect(page.scriptErrors).toEqual([]);
});
