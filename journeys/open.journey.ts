/*
 * Starts the app, opens its first page and waits for a known text, then expects that no script
 * failed.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test("the page opens without a script error", async () => {
  const page = await app.open();
  await page.getByText("Provendi AI").first().waitFor();
  expect(page.scriptErrors).toEqual([]);
});
