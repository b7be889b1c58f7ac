import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { IMPORTED_RECIPES_BOOK_ID, VIDEO_RECIPES_BOOK_ID } from "../src/recipes/books/builtInRecipeBooks";
import { MASTER_RECIPE_BOOK_ID, STORAGE_KEYS } from "../src/storage/keys";
import { OPEN_WINDOW_LOCK } from "../src/storage/locks";
import { type RunningApp, startApp } from "./support/app";
import { untilSaved } from "./support/saved";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name });
const frame = (page: Page) => page.locator(".pv-page[data-provendi-hydrated='true']");

async function openSettings(page: Page, group: string): Promise<void> {
  await frame(page).waitFor();
  await button(page, "Open menu").click();
  await button(page, /^Settings/).click();
  await page.getByRole("navigation", { name: "Settings" }).getByRole("button", { name: group }).click();
}

const readStored = (page: Page, key: string) =>
  page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? "null"), key);

test("a choice is there at once in all windows, and after a reload before anything else can be seen", async () => {
  const household = await app.newHousehold();
  const [here, there] = [await household.newPage(), await household.newPage()];
  for (const page of [here, there]) {
    await page.goto(app.url);
    await openSettings(page, "Global");
  }
  await here.getByLabel("Appearance").selectOption("Dark Kitchen");
  await there.getByLabel("Units").selectOption("Imperial");
  for (const page of [here, there]) {
    await page.locator(".pv-page[data-theme='dark-kitchen']").waitFor();
    await expect.poll(() => page.getByLabel("Units").inputValue()).toBe("imperial");
  }

  // A field that is left by the browser's Back is saved, too.
  await here.getByLabel("Default Recipe Servings").fill("2000");
  await here.goBack();
  await expect.poll(() => there.getByLabel("Default Recipe Servings").inputValue()).toBe("1000");

  await here.addInitScript(() => {
    const seen = new Set<string>();
    Object.assign(window, { seen });
    const look = () => {
      if (document.body) seen.add(getComputedStyle(document.body).backgroundColor);
      const surface = document.querySelector(".pv-startup-card, .pv-section-card");
      if (surface) seen.add(getComputedStyle(surface).colorScheme);
      requestAnimationFrame(look);
    };
    look();
  });
  await here.reload();
  await frame(here).waitFor();
  await here.locator(".pv-section-card").first().waitFor();
  const seen = await here.evaluate(() => [...(window as unknown as { seen: Set<string> }).seen]);
  const dark = await here.evaluate(() => getComputedStyle(document.body).backgroundColor);
  expect(seen.sort()).toEqual(["dark", dark].sort());
});

test("the books for the start are loaded when the app is opened anew, beside those that were", async () => {
  const household = await app.newHousehold();
  const keeper = await household.newPage();
  await keeper.goto(new URL("/privacy", app.url).href);
  const page = await household.newPage();
  await page.goto(app.url);
  await openSettings(page, "Recipes");
  await button(page, "Choose (1)").click();
  await page.getByRole("checkbox", { name: "Imported Recipes" }).check();
  await button(page, "Save Defaults").click();
  await page.getByText("Default recipe books saved and loaded.").waitFor();
  const loaded = (of: Page) => readStored(of, STORAGE_KEYS.loadedRecipeBookIds);
  expect(await loaded(page)).toEqual([MASTER_RECIPE_BOOK_ID, IMPORTED_RECIPES_BOOK_ID]);

  // Unloaded on the Recipes page, with another one in its place.
  const others = [MASTER_RECIPE_BOOK_ID, VIDEO_RECIPES_BOOK_ID];
  await page.evaluate(
    ([key, ids]) => localStorage.setItem(key!, ids!),
    [STORAGE_KEYS.loadedRecipeBookIds, JSON.stringify(others)],
  );
  await page.reload();
  await frame(page).waitFor();
  const second = await household.newPage();
  await second.goto(app.url);
  await frame(second).waitFor();
  // It has asked whether another window is open, and waits for that to close.
  await second.waitForFunction(
    async (lock) => (await navigator.locks.query()).pending?.some(({ name }) => name === lock),
    OPEN_WINDOW_LOCK,
  );
  await untilSaved(second);
  expect(await loaded(second)).toEqual(others);

  await second.close();
  await page.close();
  const opened = await household.newPage();
  await opened.goto(app.url);
  await expect.poll(() => loaded(opened)).toEqual([...others, IMPORTED_RECIPES_BOOK_ID]);
});
