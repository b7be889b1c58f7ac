import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Locator, Page } from "playwright-core";
import type { Device, RunningApp } from "../journeys/support/app";
import { ROOT } from "./steps";

/** A control that isn't found shall stop the work soon. */
const LONGEST_WAIT_MS = 20_000;

interface ConnectionPicture {
  readonly name: string;
  readonly device?: Device;
  /** Shows what the picture is about, and gives it. */
  readonly open: (page: Page) => Locator | Promise<Locator>;
  /** What its numbers point at, in their order. */
  readonly controls: (page: Page) => readonly Locator[];
}

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const aiService = (page: Page) => page.getByRole("region", { name: "AI service connection" });
const manualWebsite = (page: Page) => page.locator(".pv-list-card", { hasText: "Advanced manual AI website backup" });
const household = (page: Page) => page.getByRole("region", { name: "household connection controls" });
const dialog = (page: Page) => page.locator(".pv-dialog-panel");

async function openGeminiGuide(page: Page): Promise<Locator> {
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

const CONNECTION_PICTURES: readonly ConnectionPicture[] = [
  {
    name: "account-overview.jpg",
    device: "desktop",
    open: (page) => page.locator(".pv-screen"),
    controls: (page) => [
      button(page, "Start wizard"),
      aiService(page).getByRole("button", { name: "Gemini" }),
      button(page, "Manage Devices & Sync"),
    ],
  },
  {
    name: "google-reader-connect.jpg",
    open: (page) => page.getByRole("region", { name: "Google photo reader connection" }),
    controls: (page) => [
      page.getByRole("checkbox", { name: /^Use my Google account/ }),
      button(page, "Connect Google"),
    ],
  },
  {
    name: "gemini-open-google.jpg",
    open: openGeminiGuide,
    controls: (page) => [button(page, "Open Google"), button(page, "I already copied my code")],
  },
  { name: "gemini-paste-windows-current.png", device: "desktop", open: openGeminiPaste, controls: pasteControls },
  { name: "gemini-paste-android.jpg", open: openGeminiPaste, controls: pasteControls },
  {
    name: "openrouter-select.jpg",
    async open(page) {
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
    name: "household-device-card.jpg",
    open: household,
    controls: (page) => [
      button(page, "Manage Devices & Sync"),
      button(page, "Run Device Setup"),
      household(page).locator("summary"),
    ],
  },
  {
    name: "advanced-manual-backup.jpg",
    async open(page) {
      await page.getByText("Advanced manual AI website backup").click();
      return manualWebsite(page);
    },
    controls: (page) => [
      page.getByText("Advanced manual AI website backup"),
      page.getByRole("combobox", { name: "AI website" }),
      button(page, "Open AI website"),
    ],
  },
];

/** The pictures of the walk through the connections. Their numbers are placed where the controls are found. */
export async function takeConnectionPictures(app: RunningApp, to: string): Promise<void> {
  const places: Record<string, { size: number[]; places: number[][] }> = {};
  for (const { name, device = "phone", open, controls } of CONNECTION_PICTURES) {
    // High enough for the longest card, so that nothing has to be scrolled.
    const viewport = device === "phone" ? { width: 390, height: 1400 } : { width: 1024, height: 900 };
    const context = await app.newHousehold(device, { viewport, deviceScaleFactor: 1.5 });
    context.setDefaultTimeout(LONGEST_WAIT_MS);
    const page = await context.newPage();
    await page.goto(`${app.url}?screen=account-connections`);
    const shown = await open(page);
    await settle(page);
    // It would lie over a card that is longer than a window.
    await page.addStyleTag({ content: ".pv-bottom-nav { display: none !important }" });
    const isJpeg = name.endsWith(".jpg");
    await shown.scrollIntoViewIfNeeded();
    await shown.screenshot({ path: join(to, name), ...(isJpeg && { type: "jpeg", quality: 80 }) });
    const frame = (await shown.boundingBox())!;
    const boxes = await Promise.all(controls(page).map((control) => control.boundingBox()));
    const percent = (part: number, whole: number) =>
      Math.round(Math.min(Math.max(part / whole, 0.03), 0.97) * 10000) / 100;
    places[name] = {
      size: [Math.round(frame.width), Math.round(frame.height)],
      places: boxes.map((box) => [
        percent(box!.x + box!.width - frame.x, frame.width),
        percent(box!.y - frame.y, frame.height),
      ]),
    };
    writeFileSync(join(ROOT, "src/help/connectionPictures.json"), `${JSON.stringify(places, null, 2)}\n`);
    await context.close();
  }
}

/** Pictures, fonts and what is worked out in the background have arrived. */
export async function settle(page: Page): Promise<void> {
  for (const loading of [".pv-skeleton:visible", ".pv-recipes-loading:visible"]) {
    await page.locator(loading).first().waitFor({ state: "detached" });
    await page.waitForLoadState("networkidle");
    await page.waitForTimeout(350);
  }
}
