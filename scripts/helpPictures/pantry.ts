/*
 * Walks through the pantry, the Kitchen Manager, an ingredient's card and the product scanner for
 * the guide's pictures. Small helpers open these places, some of them returning the dialog, and
 * the entries add their own clicks and values. The helpers cardOf and rowOf turn a control into
 * the card or row around it. Locators are looked up only when used, so controls sees the page as
 * open has left it. Some entries stop before saving, while others change the kitchen by adding a
 * pantry or a saved scan.
 */
import type { Locator, Page } from "playwright-core";
import { choosePhoto, photographBarcode } from "./photos";
import { button, type HelpPicture, openScreen } from "./picture";

/**
 * The name matches any part of a dialog's name, in capitals or not, so Scan would also fit a
 * longer name that contains it.
 */
const dialog = (page: Page, name: string) => page.getByRole("dialog", { name });
/** The card or the row with this in it. */
const cardOf = (part: Locator) => part.page().locator(".pv-section-card", { has: part }).last();
/**
 * The part has to be a locator made from the page. A row looks for it among its own contents, so
 * one that starts at the dialog around the row would find nothing.
 */
const rowOf = (part: Locator) => part.page().getByRole("listitem").filter({ has: part });

/** A line with its value. */
const factOf = (label: Locator) => label.locator("..");
const loadList = (page: Page) => cardOf(button(page, "Load pantries"));

/**
 * The button's name only has to begin with Spaghetti, so more may follow it. The result is the
 * dialog's locator, which lets callers search there without catching equal buttons on the screen
 * behind it.
 */
async function openSpaghetti(page: Page): Promise<Locator> {
  await openScreen(page, "Pantry");
  await page.getByRole("button", { name: /^Spaghetti/ }).click();
  return dialog(page, "Spaghetti");
}

/**
 * Starts from the page as it is, without openScreen, so the Kitchen Manager button must be within
 * reach. The task is the label or value of an option, and selectOption fails in the end if there
 * is none like it.
 */
async function openManager(page: Page, task: string): Promise<Locator> {
  await button(page, "Kitchen Manager").click();
  await page.getByRole("combobox", { name: "Pantries and ingredients task", exact: true }).selectOption(task);
  return dialog(page, "Kitchen Manager");
}

/**
 * Shows whatever scans are waiting and adds none. Callers that go on to process a product need one
 * there already.
 */
async function openInbox(page: Page): Promise<void> {
  await page.getByRole("button", { name: /Show device status\.$/ }).click();
  await button(page, "Scanned Product Inbox").click();
}

/** A package that the product databases know, and the kitchen doesn't. */
async function scanChickpeas(page: Page): Promise<void> {
  // Goes as far as the found product and saves nothing. Without the wait at the end, callers could
  // look for the product's details before the search has answered.
  await openScreen(page, "Pantry");
  await button(page, "Scan").click();
  await choosePhoto(page, button(page, "From photo"), await photographBarcode("9521234500070"));
  await page.getByText("Product found").waitFor();
}

export const pantryPictures: readonly HelpPicture[] = [
  // The start screen shows it as well.
  {
    src: "/help/02-pantry.png",
    scale: 1,
    open: (page) => openScreen(page, "Pantry"),
    controls: (page) => [
      page.getByRole("button", { name: /^Show all/ }),
      page.getByRole("button", { name: /Viewing/ }),
      button(page, "Card view"),
      page.getByRole("button", { name: /^Hide/ }),
      page.getByPlaceholder("Search pantry"),
      page.getByRole("button", { name: /^Enough/ }),
      page.getByRole("combobox", { name: "Category", exact: true }),
      button(page, "Scan"),
      page.getByRole("button", { name: /^Apple/ }),
    ],
  },
  {
    src: "/help/02-pantry-profiles.png",
    // Create Pantry is really clicked here, so the list has the new pantry in it. The message and
    // the viewer are closed afterwards, to leave the card with the list in the clear.
    async open(page) {
      await openScreen(page, "Pantry");
      await button(page, "New Pantry").click();
      await page.getByLabel("New pantry name", { exact: true }).fill("Baking cupboard");
      await button(page, "Create Pantry").click();
      await button(page, "Dismiss message").click();
      await button(page, "Close viewer").click();
      return loadList(page);
    },
    // The checkbox with nth(2) is the third one, as nth counts from 0.
    controls: (page) => [
      button(loadList(page), "Freezer"),
      page.getByRole("checkbox", { name: /^Load pantry/ }).nth(2),
      page.getByText("Costing on"),
      page.getByRole("button", { name: /^Delete pantry/ }),
    ],
  },
  {
    src: "/help/02-pantry-organize-list.png",
    async open(page) {
      await openScreen(page, "Pantry");
      await button(page, "List view").click();
      await button(page, "Organize").click();
      await page.getByRole("combobox", { name: "Pantry destination", exact: true }).selectOption("Freezer");
      // Counted from 0, these two clicks go to the second and the sixth box whose names begin with
      // Select. Add selected is left alone, so the ingredients are only marked.
      await page
        .getByRole("checkbox", { name: /^Select/ })
        .nth(1)
        .click();
      await page
        .getByRole("checkbox", { name: /^Select/ })
        .nth(5)
        .click();
      return [page.getByRole("combobox", { name: "Pantry destination" }), button(page, "Add selected")];
    },
    controls: (page) => [
      page.getByRole("combobox", { name: "Pantry destination", exact: true }),
      page.getByRole("checkbox", { name: /^Select/ }).nth(1),
      button(page, "Add selected"),
    ],
  },
  {
    src: "/help/03-pantry-manager.png",
    async open(page) {
      // The dialog's locator is not returned, so this entry names no part of the screen.
      await openManager(page, "Stock Control");
    },
  },
  {
    src: "/help/03-pantry-manager-stock-control.png",
    async open(page) {
      const manager = await openManager(page, "Stock Control");
      await button(manager, "Butter").click();
      await manager.getByRole("spinbutton").fill("2");
      // The button comes from the page and not from manager, as rowOf needs it. The 2 is only
      // typed in, and Save is not clicked.
      return rowOf(button(page, "Butter"));
    },
    controls: (page) => [
      button(page, "Butter"),
      page.getByRole("group", { name: /^Adjustment direction/ }),
      dialog(page, "Kitchen Manager").getByRole("spinbutton"),
      button(page, "Save"),
    ],
  },
  {
    src: "/help/03-pantry-manager-cost-pricing.png",
    async open(page) {
      const manager = await openManager(page, "Cost & Pricing");
      await button(manager, "Butter").click();
      return rowOf(button(page, "Butter"));
    },
    controls: (page) => [
      page.getByLabel(/^Product price for/),
      page.getByLabel(/^Product size for/),
      page.getByRole("combobox", { name: "Shop (optional)", exact: true }),
      button(page, "Record Confirmed Price"),
    ],
  },
  {
    src: "/help/03-pantry-manager-recipe-ingredients.png",
    async open(page) {
      const manager = await openManager(page, "Add New Recipe by Ingredient");
      // Two ingredients are chosen, so that there is a selection to search with and to clear.
      await button(manager, "Beef Mince").click();
      await button(manager, "Carrot").click();
      return cardOf(page.getByRole("heading", { name: "Add New Recipe by Ingredient", exact: true }));
    },
    controls: (page) => [
      page.getByRole("button", { name: /from recipe search$/ }).first(),
      button(page, "Connect OpenRouter"),
      button(page, "Clear Selection"),
    ],
  },
  {
    src: "/help/03-ingredient-card-details.png",
    async open(page) {
      const card = await openSpaghetti(page);
      // Searched within the card, since the pantry behind it may show the same words.
      return [card.getByText("In Stock:"), button(card, "Saved Products"), card.getByText("Saved in")];
    },
    controls: (page) => [
      button(page, "Edit").first(),
      button(page, "Saved Products"),
      factOf(page.getByText("Minimum stock")),
      factOf(page.getByText("Saved in")),
    ],
  },
  {
    src: "/help/03-ingredient-card-price-history.png",
    async open(page) {
      await openSpaghetti(page);
      return cardOf(page.getByRole("heading", { name: "Price History", exact: true }));
    },
    controls: (page) => [
      factOf(page.getByText("Latest shop")),
      factOf(page.getByText("Price movement")),
      factOf(page.getByText("Best recorded")),
      page.getByText(/^Recent purchases/),
    ],
  },
  {
    src: "/help/03-ingredient-card-edit.png",
    async open(page) {
      // openSpaghetti gives a promise, so it is awaited before button can search in the dialog.
      // The form is then found as a dialog of its own, under another name.
      await button(await openSpaghetti(page), "Edit")
        .first()
        .click();
      const form = dialog(page, "Edit Pantry Ingredient");
      return [
        form.getByRole("heading", { name: "Stock", exact: true }),
        form.getByRole("combobox", { name: "Brand / product", exact: true }),
      ];
    },
    controls: (page) => [
      page.getByRole("spinbutton", { name: /^Total ingredient stock/ }),
      page.getByLabel("Stock save summary"),
      page.getByRole("button", { name: /^Dates of/ }).first(),
      page.getByRole("button", { name: /^Mark opened/ }).first(),
      page.getByRole("combobox", { name: "Brand / product", exact: true }),
    ],
  },
  {
    src: "/help/03-create-pantry.png",
    // Fills in the form but doesn't click Create Pantry, unlike the entry for the pantry profiles,
    // which uses the same name.
    async open(page) {
      const manager = await openManager(page, "Create New Pantry");
      await button(manager, "Butter").click();
      await button(manager, "Spaghetti").click();
      await manager.getByLabel("New pantry name", { exact: true }).fill("Baking cupboard");
      return cardOf(page.getByRole("heading", { name: "Create New Pantry", exact: true }));
    },
    controls: (page) => [page.getByLabel("New pantry name", { exact: true }), button(page, "Create Pantry")],
  },
  {
    src: "/help/03-saved-products.png",
    async open(page) {
      await button(await openSpaghetti(page), "Saved Products").click();
      return dialog(page, "Saved Products");
    },
    controls: (page) => [
      button(page, "Edit Product"),
      page.getByRole("checkbox", { name: /^Select/ }).last(),
      button(page, "Delete selected"),
    ],
  },
  {
    src: "/help/03-unified-product-scan.png",
    async open(page) {
      await openScreen(page, "Pantry");
      await button(page, "Scan").click();
      return [button(page, "From photo"), page.getByRole("tablist", { name: "Scan type" })];
    },
    controls: (page) => [
      button(page, "Scan barcode"),
      button(page, "From photo"),
      button(page, "No barcode — add front photo"),
      page.getByRole("tab", { name: "Product" }),
    ],
  },
  {
    src: "/help/03-scanned-products-inbox.png",
    async open(page) {
      // The product has to be saved and the Scan dialog closed before the inbox is opened, so that
      // there is something waiting in it. The message about the saved product shows when it is
      // time to close.
      await scanChickpeas(page);
      await button(page, "Save Product for later").click();
      await page.getByText(/^Product saved/).waitFor();
      await dialog(page, "Scan")
        .getByRole("button", { name: /^Close/ })
        .click();
      await openInbox(page);
      return [page.getByRole("heading", { name: "Saved scans" }), button(page, "Back to Product Review")];
    },
    controls: (page) => [
      button(page, "Process product"),
      button(page, "Process till slip"),
      page.getByLabel("Packages", { exact: true }),
      page.getByRole("combobox", { name: "Pantry", exact: true }),
      button(page, "Add to Pantry"),
    ],
  },
  {
    src: "/help/03-scanned-product-review.png",
    async open(page) {
      await openInbox(page);
      await button(page, "Process Product").click();
      const form = dialog(page, "Check Product Scan");
      return [
        form.getByLabel("Product name", { exact: true }),
        form.getByRole("combobox", { name: "Match ingredient", exact: true }),
      ];
    },
    controls: (page) => [
      page.getByLabel("Package size", { exact: true }),
      page.getByRole("combobox", { name: "Package unit", exact: true }),
      page.getByLabel("Number of packages", { exact: true }),
      page.getByRole("combobox", { name: "Match ingredient", exact: true }),
    ],
  },
  {
    src: "/help/03-scanned-product-mil-destination.png",
    // Goes one step past the choice of Process Product: Create in Pantry brings up the
    // destinations, which are returned together with the Fridge box.
    async open(page) {
      await openInbox(page);
      await button(page, "Process Product").click();
      await button(page, "Create in Pantry").click();
      return [
        page.getByRole("group", { name: "Choose the ingredient destination" }),
        page.getByRole("checkbox", { name: "Fridge" }),
      ];
    },
    controls: (page) => [
      button(page, "Match from All ingredients"),
      button(page, "Create in Pantry"),
      page.getByLabel("Custom ingredient name", { exact: true }),
    ],
  },
  {
    src: "/help/03-phone-scan-to-my-pantry.jpg",
    // Ends at the found product, before any saving, while its number of packages and dates can
    // still be changed.
    async open(page) {
      await scanChickpeas(page);
      return [page.getByText("Number of packages"), page.getByText("Pantry ingredient:"), button(page, "Dates")];
    },
    controls: (page) => [
      page.getByLabel("Number of packages", { exact: true }),
      button(page, "Change pantry ingredient"),
      button(page, "Change package size"),
      page.getByRole("combobox", { name: "Pantry", exact: true }),
      button(page, "Dates"),
    ],
  },
];
