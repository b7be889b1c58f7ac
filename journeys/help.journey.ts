/*
 * Tries the help guide in the browser: where an answer stands, how Back and closing behave, and
 * whether the guide opens without a server or with damaged, full storage. openHelp goes through
 * the menu to the first chapter, and ask then searches for one fixed question and waits until its
 * answer is unfolded, so ask needs the guide to be open. All tests share one app, which is why the
 * one that stops the server starts it again.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { STORAGE_KEYS } from "../src/storage/keys";
import { createDeferred } from "../src/testing/deferred";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name });
const tab = (page: Page, name: string) => page.getByRole("navigation", { name: "Help chapters" }).getByText(name);
const chapter = (page: Page, name: string) => page.getByRole("heading", { name, level: 2, exact: true });
/**
 * Matches only while the answer is unfolded, so waiting for it also proves that the chosen search
 * result opened it.
 */
const answer = (page: Page) => page.locator("details[open]", { hasText: "Find a recipe for the number of people" });

async function openHelp(page: Page): Promise<void> {
  // Waits until the page is marked as hydrated; a click before that could come too early for the
  // menu to react.
  await page.locator(".pv-page[data-provendi-hydrated='true']").waitFor();
  await button(page, "Open menu").click();
  await button(page, /^Help & User Guide/).click();
  await chapter(page, "Provendi Overview").waitFor();
}

async function ask(page: Page): Promise<void> {
  await page.getByRole("combobox", { name: "Search help" }).fill("more guests");
  await page.getByRole("option", { name: "Find a recipe for the number of people" }).click();
  await answer(page).waitFor();
}

/**
 * Gives the gap in pixels between the lower edge of the search bar and the upper edge of the first
 * open answer. It is negative when the bar covers the answer's top.
 */
const readClearance = (page: Page) =>
  page.evaluate(() => {
    const [bar, open] = [".pv-help-bar", "details[open]"].map((one) => document.querySelector(one)!);
    return open!.getBoundingClientRect().top - bar!.getBoundingClientRect().bottom;
  });

test("an answer stands right under the search bar, also after its pictures have crept in", async () => {
  const page = await app.open();
  // Holds back all help pictures until it is resolved, so the answer is measured first without
  // them and then again once they have loaded.
  const pictures = createDeferred();
  await page.route("**/help/**", async (route) => {
    await pictures.promise;
    await route.continue();
  });
  await openHelp(page);
  await ask(page);
  // Places are rounded to what the screen can show.
  const isBelowBar = (clearance: number) => clearance > -1 && clearance < 24;
  // Polled because scrolling may still be going on. A gap of -0.4 passes as rounding, while -1 or
  // 24 does not.
  await expect.poll(async () => isBelowBar(await readClearance(page))).toBe(true);
  const before = await readClearance(page);
  pictures.resolve();
  await page.waitForLoadState("networkidle");
  // The pictures may take up room as they arrive, but the answer has to keep its place to within a
  // pixel.
  expect(Math.abs((await readClearance(page)) - before)).toBeLessThan(1);
  expect(page.scriptErrors).toEqual([]);
});

test("Back goes chapter by chapter, a reload stays in one, and closing leaves the guide for where it was opened", async () => {
  const page = await app.open();
  await page.locator(".pv-page[data-provendi-hydrated='true']").waitFor();
  await button(page, "Shop").last().click();
  await openHelp(page);
  // Headings are matched exactly and can differ from the names of the tabs: the tab "Glossary"
  // opens "Provendi Glossary".
  const titles = ["Pantry", "Home", "Provendi Glossary"];
  for (const [at, name] of ["Pantry", "Home", "Glossary"].entries()) {
    await tab(page, name).click();
    await chapter(page, titles[at]!).waitFor();
  }
  // The history now holds Pantry, Home and Glossary in that order. One step back gives Home, the
  // next Pantry, and a step forward Home again; the reload in between must not lose the place.
  await page.goBack();
  await chapter(page, "Home").waitFor();
  await page.reload();
  await chapter(page, "Home").waitFor();
  await page.goBack();
  await chapter(page, "Pantry").waitFor();
  await page.goForward();
  await chapter(page, "Home").waitFor();
  await button(page, "Return from Help & User Guide").click();
  // Closing has to skip the chapters that were visited and lead straight to Shop, where the guide
  // was opened.
  await page.getByRole("heading", { name: "Shop", level: 1 }).waitFor();

  // Opened by its address, the guide has no earlier screen of the app to return to, so closing it
  // leads to the plain start address.
  const byAddress = await app.open("phone", "?screen=help");
  await tab(byAddress, "Home").click();
  await chapter(byAddress, "Home").waitFor();
  await button(byAddress, "Return from Help & User Guide").click();
  await byAddress.waitForURL(app.url);
  await expect.poll(() => byAddress.locator(".pv-help-bar").count()).toBe(0);
});

test("installed and never opened, the guide is there without the server; only pictures that were seen show", async () => {
  const household = await app.newHousehold();
  const page = await household.newPage();
  await page.goto(app.url);
  // Resolves once a service worker is active for the page. Without it, the reload after the server
  // has stopped would have nothing to answer it.
  await page.evaluate(() => navigator.serviceWorker.ready);
  const other = await (await app.newHousehold()).newPage();
  await other.goto(app.url);
  await other.evaluate(() => navigator.serviceWorker.ready);
  // The pictures are looked at in another page of the first household, which is then closed. The
  // page tested later has never opened the guide itself but shares what that household's browser
  // keeps; the other household has seen no pictures.
  const seen = await household.newPage();
  await seen.goto(`${app.url}?screen=help`);
  await tab(seen, "Home").click();
  await seen.getByText("Pictures of this chapter").click();
  await seen.locator(".pv-help-marker").first().waitFor();
  await seen.close();
  await app.stopServer();
  try {
    for (const [device, shown] of [
      [page, ".pv-help-marker"],
      [other, ".pv-help-missing"],
    ] as const) {
      await device.reload();
      await openHelp(device);
      await ask(device);
      await device.getByText("Pictures of this chapter").click();
      await device.locator(shown).first().waitFor();
    }
  } finally {
    // Runs even after a failed check, because the tests that follow use the same server.
    await app.restartServer();
  }
});

test("a damaged pantry and a device without room don't keep the guide from opening", async () => {
  const household = await app.newHousehold();
  const page = await household.newPage();
  // The script runs before the page's own on every load, so the app meets the damaged pantry and
  // the full storage from its very first read.
  await page.addInitScript((key) => {
    // The unfinished JSON has to be stored before setItem is replaced, since every later call
    // throws.
    localStorage.setItem(key, "[{");
    Storage.prototype.setItem = () => {
      throw new DOMException("full", "QuotaExceededError");
    };
  }, STORAGE_KEYS.pantryState);
  await page.goto(app.url);
  await openHelp(page);
  await ask(page);
});
