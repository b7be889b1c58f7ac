/*
 * Leads till slips from photo, phone scan or typed lines through review to a confirmed trip, with
 * and without an AI account or a network. OpenRouter's answers come from one function that tells
 * requests apart by their text and model, so the readings, and where they disagree, are known
 * beforehand. The household starts with one unstocked trip, which is why trip counts begin at 1.
 * Most tests load or leave the page in the middle of a review to see what comes back. Counting the
 * recorded chat requests shows whether a slip was read again.
 */
import drawing from "bwip-js/node";
import type { Page } from "playwright-core";
import sharp from "sharp";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { type SlipRow, writeMappedSlip, writeSlip } from "../src/ai/reading/receipts/testing";
import { STORAGE_KEYS } from "../src/storage/keys";
import { writeStoredValue } from "../src/storage/storedValues";
import { type RunningApp, startApp } from "./support/app";
import { openKitchen } from "./support/kitchen";
import { type ChatRequest, type Outcome, startOpenRouter } from "./support/openRouter";
import { RECIPE_MODELS } from "./support/recipeModel";
import { buildOf, isServedBy } from "./support/workers";

// The installed app reviews the till slips of trips that an earlier version had saved.

let openRouter: Awaited<ReturnType<typeof startOpenRouter>>;
let app: RunningApp;
beforeAll(async () => {
  openRouter = await startOpenRouter();
  // The list of models has to be set before the app can ask for it.
  openRouter.models = RECIPE_MODELS;
  app = await startApp({ browserArgs: openRouter.browserArgs });
});
afterAll(async () => {
  await app.close();
  await openRouter.close();
});
beforeEach(() => {
  // One test replaces the answers with a recorder, so each begins with the usual ones again.
  openRouter.answer = read;
});

const TIME = "2026-11-02T10:00:00.000Z";
const FLOUR = "6001120000011";
/**
 * The prices add up to 25.99 + 89 + 30 = 144.99, the total that most models report below. The soap
 * isn't part of the saved trip, so the slip also has a row without a counterpart.
 */
const ROWS: readonly SlipRow[] = [
  { text: "CAKE FLOUR 1KG", food: "Cake flour", size: [1, "kg"], price: 25.99 },
  { text: "BIRTHDAY CAKE", count: 1, price: 89 },
  { text: "SUNLIGHT SOAP", count: 2, price: 30 },
];

/** The app's own readers also ask for foods, and for what a label shows. */
function read({ model, messages }: ChatRequest): string | Outcome {
  // The kind of request is recognised by words in its first text. The label and mapping requests
  // must be sorted out first, because the checks after them look only at the model.
  const text = messages[0]!.content[0]!.text!;
  // An empty object says that nothing was read from the label, so the test has to type the
  // product's name and size itself.
  if (text.includes("packageSize")) return "{}";
  if (text.includes('"mappings"')) return writeMappedSlip(ROWS);
  // Prose around an empty object is no usable reading. This is why 3 of 4 models count as ready.
  if (model.startsWith("x-ai/")) return "Here is your slip: {}";
  // One model disagrees on the total, which gives the comparison a value that is visibly different
  // when chosen.
  const total = model.startsWith("qwen/") ? 99 : 144.99;
  return JSON.stringify(writeSlip(ROWS, { total, shopName: "Old Mill" }));
}

/**
 * Text has to match the whole name, a pattern may match part of it. Where several buttons fit, the
 * last in the page is taken.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: typeof name === "string" }).last();
const press = (page: Page, name: string | RegExp) => button(page, name).tap();
const look = async (page: Page, name: string) => {
  if (process.env.LOOK) await page.screenshot({ path: `${process.env.LOOK}/${name}.png` });
};
/**
 * Counts chat requests of any kind since the start of the file's run, so only differences between
 * two counts mean anything.
 */
const countReadings = () => openRouter.requests.filter((request) => request.endsWith("/chat/completions")).length;

const trip = {
  id: "old",
  purchaseNumber: "SHOP-old",
  purchaseDateTime: TIME,
  shopName: "Old Mill",
  stockedToPantry: false,
  stockedDateTime: null,
  items: [
    { itemName: "Cake flour", automaticItemId: "old:0", buyQuantity: 1, unit: "kg", inventoryClass: "food" },
    { itemName: "Birthday cake", automaticItemId: "old:1", buyQuantity: 1, unit: "each", inventoryClass: "food" },
  ],
};

/**
 * The saved trip is written before the caller's own values, which may add to it. Without the
 * Android parameters the page opens as an ordinary web page, where slips can't be completed.
 */
async function openApp(fill: () => void = () => {}, isInApp = true): Promise<Page> {
  const context = await app.openHousehold("phone", () => {
    writeStoredValue(STORAGE_KEYS.shoppingHistory, [trip]);
    fill();
  });
  if (process.env.LOOK) context.setDefaultTimeout(15_000);
  const page = await context.newPage();
  await page.goto(isInApp ? `${app.url}?provendiAndroidVersion=1.0.0&provendiAndroidVersionCode=1` : app.url);
  return page;
}

async function openTrip(page: Page): Promise<void> {
  await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Shop" }).tap();
  const card = page.getByRole("button", { name: /(Expand|Collapse) shopping trips/ });
  await card.waitFor();
  // A tap on an open card would close it and hide the trip.
  if ((await card.getAttribute("aria-expanded")) === "false") await card.tap();
  await page.locator(".pv-trip-open", { hasText: "Old Mill" }).tap();
}

async function choose(page: Page, photo: Buffer): Promise<void> {
  // The wait begins before the tap and is deliberately not awaited yet; started afterwards, it
  // could miss the chooser.
  const chooser = page.waitForEvent("filechooser");
  await press(page, "From photo");
  await (await chooser).setFiles({ name: "photo.png", mimeType: "image/png", buffer: photo });
}

/**
 * A blank picture is enough, because the answers don't depend on what it shows. Different colours
 * make different files, so two sections aren't the same photo twice.
 */
const photograph = (colour: string) =>
  sharp({ create: { width: 600, height: 900, channels: 3, background: colour } })
    .png()
    .toBuffer();
/**
 * This picture is a genuine EAN-13 code, with a white margin around it so that the bars can be
 * told from the edge.
 */
const photographBarcode = () =>
  drawing.toBuffer({ bcid: "ean13", text: FLOUR, scale: 4, padding: 20, backgroundcolor: "ffffff" });

/**
 * The button's name goes on after the product, so only its beginning is compared.
 */
const details = (page: Page, name: string) => button(page, new RegExp(`^Details of ${name}`));

test("an earlier trip gets its slip across a sign-in, with prices, a label and its food in the pantry", async () => {
  const page = await openApp();
  await openTrip(page);
  await look(page, "slip-0-trip");
  await press(page, "Scan Till Slip");
  await choose(page, await photograph("#ffffff"));
  await page.getByText("Section 1 ready").waitFor();
  await choose(page, await photograph("#eeeeee"));
  await page.getByText("Section 2 ready").waitFor();
  await look(page, "slip-1-photos");
  await press(page, "Finish till slip");
  // Without an account no reading comes, and the slip is continued by hand.
  await page.getByText("No AI account is connected on this device.").waitFor();
  await press(page, "Add receipt line manually");
  await page.getByLabel("Line total of Cake flour").fill("26,5");
  await look(page, "slip-2-typed");

  // The sign-in leaves the page, and what was typed comes back.
  await page.getByText("Optional AI cross-check").tap();
  // This first press leads to the sign-in, since no account is connected; the same button asks the
  // models further down.
  await press(page, "Cross-check with AI");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await page.getByRole("dialog", { name: "Review Till Slip" }).waitFor();
  // The amount typed as 26,5 returns as 26.50, so it was understood as a number before the page
  // was left.
  expect(await page.getByLabel("Line total of Cake flour").inputValue()).toBe("26.50");
  // The marker for coming back must not stay in the address, where a later reload would meet it
  // again.
  expect(page.url()).not.toContain("resumeTillSlipAi");

  await page.getByText("Optional AI cross-check").tap();
  await page.getByText("AI models are ready to read every original till-slip photo").waitFor();
  await press(page, "Cross-check with AI");
  await page.getByText("3 AI image readings are ready below from 4 attempted endpoints.").waitFor();
  await look(page, "slip-3-answers");
  const asked = countReadings();
  await press(page, /^Use qwen.* Receipt total$/);
  await page.getByText("Receipt total: NAD 99.00").waitFor();
  await press(page, "Use original receipt draft Receipt total");
  // Taking the original draft again must undo the chosen 99.00, not add another total beside it.
  await page.getByText("Receipt total: NAD 99.00").waitFor({ state: "hidden" });

  // The same slip again: now it is read, and what the models said is there still.
  await press(page, "Back to Received Scans");
  await press(page, "Discard changes");
  await press(page, /^Review Till slip/);
  await page.getByText("Your AI account read the till slip.").waitFor();
  // From here on, this name is a count inside the test and hides the answering function of the
  // same name.
  const read = countReadings();
  // The rise shows that opening the slip with an account starts a reading of its own, apart from
  // the cross-check.
  expect(read).toBeGreaterThan(asked);
  await look(page, "slip-4-read");
  await page.getByText("Optional AI cross-check").tap();
  await page.getByText("Field-by-field receipt comparison").waitFor();
  await page.getByText("Optional AI cross-check").tap();

  await details(page, "CAKE FLOUR 1KG").tap();
  await press(page, "Scan or choose product label");
  await choose(page, await photographBarcode());
  // The label can be reviewed once the photo has been taken in; the button to remove it is the
  // sign of that.
  await button(page, "Remove photo 1").waitFor();
  await press(page, "Review label");
  const label = page.getByRole("dialog", { name: "Check Product Scan" });
  await label.getByLabel("Product name").fill("Snowflake Cake Flour");
  await label.getByLabel("Package size").fill("1");
  await label.getByLabel("Package unit").selectOption("kg");
  await look(page, "slip-5-label");
  await label.getByRole("button", { name: /^Save/ }).tap();
  await page.getByText("Product saved for Stock Pantry").waitFor();
  await look(page, "slip-6-labelled");

  await details(page, "BIRTHDAY CAKE").tap();
  // Cake and soap stay on the receipt without going to the pantry, so one food item is left to
  // stock.
  await page.getByLabel("Purchase type").selectOption("Receipt only");
  await details(page, "SUNLIGHT SOAP").tap();
  await page.getByLabel("Purchase type").selectOption("Receipt only");
  await look(page, "slip-7-checked");
  await press(page, "Confirm Receipt");
  const stock = page.getByRole("dialog", { name: "Stock Pantry" });
  await stock.waitFor();
  await look(page, "slip-8-stock");
  await stock.getByRole("button", { name: "Stock Pantry" }).tap();
  await page.getByText("1 food item(s) stocked.").waitFor();
  // One package of 1 kg, as typed on the label, is held as 1000.
  expect(Object.values(await (await openKitchen(page))("readHeld"))).toEqual([1000]);
  const prices = await page.evaluate((key) => localStorage.getItem(key), STORAGE_KEYS.ingredientPriceLedger);
  // The ledger has 25.99 as 2599. That is the price from the reading: the 26.50 typed earlier was
  // discarded.
  expect(prices).toContain("2599");
});

/**
 * What the phone recognised: amounts as text, with a comma in one place and a point in another,
 * and just one of the slip's three rows. The other two can later come only from the photos.
 */
const SENT = {
  shopName: "Old Mill",
  totalPrice: "144,99",
  currency: "NAD",
  rawText: "OLD MILL\nCAKE FLOUR 1KG 25.99",
  receiptLines: [{ productName: "CAKE FLOUR 1KG", lineTotal: "25.99", quantity: "1", unit: "kg" }],
};

test("a slip that a phone had sent says who has read what, and without its photos only its text goes out", async () => {
  const page = await openApp();
  const kitchen = await openKitchen(page);
  const photo = `data:image/png;base64,${(await photograph("#ffffff")).toString("base64")}`;
  await kitchen("receiveScan", "receipt", [photo], SENT);
  // The second scan refers to a photo that this device doesn't have, so its text is all there is
  // to review.
  await kitchen("receiveScan", "receipt", [photo], { ...SENT, shopName: "Lost Mill", nativeScanMediaId: "lost" });
  await page.reload();
  await openTrip(page);
  await press(page, "Scan Till Slip");
  await look(page, "sent-1-received");
  await press(page, /^Review Old Mill/);
  // Nobody can read its photos here.
  await page.getByText("Android-recognized details are shown as the fallback.").waitFor();
  await page.getByText("Recognition source for each draft field").tap();
  expect(await page.getByText("Android recognition").count()).toBeGreaterThan(3);
  await look(page, "sent-2-sources");
  expect(await page.getByLabel("Include CAKE FLOUR 1KG").isChecked()).toBe(true);

  // What is typed outlives the page, and the user finds an AI account elsewhere.
  await page.getByLabel("Receipt product name 1").fill("Flour for cakes");
  await page.getByText("Optional AI cross-check").tap();
  await page.getByText("Advanced manual fallback").tap();
  await press(page, "Use an AI website manually");
  // The answer is wrapped in a sentence, as a chat would give it, so the JSON must be found within
  // the text.
  const paste = async (answer: object) => {
    await page.getByLabel("Paste the complete JSON answer").fill(`Here you are: ${JSON.stringify(answer)}`);
    await press(page, "Add pasted answer");
  };
  // Leaves out one field to get an answer that is valid JSON but incomplete. It must be refused
  // with a reason, while the full one below is accepted.
  const { rawText: _text, ...short } = writeSlip(ROWS);
  await paste(short);
  await page.getByText("The model answer contained missing or unsupported till-slip fields.").waitFor();
  await paste(writeSlip(ROWS));
  await page.getByText("answer was recorded as a separate till-slip source.").waitFor();
  await button(page, /^Use ChatGPT.* Receipt total$/).waitFor();
  await look(page, "sent-3-pasted");
  await page.reload();
  await page.getByRole("dialog", { name: "Review Till Slip" }).waitFor();
  // The reload came with the review open and nothing saved, yet the typed name is still there.
  expect(await page.getByLabel("Receipt product name 1").inputValue()).toBe("Flour for cakes");

  await press(page, "Back to Received Scans");
  await press(page, "Discard changes");
  await press(page, /^Review Lost Mill/);
  await page.getByText("The till-slip image is unavailable on this device").waitFor();
  await page.getByText("Optional AI cross-check").tap();
  await page.getByText("no receipt photograph is available").waitFor();
  // Once more the first press only signs in. The section is closed after the return and has to be
  // opened again before the models can be asked.
  await press(page, "Cross-check with AI");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await page.getByText("Optional AI cross-check").tap();
  await page.getByText("ready for a clearly labelled legacy OCR-only review").waitFor();
  let sent: ChatRequest[] = [];
  // Keeps each request and then answers as usual, so that what left the device can be examined
  // without changing the course of the review.
  openRouter.answer = (request) => {
    sent = [...sent, request];
    return read(request);
  };
  await press(page, "Cross-check with AI");
  await page.getByText("3 OCR-only AI results are ready below.").waitFor();
  // No part of the messages may be an image. An empty list would pass this too, but the next line
  // fails if nothing was sent.
  expect(sent.flatMap(({ messages }) => messages[0]!.content).every(({ type }) => type === "text")).toBe(true);
  expect(JSON.stringify(sent[0])).toContain("OLD MILL");

  // With an account, the photos of the other one are read: once, however often it is opened.
  openRouter.answer = read;
  await press(page, "Back to Received Scans");
  await press(page, "Discard changes");
  await press(page, /^Review Old Mill/);
  await page.getByText("rows that only the photos show are added as unticked candidates").waitFor();
  // The row the phone recognised keeps its tick, while one known only from the photos waits for
  // the user to include it.
  expect(await page.getByLabel("Include CAKE FLOUR 1KG").isChecked()).toBe(true);
  expect(await page.getByLabel("Include BIRTHDAY CAKE").isChecked()).toBe(false);
  const asked = countReadings();
  // Nothing was changed since the reading, so this time there is no question about discarding.
  await press(page, "Back to Received Scans");
  await press(page, /^Review Old Mill/);
  await page.getByLabel("Include BIRTHDAY CAKE").waitFor();
  // Compared only after a row from the photos is showing again: it came from the stored reading,
  // without a new request.
  expect(countReadings()).toBe(asked);
});

/** An unfinished purchase can't go on, and is given up for a new one. */
async function beginAnew(): Promise<Page> {
  // The list says 400 g, which differs from the 0,65 kg weighed later, so the two can't be
  // confused.
  const row = { name: "Tomatoes", quantity: 400, unit: "g", checked: true, notes: "", inventoryClass: "food" };
  const page = await openApp(() => {
    writeStoredValue(STORAGE_KEYS.shoppingItems, [{ ...row, id: "tomatoes" }]);
    writeStoredValue(STORAGE_KEYS.savedShops, [{ id: "spar", name: "Spar", createdAt: TIME, updatedAt: TIME }]);
    writeStoredValue(STORAGE_KEYS.activeShopId, "spar");
    // The purchase names a shop that isn't among the saved ones and has a slip without lines, so
    // it can't be resumed. The active shop is a valid one, for the purchase that follows.
    writeStoredValue(STORAGE_KEYS.pendingShoppingPurchase, {
      schemaVersion: 1,
      shopId: "gone",
      shoppingItemIds: ["tomatoes"],
      startedAt: TIME,
      operationId: "earlier",
      confirmedTillSlip: { id: "slip", lines: [] },
    });
  });
  await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Shop" }).tap();
  await press(page, "Review discard option");
  await press(page, "Discard and Start Again");
  await page.getByRole("dialog", { name: "Scan Till Slip" }).waitFor();
  return page;
}

test("a discarded purchase leads to the slip of a new one, which is one trip once it is confirmed, also offline", async () => {
  const given = await beginAnew();
  await press(given, "Close dialog");
  await given.getByText("No purchase was saved and the Shopping list is unchanged.").waitFor();
  const before = await (await openKitchen(given))("readShopping");
  // The one trip is the earlier one that openApp stored; closing the slip has neither added
  // another nor emptied the list.
  expect([before.trips, before.list]).toEqual([1, ["Tomatoes"]]);

  const page = await beginAnew();
  // Once offline, the page can rely only on its worker, which must first be serving the same
  // build.
  await isServedBy(page, await buildOf(page));
  await page.context().setOffline(true);
  await choose(page, await photograph("#ffffff"));
  await page.getByText("Section 1 ready").waitFor();
  await press(page, "Finish till slip");
  await page.getByText("This device is offline.").waitFor();
  await press(page, "Add receipt line manually");
  await page.getByLabel("Line total of Tomatoes").fill("20");
  await page.getByLabel("Purchase type").selectOption("Receipt only");
  // With quantity and unit emptied, the slip no longer says how much was bought, and the weights
  // are asked for after confirming.
  await page.getByLabel("Quantity").fill("");
  await page.getByLabel("Unit", { exact: true }).fill("");
  await look(page, "begin-1-typed");
  await press(page, "Confirm Receipt");
  const weights = page.getByRole("dialog", { name: "Confirm Purchased Weights" });
  await weights.getByLabel("Actual amount bought: Tomatoes").fill("0,65");
  await weights.getByLabel("Unit: Tomatoes").selectOption("kg");
  await weights.getByRole("button", { name: "Continue" }).tap();
  await page.getByRole("dialog", { name: "Stock Pantry" }).waitFor();
  await look(page, "begin-2-stock");
  const after = await (await openKitchen(page))("readShopping");
  // The earlier trip and the new one make 2, although slip, weights and stock were separate steps.
  // The bought tomatoes have left the list.
  expect([after.trips, after.list]).toEqual([2, []]);
});

test("a slip whose purchase has changed while the page was away saves nothing, and says so", async () => {
  const page = await beginAnew();
  await choose(page, await photograph("#ffffff"));
  await page.getByText("Section 1 ready").waitFor();
  await press(page, "Finish till slip");
  await press(page, "Add receipt line manually");
  // A second page of the same context works on the same stored list while the slip is still under
  // review in the first.
  const other = await page.context().newPage();
  await other.goto(app.url);
  await other.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Shop" }).tap();
  await press(other, "Remove Tomatoes from shopping list");
  // The first press asks, this one confirms: being the last match, it is the button that was added
  // on top.
  await press(other, /^Remove/);
  // The item must be gone before the reload, or the first page could still find the purchase as it
  // was.
  await button(other, "Remove Tomatoes from shopping list").waitFor({ state: "hidden" });
  await page.reload();
  await page.getByText("The saved Android purchase no longer matches the active Shopping list.").waitFor();
  // Only the earlier trip is there; the mismatch has stopped the slip from being saved against a
  // changed list.
  expect((await (await openKitchen(page))("readShopping")).trips).toBe(1);
});

test("elsewhere a trip waits for the installed app, and says so to who comes back from a sign-in", async () => {
  const page = await openApp(undefined, false);
  await openTrip(page);
  await page.getByText("Finish on Android").waitFor();
  // Checked after "Finish on Android" has appeared, since a count taken earlier would be 0 simply
  // because nothing was drawn yet.
  expect(await button(page, "Scan Till Slip").count()).toBe(0);
  // Opens the address with the resume marker directly, to see that it ends in an explanation
  // instead of a review.
  await page.goto(`${app.url}?screen=shop&resumeTillSlipAi=1`);
  await page.getByText("Till-slip completion is available in the installed Android app.").waitFor();
});
