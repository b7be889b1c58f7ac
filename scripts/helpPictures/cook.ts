/*
 * Describes how to reach each cooking screen that the guide pictures. The open step mostly goes
 * through cook, or through cookByVoice when voice commands have to be switched on first, and one
 * entry goes straight to the cook settings. Afterwards open returns the parts of the screen that
 * matter, or nothing. The controls, where given, are separate locators, looked up in the page as
 * open has left it.
 */
import type { Page } from "playwright-core";
import { button, type HelpPicture, openScreen } from "./picture";

/**
 * Ends only when the Timer card is visible, so callers can go on in the cooking screen at once.
 * More than one button may fit the pattern, and first() takes the top one, since a click on
 * several matches throws.
 */
async function cook(page: Page, recipe: RegExp): Promise<void> {
  await openScreen(page, "Recipes");
  await page.getByRole("button", { name: recipe }).first().click();
  await button(page.getByRole("dialog"), "Cook").click();
  await card(page, "Timer").waitFor();
}

/** Switches voice commands on first. */
async function cookByVoice(page: Page, recipe: RegExp): Promise<void> {
  await openCookSettings(page);
  await page.getByRole("checkbox", { name: "Hands-Free Voice Commands" }).check();
  // The settings are closed again before cook starts from the Recipes screen.
  await button(page, "Close viewer").click();
  await cook(page, recipe);
}

async function openCookSettings(page: Page): Promise<void> {
  await openScreen(page, "Settings");
  // Searched within the Settings navigation, because the pattern also fits any other button whose
  // name begins with Cook.
  await page.getByRole("navigation", { name: "Settings" }).getByRole("button", { name: /^Cook/ }).click();
}

/**
 * If cards lie inside each other, the outer one holds the heading too. It comes earlier in the
 * document, so last() gives the inner one.
 */
const card = (page: Page, title: string) =>
  page.locator(".pv-section-card", { has: page.getByRole("heading", { name: title, exact: true }) }).last();
const dialog = (page: Page) => page.getByRole("dialog").last();

const CURRY = /^Lentil and tomato curry/;
const PANCAKES = /^Buttermilk pancakes/;

export const cookPictures: readonly HelpPicture[] = [
  // The start screen shows it as well.
  {
    src: "/help/06-cook.png",
    scale: 1,
    open: (page) => cook(page, CURRY),
    controls: (page) => [
      button(page, "Return to previous screen from Cook"),
      page.getByLabel("Servings"),
      button(page, "All ingredients"),
      button(page, "Previous Step"),
      button(page, "Next Step"),
    ],
  },
  {
    src: "/help/06-cook-all-ingredients.png",
    async open(page) {
      await cook(page, PANCAKES);
      await button(page, "All ingredients").click();
      return dialog(page);
    },
  },
  {
    src: "/help/06-cook-stock-to-deduct.png",
    async open(page) {
      await cook(page, PANCAKES);
      await button(page, "Made This").click();
      return [
        page.getByRole("heading", { name: "Insufficient Pantry stock" }),
        button(page, "Cancel"),
        dialog(page).locator("li").first(),
      ];
    },
    controls: (page) => [
      page.getByRole("heading", { name: "Insufficient Pantry stock" }),
      page.getByRole("heading", { name: "Stock to deduct" }),
      button(page, "Cancel"),
      button(page, "Finish with available stock"),
    ],
  },
  {
    src: "/help/06-cook-voice.png",
    async open(page) {
      await cookByVoice(page, CURRY);
      return card(page, "Voice");
    },
    controls: (page) => [
      button(page, "Voice command list"),
      button(page, "Listen"),
      button(page, "Read Step"),
      button(page, "Full Recipe"),
      button(page, "Repeat Last"),
    ],
  },
  {
    src: "/help/06-cook-voice-commands.png",
    async open(page) {
      await cook(page, CURRY);
      await button(page, "Voice command list").click();
      // The text filter matches any part of a line, so Read Step can occur in more than one, and
      // the first is enough.
      const row = dialog(page).getByRole("listitem").filter({ hasText: "Read Step" });
      return [page.getByRole("heading", { name: "Voice Commands" }), row.first()];
    },
  },
  {
    src: "/help/09-settings-cook-commands.png",
    async open(page) {
      await openCookSettings(page);
      await button(page, "Edit").click();
      // This command may lie below the visible part of the list, so it is scrolled into view
      // before it is returned.
      const last = page.getByLabel(/^Silence Alarm/);
      await last.scrollIntoViewIfNeeded();
      return [dialog(page).getByText("Pause / Stop Timer", { exact: true }), last, button(page, "Save")];
    },
    controls: (page) => [page.getByLabel(/^Pause .* Stop Timer/), button(page, "Defaults"), button(page, "Save")],
  },
  {
    src: "/help/06-cook-tools.png",
    async open(page) {
      await cook(page, CURRY);
      await page.getByLabel("Minutes").fill("0");
      await page.getByLabel("Seconds").fill("45");
      return card(page, "Timer");
    },
    controls: (page) => [
      page.getByLabel("Minutes"),
      page.getByLabel("Seconds"),
      button(page, "Start timer"),
      button(page, "Reset timer"),
    ],
  },
  {
    src: "/help/06-cook-recipe-tools.png",
    async open(page) {
      await cook(page, CURRY);
      return card(page, "Recipe");
    },
    controls: (page) => [button(page, "Ingredients"), button(page, "Steps / Method"), button(page, "Chef Notes")],
  },
];
