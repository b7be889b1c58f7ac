import { appendFileSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { ANDROID_WORKER_UPGRADE_KEY } from "../src/shell/recovery/runtimeRecovery";
import { type RunningApp, startApp } from "./support/app";
import { copyBuild, findScript, makeNextBuild } from "./support/builds";

let app: RunningApp;
let nextBuild: string;
beforeAll(async () => {
  [app, nextBuild] = await Promise.all([startApp(), makeNextBuild()]);
});
afterEach(() => app.restartServer());
afterAll(async () => {
  await app.close();
  rmSync(nextBuild, { recursive: true });
});

const isUsable = (page: Page) => page.waitForSelector('[data-provendi-hydrated="true"]');
const buildOf = (page: Page) => page.locator('meta[name="provendi-build"]').getAttribute("content");

/** Waits until a build's worker serves the page. */
const isServedBy = (page: Page, buildId: string | null) =>
  page.waitForFunction((id) => navigator.serviceWorker.controller?.scriptURL.endsWith(`?v=${id}`), buildId);

async function openInstalled(): Promise<Page & { scriptErrors: string[] }> {
  const page = await app.open("phone");
  await isServedBy(page, await buildOf(page));
  return page;
}

/** Opens each screen of the bottom navigation and of the menu. A file that is missing makes a script error. */
async function openEveryScreen(page: Page & { scriptErrors: string[] }): Promise<void> {
  await isUsable(page);
  await page.emulateMedia({ reducedMotion: "reduce" });
  const isShown = () =>
    page.waitForFunction(() =>
      [...document.querySelectorAll(".pv-loading-surface")].every((surface) => !surface.checkVisibility()),
    );
  const openMenu = () => page.getByRole("button", { name: "Open menu" }).click();
  const menu = page.getByRole("navigation", { name: "Provendi menu destinations" }).getByRole("button");

  for (const button of await page.getByRole("navigation").getByRole("button").all()) {
    await button.click();
    await isShown();
  }
  await openMenu();
  const names = await menu.allTextContents();
  expect(names.length).toBeGreaterThan(5);
  for (const name of names) {
    if (!(await menu.first().isVisible())) await openMenu();
    await menu.getByText(name).click();
    await isShown();
  }
  expect(page.scriptErrors).toEqual([]);
}

test("once installed, the app opens every screen without its server", async () => {
  const page = await openInstalled();
  await app.stopServer();
  await page.reload();
  await openEveryScreen(page);
});

test("a newer build is offered, opens with all that was saved, and works offline from the next opening on", async () => {
  const page = await openInstalled();
  const [first, next] = [
    await buildOf(page),
    JSON.parse(readFileSync(join(nextBuild, "release.json"), "utf8")).buildId,
  ];
  await page.evaluate(() => localStorage.setItem("provendi-ai.shopping-list.v1", "kept"));

  // The browser now finds new code at the old worker's address. It must not cost that worker its files.
  appendFileSync(join(nextBuild, "offline-worker.js"), "\n;");
  await app.restartServer(nextBuild);
  const renewed = await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    await registration.update();
    const worker = registration.installing;
    while (worker && worker.state === "installing") {
      await new Promise((resolve) => worker.addEventListener("statechange", resolve, { once: true }));
    }
    return worker?.state;
  });
  expect(renewed).toBe("redundant");

  await page.context().setOffline(true);
  await page.context().setOffline(false);
  await page.getByText("Provendi update available").waitFor();
  await page.getByRole("button", { name: "Reload now" }).click();
  await page.waitForURL(`**/framework/?appBuild=${next}`);
  await isUsable(page);
  expect(await buildOf(page)).toBe(next);
  expect(await page.evaluate(() => localStorage.getItem("provendi-ai.shopping-list.v1"))).toBe("kept");
  const hasWaiting = () => page.evaluate(async () => Boolean((await navigator.serviceWorker.ready).waiting));
  await expect.poll(hasWaiting, { timeout: 10_000 }).toBe(true);

  // Until this window closes the first worker serves it, offline with its own page and files.
  await app.stopServer();
  await page.reload();
  expect(await buildOf(page)).toBe(first);
  await openEveryScreen(page);

  const household = page.context();
  const waiting = household.serviceWorkers().find((worker) => worker.url().endsWith(next));
  await page.close();
  const isActive = "registration.active?.scriptURL === location.href";
  await expect.poll(() => waiting?.evaluate(isActive), { timeout: 10_000 }).toBe(true);
  const reopened = Object.assign(await household.newPage(), { scriptErrors: [] as string[] });
  reopened.on("pageerror", (error) => reopened.scriptErrors.push(String(error)));
  await reopened.goto(app.url);
  await isServedBy(reopened, next);
  expect(await buildOf(reopened)).toBe(next);
  await openEveryScreen(reopened);
  expect((await reopened.evaluate(() => caches.keys())).filter((name) => !name.endsWith(next))).toEqual([]);
});

test("an error while drawing leaves a way out, also without the server", async () => {
  const broken = copyBuild();
  writeFileSync(findScript(broken, "AboutScreen"), 'export default () => { throw new Error("broken"); }');
  await app.restartServer(broken);
  const page = await openInstalled();
  const wasServedByWorker = () =>
    page.evaluate(() => {
      const [opening] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
      return (opening?.workerStart ?? 0) > 0;
    });
  async function reloadCleanly(): Promise<void> {
    await isUsable(page);
    await page.getByRole("button", { name: "Open menu" }).click();
    await page.getByRole("button", { name: "About Provendi" }).click();
    await page.getByRole("button", { name: "Try this screen again" }).click();
    const address = page.url();
    await page.getByRole("button", { name: "Reload Provendi" }).click();
    await page.waitForURL((url) => url.href !== address && url.searchParams.has("runtimeRecovery"));
    await isUsable(page);
  }

  await app.stopServer();
  await reloadCleanly();
  expect(await wasServedByWorker()).toBe(true);
  await app.restartServer(broken);
  await reloadCleanly();
  expect(await wasServedByWorker()).toBe(false);
  rmSync(broken, { recursive: true });
});

test("the installed Android application moves to the new build's worker without another reload", async () => {
  const page = await openInstalled();
  await app.restartServer(nextBuild);
  await page.goto(`${app.url}?provendiAndroidVersionCode=7`);
  await isServedBy(page, await buildOf(page));
  await page.waitForFunction((key) => sessionStorage.getItem(key) === null, ANDROID_WORKER_UPGRADE_KEY);
  expect(page.scriptErrors).toEqual([]);
});
