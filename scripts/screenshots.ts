import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { DEVICES, type Device, type RunningApp, startApp } from "../journeys/support/app";
import { PRIMARY_SCREENS } from "../src/shell/navigation/screens";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { build } from "./build";
import { ensureChromium } from "./chromium";

// Usage: npm run screenshots -- FOLDER
const [folder = "dist/screenshots"] = process.argv.slice(2);

ensureChromium();
await build();
const app = await startApp();
mkdirSync(folder, { recursive: true });
for (const device of Object.keys(DEVICES) as Device[]) await shootScreens(app, device);
await app.close();

async function shootScreens(app: RunningApp, device: Device): Promise<void> {
  const context = await app.openHousehold(device, fillKitchen);
  const page = await context.newPage();
  await page.goto(app.url);
  for (const { id, label } of PRIMARY_SCREENS) {
    await page.getByRole("button", { name: id === "dashboard" ? "Home" : label, exact: true }).click();
    await settle(page);
    await page.screenshot({ path: join(folder, `${label.toLowerCase()}-${device}.png`) });
  }
  await context.close();
}

/** Pictures, fonts and what is worked out in the background have arrived. */
async function settle(page: Page): Promise<void> {
  await page.waitForLoadState("networkidle");
  await page.waitForTimeout(700);
}
