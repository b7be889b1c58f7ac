import type { Locator, Page } from "playwright-core";
import { confirmedTrip } from "../../src/receipts/earlier/testing";
import { STORAGE_KEYS } from "../../src/storage/keys";
import { writeStoredValue } from "../../src/storage/storedValues";
import { choosePhoto, photographPaper } from "./photos";
import { button, type HelpPicture, openScreen } from "./picture";

const dialog = (page: Page) => page.getByRole("dialog").last();
const item = (page: Page) => page.getByRole("region", { name: "Current receipt item" });

async function openTrips(page: Page): Promise<void> {
  await openScreen(page, "Shop");
  await page.getByRole("button", { name: /shopping trips$/ }).click();
}

async function openTrip(page: Page, shop: RegExp): Promise<void> {
  await openTrips(page);
  await page.getByRole("button", { name: shop }).first().click();
}

async function openAddItem(page: Page): Promise<void> {
  await openScreen(page, "Shop");
  await button(page, "Add Item").click();
}

/** A card by its heading. */
const part = (page: Page, title: string): Locator =>
  dialog(page)
    .locator("section")
    .filter({ has: page.getByRole("heading", { name: title }) });

export const shopPictures: readonly HelpPicture[] = [
  {
    src: "/help/07-shop.png",
    async open(page) {
      await openScreen(page, "Shop");
      return [button(page, "Low Stock"), page.locator(".pv-shop-groups > *").first()];
    },
    controls: (page) => [
      button(page, "Add Item"),
      page.getByPlaceholder("Search shopping"),
      page.getByRole("checkbox", { name: /in trolley/ }).nth(1),
      page.getByRole("button", { name: /from shopping list/ }).first(),
    ],
  },
  {
    src: "/help/07-complete-shopping-trip.png",
    async open(page) {
      // Else the navigation lies over the button.
      await page.setViewportSize({ width: 390, height: 1200 });
      await openScreen(page, "Shop");
      return [page.locator(".pv-shop-groups > *").last(), button(page, "Purchased")];
    },
    controls: (page) => [
      page.getByRole("checkbox", { name: /in trolley/ }).last(),
      page.getByLabel("Select shop", { exact: true }),
      button(page, "Purchased"),
    ],
  },
  {
    src: "/help/07-add-shopping-items.png",
    async open(page) {
      await openAddItem(page);
      await page.getByLabel("Search food ingredients").fill("duck egg");
      return part(page, "Food ingredient");
    },
    controls: (page) => [
      page.getByLabel("Search food ingredients"),
      page.getByRole("list", { name: "Food ingredient matches" }).getByRole("button").first(),
      part(page, "Food ingredient").getByLabel("Quantity (optional)"),
    ],
  },
  {
    src: "/help/07-add-shopping-items-queue.png",
    async open(page) {
      await openAddItem(page);
      await page.getByLabel("Search food ingredients").fill("6 eggs");
      await page.keyboard.press("Enter");
      await page.keyboard.press("Enter");
      await page.getByLabel("Item name").fill("Candles");
      return [part(page, "Other item"), button(page, "Finish")];
    },
    controls: (page) => [
      part(page, "Other item").getByLabel("Item name"),
      part(page, "Other item").getByLabel("Quantity (optional)"),
      button(page, "Add Other Item"),
      page.getByRole("button", { name: /from items ready to add$/ }),
      button(page, "Finish"),
    ],
  },
  {
    src: "/help/07-received-till-slip-scans.png",
    async open(page) {
      await openScreen(page, "Shop");
      await button(page, "Purchased").click();
      return dialog(page);
    },
    controls: (page) => [
      page.getByRole("tab", { name: "Till slip" }),
      button(page, "Capture till-slip section"),
      button(page, "From photo"),
      button(page, "Saved products and scan history"),
    ],
  },
  {
    src: "/help/12-till-slip-review.png",
    async open(page) {
      await typeSlip(page, ["Bread 700 g 22.99", "Cream 250 ml 27.50", "Leeks 500 g 34.95", "TOTAL 85.44"]);
      return dialog(page);
    },
    controls: (page) => [
      page.getByLabel(/^Item\b/).first(),
      page.getByRole("button", { name: /^Delete item/ }).first(),
      page.getByRole("checkbox", { name: /^I checked these item and price pairings/ }),
      button(page, "Confirm item and price pairings"),
    ],
  },
  {
    src: "/help/07-auto-shopping-item.png",
    async open(page) {
      await openTrip(page, /Shopping in progress/);
      return [item(page), page.getByLabel("Pantry", { exact: true })];
    },
  },
  {
    src: "/help/07-finish-till-slip.png",
    async open(page) {
      await typeSlip(page, ["Bread 700 g 22.99", "TOTAL 22.99"]);
      await page.getByRole("checkbox", { name: /^I checked these item and price pairings/ }).check();
      await button(page, "Confirm item and price pairings").click();
      await button(page, "Stock this item").click();
      await button(page, "Finish till slip").waitFor();
      return dialog(page);
    },
  },
  {
    src: "/help/07-shop-trips.png",
    async open(page) {
      await openTrips(page);
      return page.locator(".pv-list-card").last();
    },
    controls: (page) => [
      page.getByLabel("Select all shown shopping trips"),
      button(page, "Delete selected"),
      page.getByRole("button", { name: /Shopping in progress/ }),
      page.getByRole("button", { name: /^Delete shopping trip/ }).last(),
    ],
  },
  {
    src: "/help/07-shopping-trip-actions.png",
    async open(page) {
      await openTrip(page, /^Green Grocer/);
      return dialog(page);
    },
    controls: (page) => [button(page, "Open receipt review"), button(page, "Delete"), button(page, "Correct Prices")],
  },
  {
    src: "/help/07-stock-pantry.png",
    kitchen: () => writeStoredValue(STORAGE_KEYS.shoppingHistory, [makeEarlierTrip()]),
    async open(page) {
      await openTrip(page, /^Harbour Foods/);
      await button(page, "Stock Pantry").click();
      await button(page, "Stock Later").waitFor();
      return dialog(page);
    },
    controls: (page) => [
      page.getByRole("button", { name: /^Skip/ }).first(),
      page.getByRole("button", { name: /^Match Ingredient/ }).first(),
      button(page, "Stock Later"),
      button(page, "Stock Pantry"),
    ],
  },
  {
    src: "/help/11-delivery-service-setup.png",
    async open(page) {
      await openScreen(page, "Settings");
      await page.getByRole("button", { name: /Shopping list preferences/ }).click();
      await button(page, "Manage").click();
      await page.getByLabel("Service name *").fill("Corner Shop");
      return dialog(page);
    },
    controls: (page) => [
      page.getByRole("combobox", { name: "Service" }),
      page.getByLabel("Service name *"),
      page.getByLabel("Delivery website link *"),
      button(page, "Next"),
    ],
  },
];

/** Photographs a till slip with these lines, and types what stands on it. */
async function typeSlip(page: Page, lines: readonly string[]): Promise<void> {
  await openScreen(page, "Shop");
  await button(page, "Purchased").click();
  await choosePhoto(page, button(page, "From photo"), await photographPaper("CORNER SHOP", lines));
  await button(page, "Finish till slip").click();
  await button(page, "Fill out manually").click();
  await page.getByLabel("Receipt text").fill(lines.join("\n"));
  await button(page, "Apply text changes").click();
  await page
    .getByLabel(/^Item\b/)
    .first()
    .waitFor();
}

/** A trip as an earlier version left it. */
function makeEarlierTrip(): unknown {
  const trip = JSON.stringify(confirmedTrip("earlier", { shopName: "Harbour Foods" }));
  return JSON.parse(
    trip
      .replaceAll("Sunlight", "Dish soap")
      .replaceAll("Auntie's secret sauce", "Apple chutney")
      .replaceAll("Blue thingies", "Rye crackers"),
  );
}
