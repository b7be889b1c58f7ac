import type { BrowserContext } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { STORAGE_KEYS } from "../src/storage/keys";
import { type RunningApp, startApp } from "./support/app";
import { markFirst, measureFetched, openUntilFirst, startHousehold, USABLE } from "./support/start";

/** What notes the changes of a device for its household. */
const NOTING = "**/noteChanges-*.js";

let app: RunningApp;
/** What a device in a household keeps. Each page opens with a fresh browser, which has none of the app's files. */
let linked: Awaited<ReturnType<BrowserContext["storageState"]>>;
beforeAll(async () => {
  app = await startApp();
  const context = await app.newHousehold();
  await startHousehold(context, app.url);
  linked = await context.storageState();
  await context.close();
});
afterAll(() => app?.close());

const openLinked = () => app.newHousehold("phone", { storageState: linked });

test("a page fetches little script before it takes input, also in a household", async () => {
  expect(await measureFetched(await app.newHousehold(), app.url, ".js")).toBeLessThan(140);
  expect(await measureFetched(await openLinked(), app.url, ".js")).toBeLessThan(190);
});

test("in a household the page writes nothing and takes no input before changes can be noted", async () => {
  const context = await openLinked();
  await markFirst(context, USABLE);
  const page = await context.newPage();
  await page.addInitScript((manifest) => {
    // The page puts old records in order then, and writes.
    localStorage.removeItem(manifest);
    const write = Storage.prototype.setItem;
    Storage.prototype.setItem = function (key, text) {
      performance.mark("written");
      write.call(this, key, text);
    };
  }, STORAGE_KEYS.storageManifest);
  await page.route(NOTING, async (route) => {
    // A slow network: long enough for a page that doesn't wait to be found out.
    await new Promise((resolve) => setTimeout(resolve, 2000));
    await route.continue();
  });
  const usableAt = await openUntilFirst(page, app.url);
  await page.waitForFunction(() => performance.getEntriesByName("written").length > 0);
  const [notingAt, writtenAt] = await page.evaluate(() => [
    (performance.getEntriesByType("resource") as PerformanceResourceTiming[]).find(({ name }) =>
      name.includes("/noteChanges-"),
    )!.responseEnd,
    performance.getEntriesByName("written")[0]!.startTime,
  ]);
  expect(Math.min(usableAt, writtenAt!)).toBeGreaterThan(notingAt!);
});

test("a page that can't fetch what notes them starts all the same", async () => {
  const page = await (await openLinked()).newPage();
  let refused = 0;
  await page.route(NOTING, (route) => {
    refused += 1;
    return route.abort();
  });
  await page.goto(app.url);
  await page.waitForSelector(USABLE);
  expect(refused).toBeGreaterThan(0);
});
