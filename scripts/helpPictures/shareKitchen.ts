import type { BrowserContext, Page } from "playwright-core";
import type { RunningApp } from "../../journeys/support/app";
import { startHousehold } from "../../journeys/support/start";
import { button, openScreen } from "./picture";

/** Begins a household on the picture's device, and has a computer join it. */
export async function shareKitchen(context: BrowserContext, app: RunningApp): Promise<void> {
  await startHousehold(context, app.url);
  const first = await openDevices(context, app);
  await button(first, "New code").click();
  const code = await first.locator("strong.pv-code").innerText();
  const computer = await app.newHousehold("desktop");
  // Where the pictures are taken, it is always the same time.
  await computer.clock.setFixedTime(new Date());
  const second = await openDevices(computer, app);
  await second.getByLabel("Provendi Setup").selectOption("Shared household");
  await second.getByLabel("Household pairing code").fill(code);
  await button(second, "Join").click();
  await button(second, "Join Household").click();
  await second.getByText("This device joined the household and completed its first synchronization.").waitFor();
  await computer.close();
  // Each has letters of its own.
  await button(first, "Cancel code").click();
  await first.getByText("The pairing code was cancelled and can no longer be used.").waitFor();
  await first.close();
}

async function openDevices(context: BrowserContext, app: RunningApp): Promise<Page> {
  const page = await context.newPage();
  await page.goto(app.url);
  await openScreen(page, "Account & Connections");
  await button(page, "Manage Devices & Sync").click();
  return page;
}
