import type { Locator, Page } from "playwright-core";
import { button, type HelpPicture, openScreen } from "./picture";
import { shareKitchen } from "./shareKitchen";

const aiService = (page: Page) => page.getByRole("region", { name: "AI service connection" });
const household = (page: Page) => page.getByRole("region", { name: "household connection controls" });
const dialog = (page: Page) => page.locator(".pv-dialog-panel");

async function openGeminiGuide(page: Page): Promise<Locator> {
  await openScreen(page, "Account & Connections");
  await aiService(page).getByRole("button", { name: "Gemini" }).click();
  await button(page, "Open Gemini guide").click();
  return dialog(page);
}

async function openGeminiPaste(page: Page): Promise<Locator> {
  await openGeminiGuide(page);
  await button(page, "I already copied my code").click();
  return dialog(page);
}

async function openWizard(page: Page, step: string | RegExp): Promise<Locator> {
  await openScreen(page, "Account & Connections");
  await button(page, "Start wizard").click();
  const steps = page.getByLabel("Connection step");
  await steps.selectOption((await steps.getByRole("option", { name: step }).getAttribute("value")) ?? "");
  return page.locator(".pv-connection-guide");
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
      await openScreen(page, "Account & Connections");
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
      await openScreen(page, "Account & Connections");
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
      await openScreen(page, "Account & Connections");
      await aiService(page).getByRole("button", { name: "OpenRouter" }).click();
      return aiService(page);
    },
    controls: (page) => [
      aiService(page).getByRole("button", { name: "OpenRouter", exact: true }),
      button(page, "Connect OpenRouter"),
      page.getByText("Connect OpenRouter above", { exact: true }),
    ],
  },
  {
    src: "/help/connections/household-device-card.jpg",
    async open(page) {
      await openScreen(page, "Account & Connections");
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
      await openScreen(page, "Account & Connections");
      await page.getByText("Advanced manual AI website backup").click();
      return page.locator(".pv-list-card", { hasText: "Advanced manual AI website backup" });
    },
    controls: (page) => [
      page.getByText("Advanced manual AI website backup"),
      page.getByRole("combobox", { name: "AI website" }),
      button(page, "Open AI website"),
    ],
  },
  {
    src: "/help/connections/household-sync-settings.png",
    prepare: shareKitchen,
    async open(page) {
      await openScreen(page, "Account & Connections");
      await page.getByText("Household Sync settings").click();
      return household(page).locator("details");
    },
    controls: (page) => [
      page.getByLabel("Sync method").getByRole("combobox").first(),
      page.getByRole("spinbutton").first(),
      button(page, "Save sync settings"),
      page.getByRole("spinbutton").last(),
      button(page, "Start Do not disturb"),
    ],
  },
  {
    src: "/help/connections/household-wifi-confirm.jpg",
    app: "android",
    async open(page) {
      await openScreen(page, "Account & Connections");
      await button(page, "Manage Devices & Sync").click();
      return page
        .locator(".pv-section-card", { has: page.getByRole("heading", { name: "Home Wi-Fi connection" }) })
        .last();
    },
    controls: (page) => [button(page, "Connect to Windows")],
  },
  {
    src: "/help/connections/clipwell.jpg",
    device: "desktop",
    variables: { VITE_CLIPWELL_URL: "https://clipwell.example/" },
    async open(page) {
      await openScreen(page, "Account & Connections");
      const card = page.getByRole("region", { name: "clipwell connection controls" });
      await card.getByText("Not confirmed").waitFor();
      return card;
    },
    controls: (page) => [button(page, "Install Clipwell"), button(page, "Check Again")],
  },
  {
    src: "/help/connections/wizard-google-step.jpg",
    device: "tablet",
    open: (page) => openWizard(page, "2. Google photo reading"),
    controls: (page) => [
      page.getByLabel("Connection step"),
      button(page, "Individual connections"),
      button(page, "Show connection controls below"),
    ],
  },
  {
    src: "/help/connections/wizard-review.jpg",
    device: "tablet",
    open: (page) => openWizard(page, /Review$/),
    controls: (page) => [
      page.getByLabel("Connection step"),
      page.getByRole("button", { name: /^Review / }).first(),
      button(page, "Finish walkthrough"),
    ],
  },
];
