/*
 * Follows an installed app through the loss of its server, the arrival of a newer build and a
 * screen that cannot be drawn. The tests share one server, which they stop, restart or point at
 * another build's folder, and one prepared next build with its id. A test first waits until a
 * service worker serves its page, because only then can the page open without the server. After
 * each test the server is restarted, so a test may leave it stopped or on another build.
 */
import { once } from "node:events";
import { appendFileSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { ANDROID_WORKER_UPGRADE_KEY } from "../src/shell/recovery/runtimeRecovery";
import { type RunningApp, startApp } from "./support/app";
import { copyBuild, findScript, makeNextBuild } from "./support/builds";
import { typeRecipe } from "./support/recipes";
import { startHousehold } from "./support/start";
import { buildOf, endWorker, isInstalled, isServedBy } from "./support/workers";

let app: RunningApp;
let nextBuild: string;
let nextBuildId: string;
beforeAll(async () => {
  [app, nextBuild] = await Promise.all([startApp(), makeNextBuild()]);
  nextBuildId = JSON.parse(readFileSync(join(nextBuild, "release.json"), "utf8")).buildId;
  // An empty statement changes the worker's bytes but not its behaviour. Browsers compare worker
  // scripts by their bytes, so this one counts as new code even at an address that is already
  // registered.
  appendFileSync(join(nextBuild, "offline-worker.js"), "\n;");
});
afterEach(() => app.restartServer());
afterAll(async () => {
  // The server may still be serving from this folder, so it is closed before the folder is
  // removed.
  await app.close();
  rmSync(nextBuild, { recursive: true });
});

const isUsable = (page: Page) => page.waitForSelector('[data-provendi-hydrated="true"]');

async function openInstalled(): Promise<Page & { scriptErrors: string[] }> {
  const page = await app.open("phone");
  // Without this wait a test could stop the server before the worker controls the page, and the
  // next reload would find nothing.
  await isServedBy(page, await buildOf(page));
  return page;
}

/** Opens each screen of the bottom navigation and of the menu. A file that is missing makes a script error. */
async function openEveryScreen(page: Page & { scriptErrors: string[] }): Promise<void> {
  await isUsable(page);
  // Passes at once when the document holds no loading surface, since every() is true for an empty
  // list.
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
  // The camera's setup is a dialog, which would lie over all that follows.
  const names = (await menu.allTextContents()).filter((name) => name !== "Camera setup");
  // An empty list of names would skip the loop below and let the test pass without opening a
  // single menu screen.
  expect(names).toContain("About Provendi");
  for (const name of names) {
    // The menu is open on the first round. Later it is opened again only if choosing a destination
    // has closed it, because a second press on an open menu might not leave it open.
    if (!(await menu.first().isVisible())) await openMenu();
    await menu.getByText(name).click();
    await isShown();
  }
  expect(page.scriptErrors).toEqual([]);
}

/** A device that comes back to its network asks at once whether there is a newer build. */
async function reconnect(page: Page): Promise<void> {
  // Browsers report a return to the network only as a change, so the page has to be offline first.
  await page.context().setOffline(true);
  await page.context().setOffline(false);
}

test("without its server the app opens every screen and keeps what is typed, also into a newer build", async () => {
  const page = await openInstalled();
  // The reload that follows can be answered only by the worker, as nothing listens at the app's
  // address any more.
  await app.stopServer();
  await page.reload();
  await openEveryScreen(page);

  await page.getByRole("button", { name: "Recipes", exact: true }).click();
  await page.getByRole("button", { name: "Add Recipe", exact: true }).click();
  await page.getByRole("button", { name: "Add recipe manually" }).last().click();
  await typeRecipe(page, "Pea soup", [["500", "g", "peas"]]);

  await app.restartServer(nextBuild);
  await reconnect(page);
  await page.getByText("Provendi update available").waitFor();
  await page.getByRole("button", { name: "Reload now" }).click();
  await page.waitForURL(`**/framework/?appBuild=${nextBuildId}`);
  expect(await buildOf(page)).toBe(nextBuildId);
  await isUsable(page);
  await page.getByRole("button", { name: "Recipes", exact: true }).click();
  // The recipe was typed in the old build while the server was away, so finding it here shows that
  // it outlived both the missing server and the change of build.
  await page.getByText("Pea soup").first().waitFor();
  expect(page.scriptErrors).toEqual([]);
});

test("who presses the chef's hat shares as soon as the household's server is back", async () => {
  const page = await openInstalled();
  await startHousehold(page.context(), app.url);
  await app.stopServer();
  await page.reload();
  await page.getByRole("button", { name: "Shop", exact: true }).tap();
  await page.getByText("Shopping is offline").waitFor();
  await page.getByRole("button", { name: "Add Item" }).first().tap();
  await page.getByLabel("Item name").pressSequentially("candles");
  await page.getByRole("button", { name: "Add Other Item" }).tap();
  await page.getByRole("button", { name: "Finish" }).tap();
  const hat = page.getByRole("button", { name: /Show device status/ });
  // Waits until the failed check has been noticed, so that the tap below starts from a settled
  // failure and not from a check that is still running.
  await expect.poll(() => hat.getAttribute("title")).toBe("Updates could not be checked");

  await app.restartServer();
  // The browser's own network was never cut, so it reports no return when the server comes back.
  // The tap is what makes the app try again.
  await hat.tap();
  await page.getByText("Saved changes have been shared.").waitFor();
  await page.getByText("Shopping is offline").waitFor({ state: "detached" });
});

test("while its server answers everything with an error, the app still opens", async () => {
  const page = await openInstalled();
  await app.stopServer();
  const failing = createServer((_, answer) => answer.writeHead(500).end("Something is wrong."));
  // Takes over the port that the stopped server has left, so the page meets answers with status
  // 500 where it would otherwise meet a refused connection. The worker has to cope with both.
  failing.listen(Number(new URL(app.url).port), "localhost");
  await once(failing, "listening");
  try {
    await page.reload();
    await openEveryScreen(page);
  } finally {
    // close() alone refuses new connections but leaves active ones open. The port must be free
    // again before afterEach restarts the app's server on it.
    failing.closeAllConnections();
    failing.close();
  }
});

test("each worker serves its own build whole, until its last window is closed", async () => {
  const page = await openInstalled();
  const first = await buildOf(page);
  // The browser now finds new code at the running worker's address. It must not cost that worker its files.
  await app.restartServer(nextBuild);
  const renewed = await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    await registration.update();
    const worker = registration.installing;
    // Waits through state changes until the worker is no longer installing. An install that
    // succeeds would end as "installed"; "redundant" means that the new code was turned down and
    // the running worker stays. If no update was found, the result is undefined and the
    // expectation below fails.
    while (worker?.state === "installing") {
      await new Promise((resolve) => worker.addEventListener("statechange", resolve, { once: true }));
    }
    return worker?.state;
  });
  expect(renewed).toBe("redundant");

  await page.reload();
  // With the server running, the reload brings the next build's page, whose own worker installs
  // beside the first one. Once the server is stopped, the same reload gives the first build again,
  // because the first worker still controls this window.
  expect(await buildOf(page)).toBe(nextBuildId);
  await isInstalled(page, nextBuildId);
  await app.stopServer();
  await page.reload();
  expect(await buildOf(page)).toBe(first);
  await openEveryScreen(page);

  // The blank window keeps the browser context in use but is no client of the first worker, so
  // closing the app's page takes away that worker's last window.
  const reopened = await page.context().newPage();
  await page.close();
  await endWorker(reopened, first);
  // Evaluated inside the worker itself: true once the registration's active worker is the one
  // running this code. Activation comes some time after the old worker ends, hence the poll.
  const isActive = "registration.active?.scriptURL === location.href";
  const next = reopened
    .context()
    .serviceWorkers()
    .find((worker) => worker.url().endsWith(nextBuildId));
  await expect.poll(() => next?.evaluate(isActive)).toBe(true);
  // The server is still stopped, so this page can come only from the next build's worker.
  await reopened.goto(app.url);
  await isServedBy(reopened, nextBuildId);
  expect(await buildOf(reopened)).toBe(nextBuildId);
  // Caches whose names do not end in the new build's id must be gone, so the old build leaves none
  // of its files behind.
  expect((await reopened.evaluate(() => caches.keys())).filter((name) => !name.endsWith(nextBuildId))).toEqual([]);
});

test("an error while drawing leaves a way out, also without the server", async () => {
  const broken = copyBuild();
  writeFileSync(findScript(broken, "AboutScreen"), 'export default () => { throw new Error("broken"); }');
  // The broken build must be served before the app is opened, so that the worker stores the
  // failing script too.
  await app.restartServer(broken);
  const page = await openInstalled();
  const wasServedByWorker = () =>
    page.evaluate(() => {
      // workerStart is above 0 when a service worker was started or already running for the
      // navigation, and 0 when the page came without one.
      const [opening] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
      return (opening?.workerStart ?? 0) > 0;
    });
  async function reloadCleanly(): Promise<void> {
    await isUsable(page);
    await page.getByRole("button", { name: "Open menu" }).click();
    await page.getByRole("button", { name: "About Provendi" }).click();
    await page.getByRole("button", { name: "Try this screen again" }).click();
    // Kept for comparison, because on the second round the address already carries runtimeRecovery
    // from the first. Waiting for the parameter alone would then end before the reload.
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
  // The same way out takes two paths: without the server the worker has to answer the clean
  // reload, and with the server running the reload goes past the worker.
  expect(await wasServedByWorker()).toBe(false);
  rmSync(broken, { recursive: true });
});

test("the installed Android application moves to the new build's worker without another reload", async () => {
  const page = await openInstalled();
  const first = await buildOf(page);
  await app.restartServer(nextBuild);
  await page.goto(`${app.url}?provendiAndroidVersionCode=7`, { waitUntil: "networkidle" });
  await isInstalled(page, nextBuildId);
  // Ends the old worker while the page stays open. The page must then come under the new worker by
  // itself, since the test does not reload it.
  await endWorker(page, first);
  await isServedBy(page, nextBuildId);
  await page.waitForFunction((key) => sessionStorage.getItem(key) === null, ANDROID_WORKER_UPGRADE_KEY);
  expect(page.scriptErrors).toEqual([]);
});
