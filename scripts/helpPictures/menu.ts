/*
 * Brings up the menu and the screens behind it for the guide's pictures, from accounts, prices and
 * backup to settings and feedback. Entries call openScreen with a title and return the cards or
 * rows that matter, while those for one group of settings go on through openSettings. An open
 * without a result leaves just the state of the page. The controls are looked up afresh in that
 * page, so they depend on open having run first.
 */
import type { Locator, Page } from "playwright-core";
import { button, type HelpPicture, openScreen } from "./picture";

/**
 * Picks the group whose name fits the pattern and returns the locator of the dialog. It doesn't
 * wait for the dialog, as a locator is looked up only when it is used.
 */
async function openSettings(page: Page, group: RegExp): Promise<Locator> {
  await openScreen(page, "Settings");
  await settingsList(page).getByRole("button", { name: group }).click();
  return page.getByRole("dialog");
}

const settingsList = (page: Page) => page.getByRole("navigation", { name: "Settings" });
/**
 * The exact text keeps a setting from matching another whose name contains it.
 */
const row = (page: Page, name: string) =>
  page.locator(".pv-setting-row", { has: page.getByText(name, { exact: true }) });
/**
 * The title may be just a part of the heading here, in capitals or not. Of nested cards, last()
 * gives the innermost.
 */
const card = (page: Page, title: string) =>
  page.locator(".pv-section-card", { has: page.getByRole("heading", { name: title }) }).last();

export const menuPictures: readonly HelpPicture[] = [
  {
    src: "/help/08-menu.png",
    open: (page) => button(page, "Open menu").click(),
    controls: (page) => [
      button(page, "Camera setup"),
      button(page, "Account & Connections"),
      button(page, "Settings"),
      button(page, "Prices & Costs"),
      button(page, "Data & Backup"),
      button(page, "Help & User Guide"),
      button(page, "Close menu"),
    ],
  },
  {
    src: "/help/08-account-connections.png",
    async open(page) {
      await openScreen(page, "Account & Connections");
      return [card(page, "Connection Wizard"), page.getByRole("region", { name: "AI service connection" })];
    },
    controls: (page) => [
      button(page, "Start wizard"),
      page.getByRole("button", { name: "Gemini", exact: true }),
      page.getByRole("button", { name: "OpenRouter", exact: true }),
    ],
  },
  {
    src: "/help/08-account-privacy-security.png",
    async open(page) {
      await openScreen(page, "Account & Connections");
      return card(page, "Privacy & Security");
    },
    controls: (page) => [page.getByRole("link", { name: "Open Privacy & Security Policy" })],
  },
  {
    src: "/help/08-prices-costs.png",
    async open(page) {
      await openScreen(page, "Prices & Costs");
      // This entry returns nothing, so the wait is what makes sure that the costs are on the
      // screen when it ends.
      await card(page, "Cost Overview").waitFor();
    },
    controls: (page) => [
      button(page, "Edit Bulk Cost"),
      button(page, "Costing on"),
      page.getByText("Price coverage", { exact: true }),
    ],
  },
  {
    src: "/help/08-price-history.png",
    async open(page) {
      await openScreen(page, "Prices & Costs");
      // The search field, the heading and the first entry are all looked for inside this card, so
      // that a list elsewhere on the screen can't supply them.
      const history = card(page, "Price History");
      return [
        history.getByLabel("Search Price History ingredients"),
        history.getByRole("heading", { name: "Price History" }),
        history.getByRole("listitem").first(),
      ];
    },
    // From and To are matched exactly, since a label is otherwise found by any part of it, and
    // words this short easily occur in longer ones.
    controls: (page) => [
      page.getByLabel("Search Price History ingredients"),
      card(page, "Price History").getByLabel("Shop"),
      page.getByLabel("From", { exact: true }),
      page.getByLabel("To", { exact: true }),
      page.getByTitle("Delete price").first(),
    ],
  },
  {
    src: "/help/08-data-backup.png",
    async open(page) {
      await openScreen(page, "Data & Backup");
      return [card(page, "Full App Backup"), card(page, "Restore Full Backup")];
    },
    controls: (page) => [
      button(page, "Make Full Backup"),
      page.getByText("Choose backup file"),
      button(page, "Restore Verified Backup"),
    ],
  },
  {
    src: "/help/08-erase-device.png",
    async open(page) {
      await openScreen(page, "Data & Backup");
      const erase = page.locator("details", { has: page.getByRole("heading", { name: "Erase This Device" }) });
      // A click on the heading toggles the details element, whose contents stay hidden while it is
      // closed. The button that erases is not clicked.
      await erase.getByRole("heading").click();
      return erase;
    },
    controls: (page) => [button(page, "Erase This Device")],
  },
  {
    src: "/help/08-settings.png",
    async open(page) {
      await openScreen(page, "Settings");
      return settingsList(page);
    },
  },
  {
    src: "/help/09-settings-cook.png",
    // Drops the dialog's locator that openSettings resolves to, so this entry returns nothing,
    // while the next one picks two rows.
    open: (page) => openSettings(page, /^Cook/).then(() => undefined),
    // Alarm Sound is exact, as a longer label with these words could match too.
    controls: (page) => [
      page.getByRole("checkbox", { name: "Hands-Free Voice Commands" }),
      button(page, "Edit"),
      page.getByLabel("Spoken Recipe Voice"),
      button(page, "Test"),
      page.getByRole("checkbox", { name: "Audible Timer Alarm" }),
      page.getByLabel("Alarm Sound", { exact: true }),
    ],
  },
  {
    src: "/help/09-settings-cook-alarm.png",
    async open(page) {
      await openSettings(page, /^Cook/);
      return [row(page, "Alarm Repetitions"), row(page, "Preview Alarm Sound")];
    },
    controls: (page) => [
      page.getByLabel("Alarm Repetitions"),
      page.getByLabel("Seconds Between Alarms"),
      button(page, "Preview"),
    ],
  },
  {
    src: "/help/09-settings-shop-cleanup.png",
    async open(page) {
      await openSettings(page, /^Shop/);
      return [row(page, "Automatic Shopping Trip Cleanup"), row(page, "Maximum Completed Trips to Keep")];
    },
  },
  {
    src: "/help/08-feedback.png",
    async open(page) {
      await openScreen(page, "Feedback / Report a Problem");
      return [card(page, "Report Details"), button(page, "Download Copies")];
    },
    controls: (page) => [
      page.getByRole("group", { name: "Report type" }),
      page.getByLabel("Details", { exact: true }),
      page.getByRole("checkbox", { name: /^Include app version/ }),
      button(page, "Download Copies"),
    ],
  },
  {
    src: "/help/08-about.png",
    // Without the build below it, which is another one each time.
    async open(page) {
      await openScreen(page, "About Provendi");
      return card(page, "Provendi AI");
    },
    controls: (page) => [page.getByRole("link", { name: "Privacy & Security Policy" })],
  },
];
