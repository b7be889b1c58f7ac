/*
 * Checks the page as a browser handles it: its document without scripts, Back, Forward and reload,
 * edits shared between windows, the welcome animation, and addresses and release names. All tests
 * use one running app but open pages or browser contexts of their own. Pages of one context share
 * storage, which the test with two windows relies on, and screens are recognised by their
 * top-level heading. Waiting for the heading also matters for order, since navigating through the
 * history finishes some time after it is asked for.
 */
import type { BrowserContext, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { MOVING, type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const heading = (page: Page, name: string) => page.getByRole("heading", { level: 1, name });
const isUsable = (page: Page) => page.waitForSelector('[data-provendi-hydrated="true"]');

async function openPage(context: BrowserContext, path = ""): Promise<Page> {
  const page = await context.newPage();
  await page.goto(app.url + path);
  return page;
}

test("without scripts the document holds the header and the navigation", async () => {
  // With scripts switched off, the test sees just what the server put into the document.
  const page = await openPage(await app.newHousehold("phone", { javaScriptEnabled: false }));
  expect(await page.getByRole("button", { name: "Open menu" }).isVisible()).toBe(true);
  expect(await page.getByRole("navigation").getByRole("button").allTextContents()).toEqual([
    "Home",
    "Pantry",
    "Recipes",
    "Cook",
    "Shop",
  ]);
});

test("Back asks before it takes typed text away, and leaves the history as it was", async () => {
  const page = await app.open("desktop");
  // Each screen adds an entry to the history, so Back leads from Recipes to Shop and then to
  // Pantry. The steps below count on this order.
  for (const screen of ["Pantry", "Shop", "Recipes"]) {
    await page.getByRole("button", { name: screen, exact: true }).click();
    await heading(page, screen).waitFor();
  }
  // Recipes keeps its dialogs while other screens are shown.
  await page.getByRole("button", { name: "Add Recipe", exact: true }).click();
  await page.getByRole("button", { name: "Add recipe manually" }).last().click();
  await page.getByRole("textbox", { name: "Recipe name" }).pressSequentially("Pea soup");
  await page.goBack();
  await heading(page, "Shop").waitFor();
  await page.getByRole("button", { name: "Add Item" }).first().click();
  const field = page.getByLabel("Search food ingredients");
  await field.pressSequentially("Cheddar");
  // Length, address and the app's own index together show whether a refused Back has left a trace;
  // the length alone would not reveal a move between existing entries.
  const place = () => page.evaluate(() => [history.length, location.href, history.state.provendiHistoryIndex]);
  const before = await place();
  // Somebody in a hurry presses twice.
  await page.evaluate(() => {
    // The timeout puts the second Back into a later task, so the browser gets two separate
    // requests, as from two quick presses.
    history.back();
    setTimeout(() => history.back());
  });
  await page.getByRole("button", { name: "Keep Adding" }).click();
  await expect.poll(place).toEqual(before);
  expect(await field.inputValue()).toBe("Cheddar");

  await page.goBack();
  await page.getByRole("button", { name: "Discard Items" }).click();
  // Discarding closes the dialog but does not leave the screen, so the place is still the same. It
  // takes one more Back to reach Pantry.
  await expect.poll(place).toEqual(before);
  await page.goBack();
  await heading(page, "Pantry").waitFor();
  await page.goForward();
  await heading(page, "Shop").waitFor();
  await page.goForward();
  // The recipe typed at the start was never discarded, and coming Forward to its screen brings it
  // back unchanged.
  expect(await page.getByRole("textbox", { name: "Recipe name" }).inputValue()).toBe("Pea soup");
});

test("Back, Forward and reload reach the right screens", async () => {
  const page = await app.open("desktop");
  await page.getByRole("button", { name: "Pantry" }).click();
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "About Provendi" }).click();
  await heading(page, "About Provendi").waitFor();
  await page.goBack();
  await heading(page, "Pantry").waitFor();
  // The history now reads Home, Pantry, About, with Pantry current. The reload shows Home on
  // Pantry's entry, Back then reaches the first entry, which is Home as well, and it takes two
  // steps Forward to arrive at About.
  await page.reload();
  await heading(page, "Home").waitFor();
  await page.goBack();
  await heading(page, "Home").waitFor();
  await page.goForward();
  await page.goForward();
  await heading(page, "About Provendi").waitFor();

  const copied = await openPage(page.context(), "?screen=help");
  await heading(copied, "Help").waitFor();
  // Here the address itself names the screen, so the reload stays on Help, unlike the reload on
  // Pantry above.
  await copied.reload();
  await heading(copied, "Help").waitFor();
  // This window was opened straight on Help and has no earlier screen to go back to, so the button
  // has to lead to Home.
  await copied.getByRole("button", { name: "Return from Help" }).click();
  await heading(copied, "Home").waitFor();
  expect(page.scriptErrors).toEqual([]);
});

test("an edit in one window arrives in the other", async () => {
  const context = await app.newHousehold("phone");
  const [here, there] = [await openPage(context), await openPage(context)];
  const hasSettings = () => localStorage.getItem("provendi-ai.device-settings.v1") !== null;
  // Both windows must have stored their settings first. Otherwise a window still starting could
  // write its own over the change, or the change would be merged into nothing.
  await Promise.all([here.waitForFunction(hasSettings), there.waitForFunction(hasSettings)]);
  await here.evaluate(() => {
    const key = "provendi-ai.device-settings.v1";
    const settings = JSON.parse(localStorage.getItem(key) ?? "{}");
    // The browser sends a storage event to the other windows of the same origin, not to the one
    // that writes, so "there" has to follow by listening.
    localStorage.setItem(key, JSON.stringify({ ...settings, appearanceTheme: "dark-kitchen" }));
  });
  await there.waitForSelector('[data-theme="dark-kitchen"]');
});

test("the Windows application opens with the animated welcome, once for each window", async () => {
  const context = await app.newHousehold("desktop", {
    ...MOVING,
    userAgent: "Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 Chrome/140.0.0.0 ProvendiWindows/1.0",
  });
  // Runs before the page's own scripts on every load, so even the first stage of the welcome is
  // noticed.
  await context.addInitScript(() => {
    const steps = [
      ".pv-android-startup--sequence[data-playing='true']",
      ".pv-android-startup--welcome",
      '[data-provendi-hydrated="true"]',
    ];
    new MutationObserver(() => {
      // Stages count only in this order: the first selector waits until it matches, then is
      // removed and leaves a mark. Several can match in one round, and an empty list ends the
      // loop.
      while (steps[0] && document.querySelector(steps[0])) performance.mark(steps.shift() ?? "");
    }).observe(document, { attributes: true, childList: true, subtree: true });
  });
  const page = await openPage(context, "?provendiWindowsVersion=1.0.0&provendiWindowsBuild=1.0.0-first");
  await isUsable(page);
  const readMarks = () => page.evaluate(() => performance.getEntriesByType("mark").map(({ startTime }) => startTime));
  const [, , usable] = await readMarks();
  // A mark's time is in milliseconds since the page began to load, so the page became usable only
  // after this much of the welcome.
  expect(usable).toBeGreaterThan(4920);

  await page.reload({ waitUntil: "commit" });
  await isUsable(page);
  // The page is usable, yet no mark was set. The later stages wait for the first one, so the
  // animated sequence did not play again.
  expect(await readMarks()).toEqual([]);
});

test("the policy and the printable catalogue open by their addresses", async () => {
  const page = await app.open("desktop");
  const policy = await page.goto(new URL("/privacy", app.url).href);
  expect(policy?.status()).toBe(200);
  await heading(page, "Privacy & Security Policy").waitFor();
  await page.goto(new URL("/pantry-categories.html", app.url).href);
  // A text such as "1,234 pantry entries" gives 1234. If the text is missing the result is NaN,
  // which fails the comparison below.
  const entries = Number(/([\d,]+) pantry entries/.exec(await page.innerText("main"))?.[1]?.replace(",", ""));
  expect(entries).toBeGreaterThan(200);
  expect(await page.locator("li").count()).toBe(entries);
});

test("the page, its manifest and the server name the same release", async () => {
  const page = await app.open("phone");
  const manifest = await page.locator('link[rel="manifest"]').getAttribute("href");
  const live = await page.evaluate(() => fetch("/api/app-version").then((answer) => answer.json()));
  expect(live.buildId).toMatch(/^\d+\.\d+\.\d+-\d{14}-[0-9a-f]{8}$/);
  // The manifest's address carries the build id, so it changes with each release.
  expect(manifest).toBe(`/manifest.webmanifest?v=${live.buildId}`);
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "About Provendi" }).click();
  await page.getByText(live.buildId).waitFor();

  const icons = await page.evaluate(async (address) => {
    const { icons } = await (await fetch(address)).json();
    return Promise.all(icons.map(async ({ src }: { src: string }) => (await fetch(src)).ok));
  }, manifest ?? "");
  // The comparison also fixes the number of icons: the manifest must name four, and each must
  // load.
  expect(icons).toEqual([true, true, true, true]);
});
