/*
 * Reaches the device setup wizard and the sync screen for the guide's pictures. The wizard entries
 * ask for a new kitchen and go through openSetup, or through openUses for the later step about the
 * device's uses. The sync entries go through openDevices, and the first of them also has
 * nameAndShare as its prepare step, which names the device in a page of its own and then shares
 * the kitchen. Each open returns the parts of the screen that matter.
 */
import type { BrowserContext, Page } from "playwright-core";
import type { RunningApp } from "../../journeys/support/app";
import { button, type HelpPicture, openScreen } from "./picture";
import { shareKitchen } from "./shareKitchen";

const openDevices = async (page: Page) => {
  await openScreen(page, "Account & Connections");
  await button(page, "Manage Devices & Sync").click();
};
/**
 * Of nested cards with this text, last() gives the innermost, which comes last in the document.
 */
const card = (page: Page, text: string) => page.locator(".pv-section-card", { hasText: text }).last();

const option = (page: Page, name: string) => page.locator("label", { hasText: name });

async function openSetup(page: Page) {
  await openScreen(page, "Account & Connections");
  await button(page, "Run Device Setup").click();
}

async function openUses(page: Page) {
  await openSetup(page);
  await button(page, "Click here to start").click();
  await button(page, "Continue").click();
  // The step after this one is reached by a Continue button as well, so the heading is what tells
  // that the click has worked.
  await page.getByRole("heading", { name: "What will this device be used for?" }).waitFor();
}

/** The household is called after its first device. */
async function nameAndShare(context: BrowserContext, app: RunningApp): Promise<void> {
  // Pages of one context share their storage, so what is saved here is still there for pages
  // opened later.
  const page = await context.newPage();
  await page.goto(app.url);
  await openDevices(page);
  await page.getByLabel("Device Name").fill("Kitchen");
  await page.getByLabel("Device Name").press("Enter");
  // Closing the page before this message shows could cut the saving short.
  await page.getByText("Device name saved on this device.").waitFor();
  await page.close();
  await shareKitchen(context, app);
}

export const installSyncPictures: readonly HelpPicture[] = [
  {
    src: "/help/10-setup-wizard-welcome.png",
    kitchen: "new",
    async open(page) {
      await openSetup(page);
      return [page.getByRole("heading", { name: "Welcome to Provendi!" }), button(page, "Not now")];
    },
    controls: (page) => [button(page, "Click here to start"), button(page, "Not now")],
  },
  {
    src: "/help/10-setup-wizard-device.png",
    kitchen: "new",
    async open(page) {
      await openUses(page);
      return [option(page, "Use for everything"), option(page, "Shopping")];
    },
    controls: (page) => [
      page.getByRole("checkbox", { name: /^Use for everything/ }),
      page.getByRole("checkbox", { name: /^Shopping/ }),
    ],
  },
  {
    src: "/help/10-setup-wizard-opening.png",
    kitchen: "new",
    async open(page) {
      await openUses(page);
      return [page.getByText("Open Provendi on"), button(page, "Continue")];
    },
    controls: (page) => [page.getByLabel("Open Provendi on"), button(page, "Continue")],
  },
  {
    src: "/help/10-devices-sync.png",
    prepare: nameAndShare,
    async open(page) {
      await openDevices(page);
      await button(page, "Sync now").click();
      // The click waits for the message to appear and then clears it, so that it can't cover the
      // card.
      await button(page, "Dismiss message").click();
      return card(page, "Changes Waiting to Sync");
    },
    controls: (page) => [
      button(page, "Sync now"),
      page.getByText("Changes Waiting to Sync"),
      page.getByText("Automatic Sharing"),
      button(page, "Unlink"),
    ],
  },
  {
    src: "/help/10-devices-sync-household-pairing.png",
    async open(page) {
      await openDevices(page);
      await page.getByLabel("Provendi Setup").selectOption("Shared household");
      await button(page, "Dismiss message").click();
      return card(page, "Household Pairing");
    },
    controls: (page) => [
      page.getByLabel("Provendi Setup"),
      button(page, "Create household"),
      page.getByLabel("Household pairing code"),
      button(page, "Join"),
    ],
  },
];
