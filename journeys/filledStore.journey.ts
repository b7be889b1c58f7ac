/*
 * Checks that a household's stored values all arrive while the browser's storage process is
 * stopped most of the time. stallStores runs in the background from before the household is opened
 * until its returned function is called, and the test then reads the keys back from a page.
 */
import { setTimeout as pause } from "node:timers/promises";
import type { Browser } from "playwright-core";
import { expect, test } from "vitest";
import { startApp } from "./support/app";

/** As on a machine with far too much to do, the browser's process that keeps all stores hardly ever gets a turn. */
async function stallStores(browser: Browser): Promise<() => Promise<void>> {
  const devtools = await browser.newBrowserCDPSession();
  const { processInfo } = await devtools.send("SystemInfo.getProcessInfo");
  const { id } = processInfo.find(({ type }) => type === "storage.mojom.StorageService")!;
  let isBusy = true;
  const stalls = (async () => {
    while (isBusy) {
      // Stops the process for 200 ms and lets it run only until the next timer fires, over and
      // over.
      process.kill(id, "SIGSTOP");
      await pause(200);
      process.kill(id, "SIGCONT");
      await pause(0);
    }
  })();
  // The loop is left only after a SIGCONT, so awaiting the returned promise makes sure that the
  // process isn't left stopped. That has to happen before the app is closed.
  return () => {
    isBusy = false;
    return stalls;
  };
}

test("a household's device has all that it was given, however busy its browser is", async () => {
  const app = await startApp();
  const first = await app.newHousehold();
  const endStalls = await stallStores(first.browser()!);
  try {
    const keys = Array.from({ length: 100 }, (_, index) => `text-${index}`);
    const household = await app.openHousehold("phone", () => {
      // A hundred values of 10,000 characters make a million characters, enough to keep the
      // storage process at work.
      for (const key of keys) localStorage.setItem(key, key.padEnd(10_000));
    });
    const page = await household.newPage();
    // Each request gets an empty page, so none of the app's scripts run and the keys that are read
    // are those given at the start. The address still counts, as localStorage belongs to an
    // origin.
    await page.route("**/*", (route) => route.fulfill({ contentType: "text/html", body: "" }));
    await page.goto(app.url);
    expect(await page.evaluate(() => Object.keys(localStorage))).toEqual(expect.arrayContaining(keys));
  } finally {
    await endStalls();
    await app.close();
  }
});
