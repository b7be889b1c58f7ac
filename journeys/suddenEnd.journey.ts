import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { openBrowser } from "./support/browser";
import { openKitchen } from "./support/kitchen";
import { drawPage } from "./support/recipeModel";
import { typeRecipe } from "./support/recipes";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

let profile: string;
beforeEach(() => {
  profile = mkdtempSync(join(tmpdir(), "provendi-"));
  return () => rmSync(profile, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/** The app in a browser that finds what the last one has left in its profile. */
async function openApp() {
  const browser = await openBrowser(profile);
  await browser.page.goto(`${app.url}?screen=recipes`);
  await browser.page.waitForSelector('[data-provendi-hydrated="true"]', { state: "attached" });
  return browser;
}

test("a recipe that was said to be saved is there after the browser's sudden end", async () => {
  const first = await openApp();
  await first.page.getByRole("button", { name: "Add recipe manually" }).tap();
  await typeRecipe(first.page, "Gran's koeksisters", [["500", "g", "flour"]]);
  await first.page.waitForTimeout(1000);
  await first.kill();

  const second = await openApp();
  await second.page.locator(".pv-recipe-card", { hasText: "Gran's koeksisters" }).waitFor();
  await second.close();
});

test("a half-typed recipe comes back with the app, until it is given up", async () => {
  const first = await openApp();
  await first.page.getByRole("button", { name: "Add recipe manually" }).tap();
  const step = "Simmer for hou";
  await first.page.getByRole("textbox", { name: "Recipe name" }).fill("Ouma's stew");
  await first.page.getByRole("textbox", { name: "Step 1", exact: true }).fill(step);
  await first.page.waitForTimeout(1000);
  await first.kill();

  const second = await openApp();
  const editor = second.page.getByRole("dialog", { name: "Add Recipe Manually" });
  await editor.waitFor();
  expect(await editor.getByRole("textbox", { name: "Recipe name" }).inputValue()).toBe("Ouma's stew");
  expect(await editor.getByRole("textbox", { name: "Step 1", exact: true }).inputValue()).toBe(step);
  await editor.getByRole("button", { name: "Cancel" }).tap();
  await second.page.getByRole("button", { name: "Discard changes" }).tap();
  await editor.waitFor({ state: "detached" });
  await second.close();
});

test("photographed pages that were not handed over yet begin the next scan", async () => {
  const first = await openApp();
  const openScan = async (page: Page) => {
    await page.getByRole("button", { name: "Add Recipe", exact: true }).last().tap();
    await page.getByRole("button", { name: "Photograph or upload recipe with AI" }).last().tap();
  };
  await openScan(first.page);
  for (const [at, colour] of (["green", "blue"] as const).entries()) {
    const chooser = first.page.waitForEvent("filechooser");
    await first.page.getByRole("button", { name: "From photo" }).tap();
    await (await chooser).setFiles({ name: "page.jpg", mimeType: "image/jpeg", buffer: await drawPage(colour) });
    await first.page.getByText(`Page ${at + 1} ready`).waitFor();
  }
  await first.kill();

  const second = await openApp();
  await openScan(second.page);
  await second.page.getByText("Page 2 ready").waitFor();
  await second.close();
});

test("a large kitchen keeps its last changes, and once it is erased it stays so", async () => {
  const picture = `data:image/png;base64,${ONE_PIXEL}`;
  const first = await openBrowser(profile);
  await first.page.goto(new URL("/privacy", app.url).href);
  const kitchen = await openKitchen(first.page);
  await kitchen("fill", 2000, 20_000);
  await kitchen("change", picture, 750);
  await first.kill();

  const second = await openApp();
  const after = await openKitchen(second.page);
  expect(await after("read")).toEqual({ recipes: 1999, picture, salt: 750 });
  await after("eraseDevice");
  await second.kill();

  const last = await openApp();
  expect(await (await openKitchen(last.page))("read")).toEqual({ recipes: 0, salt: 0 });
  await last.close();
});

const ONE_PIXEL = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
