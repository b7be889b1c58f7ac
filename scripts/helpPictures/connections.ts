import type { Locator, Page } from "playwright-core";
import { button, type HelpPicture, openScreen } from "./picture";

const aiService = (page: Page) => page.getByRole("region", { name: "AI service connection" });
const household = (page: Page) => page.getByRole("region", { name: "household connection controls" });
const dialog = (page: Page) => page.locator(".pv-dialog-panel");

async function openGeminiGuide(page: Page): Promise<Locator> {
  await openScreen(page, "account-connections");
  await aiService(page).getByRole("button", { name: "Gemini" }).click();
  await button(page, "Open Gemini guide").click();
  return dialog(page);
}

async function openGeminiPaste(page: Page): Promise<Locator> {
  await openGeminiGuide(page);
  await button(page, "I already copied my code").click();
  return dialog(page);
}

const pasteControls = (page: Page) => [
  page.getByRole("checkbox", { name: /^I allow Provendi/ }),
  page.getByLabel("Code from Google"),
  dialog(page).locator(".pv-dialog-footer .pv-action-button-primary"),
];

export const connectionsPictures: readonly HelpPicture[] = [
  {
    src: "/help/connections/account-overview.jpg",
    device: "desktop",
    async open(page) {
      await openScreen(page, "account-connections");
      return page.locator(".pv-screen");
    },
    controls: (page) => [
      button(page, "Start wizard"),
      aiService(page).getByRole("button", { name: "Gemini" }),
      button(page, "Manage Devices & Sync"),
    ],
  },
  {
    src: "/help/connections/google-reader-connect.jpg",
    async open(page) {
      await openScreen(page, "account-connections");
      return page.getByRole("region", { name: "Google photo reader connection" });
    },
    controls: (page) => [
      page.getByRole("checkbox", { name: /^Use my Google account/ }),
      button(page, "Connect Google"),
    ],
  },
  {
    src: "/help/connections/gemini-open-google.jpg",
    open: openGeminiGuide,
    controls: (page) => [button(page, "Open Google"), button(page, "I already copied my code")],
  },
  {
    src: "/help/connections/gemini-paste-windows-current.png",
    device: "desktop",
    open: openGeminiPaste,
    controls: pasteControls,
  },
  { src: "/help/connections/gemini-paste-android.jpg", open: openGeminiPaste, controls: pasteControls },
  {
    src: "/help/connections/openrouter-select.jpg",
    async open(page) {
      await openScreen(page, "account-connections");
      await aiService(page).getByRole("button", { name: "OpenRouter" }).click();
      return aiService(page);
    },
    controls: (page) => [
      aiService(page).getByRole("button", { name: "OpenRouter", exact: true }),
      button(page, "Connect OpenRouter"),
      page.getByText("Recipe photos", { exact: true }),
    ],
  },
  {
    src: "/help/connections/household-device-card.jpg",
    async open(page) {
      await openScreen(page, "account-connections");
      return household(page);
    },
    controls: (page) => [
      button(page, "Manage Devices & Sync"),
      button(page, "Run Device Setup"),
      household(page).locator("summary"),
    ],
  },
  {
    src: "/help/connections/advanced-manual-backup.jpg",
    async open(page) {
      await openScreen(page, "account-connections");
      await page.getByText("Advanced manual AI website backup").click();
      return page.locator(".pv-list-card", { hasText: "Advanced manual AI website backup" });
    },
    controls: (page) => [
      page.getByText("Advanced manual AI website backup"),
      page.getByRole("combobox", { name: "AI website" }),
      button(page, "Open AI website"),
    ],
  },
];
