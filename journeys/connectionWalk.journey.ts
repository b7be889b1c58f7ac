import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { startApp } from "./support/app";
import { untilSaved } from "./support/saved";

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).first().click();
const step = (page: Page) => page.getByLabel("Connection step");

test("the walk goes through all connections, stays where it is over a reload, and takes nothing that was typed", async () => {
  const app = await startApp();
  const household = await app.newHousehold("phone");
  const page = await household.newPage();
  const address = `${app.url}?screen=account-connections`;
  await page.goto(address);
  await page.getByText("Advanced manual AI website backup").click();
  await page.getByRole("combobox", { name: "AI website" }).selectOption("Other AI website");
  await page.getByLabel("Secure AI website address").fill("https://half.exam");

  await press(page, "Start wizard");
  await press(page, "Begin");
  await press(page, "Continue");
  await expect.poll(() => step(page).inputValue()).toBe("gemini");
  await page.getByText("Pictures: where to click").click();
  await page.getByRole("button", { name: /^Enlarge picture: Google's question/ }).click();
  const picture = page.getByRole("dialog", { name: "Connection guide picture" });
  await picture.locator(".pv-help-marker").first().waitFor();
  expect(await picture.locator(".pv-help-marker").count()).toBe(2);
  await press(page, "Close dialog");
  await press(page, "Later / not needed");
  await page.getByRole("region", { name: "AI service connection" }).waitFor();
  expect(await page.getByRole("region", { name: "household connection controls" }).isVisible()).toBe(false);

  await untilSaved(page);
  await page.reload();
  await page.goto(address);
  await expect.poll(() => step(page).inputValue()).toBe("openrouter");
  const other = await household.newPage();
  await other.goto(address);
  await press(other, "Continue wizard");
  await expect.poll(() => step(other).inputValue()).toBe("openrouter");
  await other.close();

  for (let left = 0; left < 3; left += 1) await press(page, "Continue");
  await page.getByText("Walkthrough: Later / not needed. Choose Gemini").waitFor();
  await page.getByText("Walkthrough: Reviewed. Independent.").waitFor();
  await press(page, "Finish walkthrough");
  await page.getByText("Advanced manual AI website backup").click();
  expect(await page.getByLabel("Secure AI website address").inputValue()).toBe("https://half.exam");

  await press(page, "Continue wizard");
  await page.goto(`${address}&connection=gemini`);
  await page.getByRole("button", { name: "Continue wizard" }).waitFor();
  await page.goto(address);
  await page.getByRole("button", { name: "Continue wizard" }).waitFor();
  await app.close();
});
