/*
 * Opens the app in a new household and checks in localStorage that its settings name the basic
 * experience and that no mark of a data reset remains.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test("a new household keeps the basic experience, even where an earlier erase was cut off", async () => {
  const household = await app.newHousehold();
  // Runs before the page's own scripts, on reloads too, and leaves a store alone that holds
  // anything.
  await household.addInitScript(() => {
    if (localStorage.length === 0) localStorage.setItem("provendi-ai.data-reset.v1", "yes");
  });
  const page = await household.newPage();
  await page.goto(app.url);
  await page.waitForFunction(() => localStorage.getItem("provendi-ai.device-settings.v1")?.includes('"basic"'));
  expect(await page.evaluate(() => localStorage.getItem("provendi-ai.data-reset.v1"))).toBeNull();
  await household.close();
});
