/*
 * Drives the running app through two till slips journeys, from a typed receipt to the recorded
 * price history. typeSlip uploads a photo and replaces its reading with given text, stockAll
 * confirms and stocks the items, and listPrices reads the history back. These must run in that
 * order on one page, because stockAll starts from the pairing form that typeSlip leaves open. Both
 * tests share one app, but each opens households of its own, so no records pass between them.
 */
import type { Page } from "playwright-core";
import sharp from "sharp";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { openDevices } from "./support/start";

let app: RunningApp;
beforeAll(async () => {
  // On plain "localhost" the app has no offline worker, so a fresh profile doesn't fetch the whole
  // build.
  app = await startApp({ host: "localhost" });
});
// The app stays undefined when startApp fails, and the optional call then keeps that first error
// the only one.
afterAll(() => app?.close());

/**
 * Several buttons can match one name, and the last is taken. Clicks, not taps, because the desktop
 * profile has no touch.
 */
const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole("button", { name, exact: typeof name === "string" })
    .last()
    .click();
const look = async (page: Page, name: string) => {
  if (process.env.LOOK) await page.screenshot({ path: `${process.env.LOOK}/${name}.png` });
};

/** Photographs a slip, and types what it says. */
async function typeSlip(page: Page, text: string): Promise<void> {
  await page.goto(`${app.url}?screen=shop`);
  await press(page, "Purchased");
  // The wait begins before the press, or the chooser could open unheard.
  const chooser = page.waitForEvent("filechooser");
  await press(page, "From photo");
  // The red channel follows the length of the text, so slips of 74, 27 and 40 characters give
  // different pictures. It holds at most 255.
  const background = { r: text.length, g: 250, b: 240 };
  const buffer = await sharp({ create: { width: 900, height: 1200, channels: 3, background } })
    .jpeg()
    .toBuffer();
  await (await chooser).setFiles({ name: "slip.jpg", mimeType: "image/jpeg", buffer });
  await page.getByText("Section 1 ready").waitFor();
  await press(page, "Finish till slip");
  await press(page, "Fill out manually");
  await page.getByLabel("Receipt text").fill(text);
  await press(page, "Apply text changes");
  await page.getByLabel("Item 1", { exact: true }).waitFor();
}

async function stockAll(page: Page, count: number): Promise<void> {
  await page.getByLabel("I checked these item").check();
  await press(page, "Confirm item and price pairings");
  // Waiting for the item's own number keeps a second press from landing on the item before it.
  for (let at = 1; at <= count; at += 1) {
    await page.getByText(`Receipt item ${at} of ${count}`).waitFor();
    await press(page, "Stock this item");
  }
  await page.getByText("Select Finish till slip").waitFor();
}

async function listPrices(page: Page): Promise<readonly string[]> {
  await page.goto(app.url);
  await press(page, "Open menu");
  await press(page, "Prices & Costs");
  // allInnerTexts doesn't wait and would return an empty list from a page still loading.
  await page.locator(".pv-price-row").first().waitFor();
  return page.locator(".pv-price-row").allInnerTexts();
}

test("a new household's first slip says what it counts in, and brings its prices for all of its devices", async () => {
  // Two profiles with separate storage stand for two devices. Pages opened later in the same
  // profile share what it stores.
  const [kitchen, pocket] = await Promise.all([app.newHousehold("desktop"), app.newHousehold("phone")]);
  const home = await openDevices(kitchen, app.url);
  await press(home, "Create household");
  await press(home, "New code");
  const code = await home.locator("strong.pv-code").innerText();
  const away = await openDevices(pocket, app.url);
  await away.getByLabel("Household pairing code").fill(code);
  await press(away, "Join");
  await press(away, "Join Household");
  await away.getByText("completed its first synchronization").waitFor();

  const phone = await pocket.newPage();
  await typeSlip(phone, "Lidl\n14/11/2025\nGreek yogurt 500g £1.99\nBasmati rice 1kg £2.25\nTotal £4.24");
  await look(phone, "money-1-pairs");
  await stockAll(phone, 2);
  await look(phone, "money-2-end");
  // Even with £ printed on the slip, its prices stay out of the history until the press below.
  await phone.getByText("The prices of this slip were left out").waitFor();
  await press(phone, "Record these and future prices");
  await phone.getByText("2 prices recorded.").waitFor();
  await look(phone, "money-3-recorded");
  const prices = await listPrices(phone);
  await look(phone, "money-4-history");
  // Only the first £ amount of a row counts, and sorting makes the order of the rows irrelevant.
  expect(prices.map((price) => /£\d\.\d\d/.exec(price)?.[0]).toSorted()).toEqual(["£1.99", "£2.25"]);
  for (const price of prices) expect(price).toContain("Nov 14, 2025");

  // The phone's profile goes first, so that its news is with the household before the kitchen's
  // profile asks.
  for (const page of [away, home]) {
    await press(page, "Sync now");
    await page.getByText("Household synchronization completed.").waitFor();
  }
  const desk = await kitchen.newPage();
  await typeSlip(desk, "Butter 250g 2.49\nTotal 2.49");
  await stockAll(desk, 1);
  // count() doesn't wait, but stockAll has already seen the end of the slip, where the notice
  // would stand.
  expect(await desk.getByText("were left out").count()).toBe(0);
  // The slip printed a bare 2.49, so the pound sign can only come from what the household learned
  // on the phone.
  expect((await listPrices(desk)).join("\n")).toContain("£2.49");
});

test("a slip that prints no currency asks for it, and tells at its end when nobody has chosen one", async () => {
  const page = await (await app.newHousehold("phone")).newPage();
  await typeSlip(page, "Butter 250g 2.49\nMilk 2L 1.45\nTotal 3.94");
  const currency = page.getByRole("combobox", { name: "Currency" });
  expect(await currency.inputValue()).toBe("");
  await look(page, "money-5-open");
  await stockAll(page, 2);
  await page.getByText("its currency isn’t known").waitFor();
  await look(page, "money-6-end");
  await press(page, "Record these and future prices");
  // The correction form opens with the printed amounts. Emptying the one for milk leaves a single
  // price to record.
  expect(await page.getByLabel("Total paid for Butter").inputValue()).toBe("2.49");
  await page.getByLabel("Total paid for Milk").fill("");
  // Saving without a currency must be refused and keep the form open, so that the same corrections
  // can be saved once EUR is chosen.
  await press(page, "Save Corrections");
  await page.getByText("Choose the currency of these prices.").waitFor();
  await look(page, "money-7-correct");
  await currency.selectOption("EUR");
  await press(page, "Save Corrections");
  await page.getByText("1 price recorded.").waitFor();
  // What was emptied isn't offered again as it was printed.
  await page.getByText("1 price on this slip couldn’t be read for certain.").waitFor();
  expect((await listPrices(page)).join("\n")).toContain("€2.49");
});
