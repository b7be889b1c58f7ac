/*
 * Takes files, the network or the server away from a running page and checks how it recovers: by
 * opening itself anew under an address with runtimeRecovery in it, by offering "Try again", or by
 * asking for the file once more. A marker in the session storage holds the time of the last
 * recovery, and it keeps a page from opening anew twice within 12 seconds. The tests read that
 * marker, count page openings and move the page's clock, so that no real waiting is needed. They
 * share one app and one build folder, so whatever is deleted from the folder has to be put back.
 */
import { readFileSync, rmSync, writeFileSync } from "node:fs";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { RUNTIME_RECOVERY_MARKER_KEY } from "../src/shell/recovery/runtimeRecovery";
import { type RunningApp, startApp } from "./support/app";
import { copyBuild, findScript } from "./support/builds";
import { typeRecipe } from "./support/recipes";

// On localhost there is no offline worker: every file comes from the server.
const folder = copyBuild();
let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ folder, host: "localhost" });
});
// The app is closed first, as it serves its files from the folder that is then removed.
afterAll(async () => {
  await app.close();
  rmSync(folder, { recursive: true });
});

/**
 * The function runs inside the page and can't see this module's constants, so the key is handed
 * over as an argument. Session storage outlives a reload of the same tab, which is why the marker
 * can be read after a recovery.
 */
const readMarker = (page: Page) => page.evaluate((key) => sessionStorage.getItem(key), RUNTIME_RECOVERY_MARKER_KEY);
const isUsable = (page: Page) => page.waitForSelector('[data-provendi-hydrated="true"]');

/**
 * Waiting until the page is usable matters because this is also called right after a recovery,
 * when the new page may not react to clicks yet.
 */
async function openAbout(page: Page): Promise<void> {
  await isUsable(page);
  await page.getByRole("button", { name: "Open menu" }).click();
  await page.getByRole("button", { name: "About Provendi" }).click();
}

test("a screen whose file is gone opens the page anew, once in 12 seconds; then it says so and tries again", async () => {
  const file = findScript(folder, "AboutScreen");
  // The bytes are kept so that the very same file can be written back further down.
  const code = readFileSync(file);
  rmSync(file);
  const page = await app.open("phone");
  // However long each step takes, all of it happens at one moment.
  await page.clock.setFixedTime(new Date());
  // The server's own build id is asked for, because the recovery address must name the build that
  // is live.
  const live = await page.evaluate(() => fetch("/api/app-version").then((answer) => answer.json()));
  await openAbout(page);
  await page.waitForURL(/runtimeRecovery=\d+/);
  expect(new URL(page.url()).searchParams.get("appBuild")).toBe(live.buildId);

  const marker = await readMarker(page);
  // The clock stands still, so this second failure comes 0 ms after the first recovery. The page
  // must stay, offer "Try again" and leave the marker as it was.
  await openAbout(page);
  const tryAgain = page.getByRole("button", { name: "Try again" });
  await tryAgain.waitFor();
  expect(await readMarker(page)).toBe(marker);

  const address = page.url();
  const attempt = JSON.parse(marker ?? "");
  // Ages the marker to one millisecond past the limit: an "at" of 1,000,000 becomes 987,999, which
  // is 12,001 ms before the page's fixed time.
  const past = JSON.stringify({ ...attempt, at: attempt.at - 12_001 });
  await page.evaluate(([key, value]) => sessionStorage.setItem(key, value), [
    RUNTIME_RECOVERY_MARKER_KEY,
    past,
  ] as const);
  await tryAgain.click();
  // The address already has runtimeRecovery in it from the first time, so a pattern would match at
  // once. Only a different address proves another opening.
  await page.waitForURL((url) => url.href !== address);

  // This recovery has left a fresh marker, so the file that is still gone leads to "Try again" and
  // not to a third opening.
  await openAbout(page);
  await tryAgain.waitFor();
  writeFileSync(file, code);
  // Some browsers remember a missing file by its address.
  const renewed = page.waitForRequest(/AboutScreen-.*again=1/);
  // This time the file is there again, and the screen opens in place. The request is awaited from
  // before the click, so it can't be missed.
  await tryAgain.click();
  await Promise.all([renewed, page.getByText("Version", { exact: true }).waitFor()]);
});

test("records whose reader is gone open the page anew too", async () => {
  // The page is made by hand because the route has to be in place before the first address is
  // opened.
  const page = await (await app.newHousehold()).newPage();
  // Just one request fails. The page that is opened anew gets the file and becomes usable.
  await page.route("**/startupRecipes-*", (route) => route.fulfill({ status: 404 }), { times: 1 });
  await page.goto(app.url);
  await page.waitForURL(/runtimeRecovery=/);
  await isUsable(page);
});

test("a recipe is saved also when the build's files have gone while it was typed", async () => {
  const page = await app.open("phone");
  await page.getByRole("button", { name: "Recipes", exact: true }).click();
  await page.getByRole("button", { name: "Add Recipe", exact: true }).click();
  await page.getByRole("button", { name: "Add recipe manually" }).last().click();
  await page.getByRole("textbox", { name: "Recipe name" }).waitFor();
  // The code that saves comes with the form. What the page fetches for itself when it is idle may take longer.
  await page.waitForFunction(() =>
    ["upkeep-", "timingRefresh-"].every((file) =>
      performance.getEntriesByType("resource").some(({ name }) => name.includes(file)),
    ),
  );
  // From the next line on, whatever is asked of the build is gone. Anything still on its way here
  // would fail for a reason that this test isn't about.
  await page.waitForLoadState("networkidle");
  await page.route("**/build/**", (route) => route.fulfill({ status: 404 }));
  await typeRecipe(page, "Pea soup", [["500", "g", "peas"]]);
  await page.getByText("Pea soup").first().waitFor();
});

test("a service whose file is gone tries again and again, and never opens the page anew", async () => {
  const page = await (await app.newHousehold()).newPage();
  await page.route("**/availabilityService-*", (route) => route.fulfill({ status: 404 }));
  // The first try has no query in its address and the second ends in again=1, so the two patterns
  // can't both match one request. Both are awaited before the page opens.
  const first = page.waitForRequest(/availabilityService-[^?]*$/);
  const second = page.waitForRequest(/availabilityService-.*again=1/);
  // With the page's clock in hand, the pause before the next try passes at once when 2 seconds are
  // skipped.
  await page.clock.install();
  await page.goto(app.url);
  await first;
  await page.clock.fastForward(2000);
  await second;
  expect(await readMarker(page)).toBeNull();
});

test("a server that doesn't answer can't hold a recovery up, and without a network there is none", async () => {
  const page = await app.open("phone");
  await page.route("**/AboutScreen-*", (route) => route.fulfill({ status: 404 }));
  // Changes just what the page is told; the network itself goes on working. The property has to
  // stay configurable, or the second call could not define it again.
  const sayOnline = (onLine: boolean) =>
    page.evaluate((value) => Object.defineProperty(navigator, "onLine", { value, configurable: true }), onLine);
  await sayOnline(false);
  await openAbout(page);
  await page.getByRole("button", { name: "Try again" }).waitFor();
  expect(await readMarker(page)).toBeNull();

  await sayOnline(true);
  // Read from the page itself, since the server is about to fall silent. The recovery address must
  // then carry this build.
  const build = await page.locator('meta[name="provendi-build"]').getAttribute("content");
  // A handler that does nothing leaves the request open without an answer, which is harder on a
  // page than an error would be.
  await page.route("**/api/**", () => {});
  await page.getByRole("button", { name: "Try again" }).click();
  await page.waitForURL(`**/framework/?appBuild=${build}&runtimeRecovery=*`);
});

test("the installed Android application opens anew when its page never starts", async () => {
  const page = await (await app.newHousehold()).newPage();
  let hangs = true;
  // While hangs is true the script's request is left unanswered. Setting it to false later doesn't
  // free that request; it lets the next page's request through.
  await page.route("**/index-*.js", (route) => (hangs ? undefined : route.continue()));
  await page.clock.install();
  // Waiting for the load event would take forever, as a script of the page never arrives.
  await page.goto(`${app.url}?provendiAndroidVersionCode=7`, { waitUntil: "commit" });
  await page.waitForFunction(() => document.readyState === "interactive");
  hangs = false;
  // After 8 seconds without a start the page opens anew, and the version code 7 must still be in
  // its address.
  await page.clock.fastForward(8000);
  await page.waitForURL(/provendiAndroidVersionCode=7&.*runtimeRecovery=/);
  await isUsable(page);
});

test("an offline worker from another time ends on localhost, with one reload", async () => {
  const page = await app.open("phone");
  await isUsable(page);
  // Puts a worker in control by hand. The listener is added before the registration, as control
  // could change hands before anyone listens.
  await page.evaluate(async () => {
    const build = document.querySelector<HTMLMetaElement>('meta[name="provendi-build"]')?.content;
    const taken = new Promise((resolve) => navigator.serviceWorker.addEventListener("controllerchange", resolve));
    await navigator.serviceWorker.register(`/offline-worker.js?v=${build}`);
    await taken;
  });
  let openings = 0;
  page.on("request", (request) => {
    if (request.isNavigationRequest()) openings += 1;
  });
  await page.reload();
  await page.waitForFunction(() => navigator.serviceWorker.controller === null);
  await isUsable(page);
  // One opening is the test's own reload, the other is the single one that ends the worker. A
  // third would mean that the page reloads more than it needs to.
  expect(openings).toBe(2);
  // Adds up registrations and caches, so 0 means that both are gone. It is polled because the
  // cleaning may still be going on when the page is usable.
  const countTraces = () =>
    page.evaluate(async () => {
      const registrations = await navigator.serviceWorker.getRegistrations();
      return registrations.length + (await caches.keys()).length;
    });
  await expect.poll(countTraces).toBe(0);
});

test("a first visit whose files can't be had goes on by itself: once there is a network, and else once in 12 seconds", async () => {
  const context = await app.newHousehold();
  const page = await context.newPage();
  let isAway = true;
  await page.route("**/build/**/*.js", async (route) => {
    if (!isAway) return route.continue();
    // The network goes away only once the document has been read in full. Cutting it earlier could
    // spoil the page itself and not just its scripts.
    await page.waitForFunction(() => document.readyState !== "loading");
    await context.setOffline(true);
    return route.abort("internetdisconnected");
  });
  let openings = 0;
  page.on("request", (request) => {
    if (request.isNavigationRequest()) openings += 1;
  });
  await page.clock.install();
  await page.goto(app.url);
  // A whole minute offline must not lead to an opening, as there is nothing to be had.
  await page.clock.fastForward(60_000);
  expect(openings).toBe(1);
  await context.setOffline(false);
  await page.waitForURL(/runtimeRecovery=/, { waitUntil: "commit" });

  await page.unroute("**/build/**/*.js");
  // The second half has a network, but the scripts are missing on the server until isAway is
  // false.
  await page.route("**/build/**/*.js", (route) => (isAway ? route.fulfill({ status: 404 }) : route.continue()));
  await page.reload();
  const address = page.url();
  await page.clock.fastForward(10_000);
  // The three so far are the first visit, the recovery when the network came back and the reload
  // above. At 10 seconds the limit of 12 isn't reached, so the address is unchanged.
  expect([openings, page.url()]).toEqual([3, address]);
  isAway = false;
  // 10 and 2 seconds make the 12, and the fourth opening finds its files.
  await page.clock.fastForward(2000);
  await page.waitForURL((url) => url.href !== address);
  await isUsable(page);
  expect(openings).toBe(4);
  await context.close();
});
