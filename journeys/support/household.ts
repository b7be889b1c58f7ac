/*
 * Works the screen for devices and sync as a person would. Only openDevices goes there, so it must
 * come before createHousehold or syncNow.
 */
import type { Page } from "playwright-core";

export async function openDevices(page: Page, url: string): Promise<void> {
  await page.goto(`${url}?screen=account-connections`);
  await page.getByRole("button", { name: "Manage Devices & Sync" }).click();
}

/** Makes a household where its devices are managed. Gives a code for the next one. */
export async function createHousehold(page: Page): Promise<string> {
  await page.getByLabel("Provendi Setup").selectOption("Shared household");
  await page.getByRole("button", { name: "Create household" }).click();
  await page.getByRole("button", { name: "New code" }).click();
  return page.locator("strong.pv-code").innerText();
}

export async function syncNow(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Sync now" }).click();
  await page.getByText("Household synchronization completed.").waitFor();
  // Left open, this message would end the wait of the next call before its own sync is done.
  await page.getByRole("button", { name: "Dismiss message" }).click();
}
