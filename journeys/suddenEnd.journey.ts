/*
 * Checks what survives when the browser or its page ends without warning. Each test works in a
 * temporary profile folder: one browser changes something and is killed, and the next one opens
 * the same folder and looks for it. The restore test instead kills only the page's processes and
 * looks again from a new page in the same browser. Before a kill, a test waits until the app has
 * said that something is saved or, for half-typed forms, until the text is found in storage.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { STORAGE_KEYS } from "../src/storage/keys";
import { type RunningApp, startApp, WEB_ADDRESS } from "./support/app";
import { openBrowser } from "./support/browser";
import { openKitchen } from "./support/kitchen";
import { drawPage } from "./support/recipeModel";
import { typeRecipe } from "./support/recipes";

const PICTURE =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

/**
 * Shared by all browsers of one test, and replaced before the next.
 */
let profile: string;
beforeEach(() => {
  profile = mkdtempSync(join(tmpdir(), "provendi-"));
  // Vitest runs the returned function after the test. Removal is retried because processes of a
  // killed browser may hold their files a little longer.
  return () => rmSync(profile, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/**
 * Takes in IndexedDB beside cookies and localStorage, so a text is found wherever the app keeps
 * it.
 */
const readKept = async (page: Page) => JSON.stringify(await page.context().storageState({ indexedDB: true }));
/** What is typed is kept a moment later. What was said to be saved is kept by then. */
const untilKept = (page: Page, typed: string) => expect.poll(() => readKept(page)).toContain(typed);

/** The app in a browser that finds what the last one has left in its profile. */
async function openApp() {
  const browser = await openBrowser(profile);
  await browser.page.goto(`${app.url}?screen=recipes`);
  // The marker is only looked for in the document, as it need not be visible. Taps before
  // hydration could find buttons that don't answer yet.
  await browser.page.waitForSelector('[data-provendi-hydrated="true"]', { state: "attached" });
  return browser;
}

test("a recipe that was said to be saved is there after the browser's sudden end", async () => {
  const first = await openApp();
  await first.page.getByRole("button", { name: "Add recipe manually" }).tap();
  await typeRecipe(first.page, "Gran's koeksisters", [["500", "g", "flour"]]);
  // No orderly close, so whatever the browser had not kept by now is lost.
  await first.kill();

  const second = await openApp();
  await second.page.locator(".pv-recipe-card", { hasText: "Gran's koeksisters" }).waitFor();
  await second.close();
});

test("of a restore that the page's end cuts off within its stores, nothing is left", async () => {
  const { context, page, close } = await openApp();
  const kitchen = await openKitchen(page);
  await kitchen("fill", 5, 50);
  await kitchen("change", PICTURE, 120);
  // The state before the restore, which must come back unchanged at the end.
  const old = await kitchen("read");
  // Phones end a page that needs too much memory, whatever it is doing.
  await page.evaluate((last) => {
    // Only this document gets the changed setItem, so the page opened after the crash writes
    // normally. The key comes in as an argument because the function runs in the page and can't
    // see the test's imports.
    const write = Storage.prototype.setItem;
    Storage.prototype.setItem = function (key, text) {
      if (key === last) {
        // A synchronous request goes out before the loop below blocks the page, which tells the
        // test that the restore has got this far.
        const request = new XMLHttpRequest();
        request.open("GET", "/cut-off", false);
        request.send();
        // The write for this key is never reached, while those made earlier in the restore have
        // gone through.
        for (;;);
      }
      write.call(this, key, text);
    };
  }, STORAGE_KEYS.deviceProfile);
  await page.getByRole("button", { name: "Open menu" }).tap();
  await page.getByText("Data & Backup").tap();
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Backup file" }).tap();
  await (await chooser).setFiles(join(import.meta.dirname, "../src/backup/kept/2027-01.pvbackup"));
  await page.getByRole("button", { name: "Restore Verified Backup" }).tap();
  // Listens before the tap, since the request may follow it at once.
  const cutOff = page.waitForRequest(/cut-off/);
  // The tap itself never ends.
  page
    .getByRole("button", { name: "Restore Backup", exact: true })
    .tap()
    .catch(() => undefined);
  await cutOff;
  // The session belongs to the browser, because the page is stuck in its loop and can't answer.
  const session = await context.browser()!.newBrowserCDPSession();
  const { processInfo } = await session.send("SystemInfo.getProcessInfo");
  // Must be awaited from before the kill, or the event could pass unnoticed.
  const crash = page.waitForEvent("crash");
  // Only renderers are killed. The browser process lives on, and with it the context that opens
  // the next page.
  for (const { id, type } of processInfo) if (type === "renderer") process.kill(id, "SIGKILL");
  await crash;

  const next = await context.newPage();
  await next.goto(`${app.url}?screen=recipes`);
  await next.waitForSelector('[data-provendi-hydrated="true"]', { state: "attached" });
  // Equal to the earlier reading means that the writes made before the cut were undone or never
  // came to count.
  expect(await (await openKitchen(next))("read")).toEqual(old);
  await close();
});

test("a half-typed recipe comes back with the app, until it is given up", async () => {
  const first = await openApp();
  await first.page.getByRole("button", { name: "Add recipe manually" }).tap();
  // Broken off in the middle of a word, as a text still being typed would be.
  const step = "Simmer for hou";
  await first.page.getByRole("textbox", { name: "Recipe name" }).fill("Ouma's stew");
  await first.page.getByRole("textbox", { name: "Step 1", exact: true }).fill(step);
  // Nothing on the screen tells when a draft is kept, so storage itself is asked before the kill.
  await untilKept(first.page, step);
  await first.kill();

  const second = await openApp();
  // The editor opens without a tap, because the draft brings it back.
  const editor = second.page.getByRole("dialog", { name: "Add Recipe Manually" });
  await editor.waitFor();
  expect(await editor.getByRole("textbox", { name: "Recipe name" }).inputValue()).toBe("Ouma's stew");
  expect(await editor.getByRole("textbox", { name: "Step 1", exact: true }).inputValue()).toBe(step);
  // Cancel alone doesn't drop the draft; it has to be confirmed with the next button.
  await editor.getByRole("button", { name: "Cancel" }).tap();
  await second.page.getByRole("button", { name: "Discard changes" }).tap();
  await editor.waitFor({ state: "detached" });
  await second.close();
});

/** What search engines are told of it is less than its readers see. */
const SOUP = `<h1>Pea soup</h1>
  <script type="application/ld+json">{"@type":"Recipe","name":"Pea soup","recipeIngredient":["peas","onion","butter"],
  "recipeInstructions":"Fry the onion.Boil the peas."}</script>
  <p>Serves 4</p><h2>Ingredients</h2><ul><li>500 g peas</li><li>1 onion</li><li>50 g butter</li></ul>
  <h2>Method</h2><ol><li>Fry the onion.</li><li>Boil the peas.</li><li>Stir in the butter.</li></ol>`;

test("an import comes back to its review with what was corrected, until it is saved", async () => {
  const site = createServer((_request, response) => response.end(SOUP));
  // Port 0 lets the system pick a free one. The app's server is set up to accept this address as
  // part of the open web.
  await new Promise<void>((resolve) => site.listen(0, WEB_ADDRESS, resolve));
  const first = await openApp();
  await first.page.getByRole("button", { name: "Add Recipe", exact: true }).last().tap();
  await first.page.getByRole("button", { name: "Import recipe URL" }).tap();
  const link = `${WEB_ADDRESS}:${(site.address() as AddressInfo).port}/soup`;
  // The link stands within a text, as when a page is shared with its title, and the app has to
  // find it there.
  await first.page.getByLabel("Recipe page link").fill(`Pea soup http://${link}`);
  await first.page.getByRole("button", { name: "Import", exact: true }).tap();
  const title = first.page.getByLabel("Recipe title");
  await title.fill("Ouma's pea soup");
  await first.page.getByLabel("Servings").fill("6");
  // A lone "6" could turn up anywhere in storage, so the wait is for the name that goes with
  // corrected servings.
  await untilKept(first.page, "userEditedServings");
  await first.kill();

  const second = await openApp();
  expect(await second.page.getByLabel("Recipe title").inputValue()).toBe("Ouma's pea soup");
  expect(await second.page.getByLabel("Servings").inputValue()).toBe("6");
  // The amounts stand only in the visible list, as the script data says just "peas" and "butter".
  // Units are written out: "500 g" becomes "500 gram".
  for (const row of ["500 gram Peas", "50 gram Butter"]) await second.page.getByText(row).waitFor();
  const method = second.page.getByRole("textbox", { name: "Cooking Method / Instructions" });
  // The page lists three steps and its script data only two, so three lines show that the visible
  // method was taken.
  expect((await method.inputValue()).split("\n")).toHaveLength(3);
  await second.page.getByRole("button", { name: "Save Recipe" }).tap();
  // The first button opens a dialog, and the one in it saves.
  await second.page.getByRole("dialog").getByRole("button", { name: "Save Recipe" }).tap();
  await second.page.getByText("Your first recipe is saved").waitFor();
  await second.kill();

  const third = await openApp();
  await third.page.locator(".pv-recipe-card", { hasText: "Ouma's pea soup" }).waitFor();
  // Every form that is kept names its window.
  expect(await readKept(third.page)).not.toContain("windowId");
  await third.close();
  site.close();
});

test("a product that was said to be saved is in the scan history after the browser's sudden end", async () => {
  const first = await openApp();
  // Loads the pantry afresh, so it works the same in both browsers.
  const openScan = async (page: Page) => {
    await page.goto(`${app.url}?screen=pantry`);
    await page.getByRole("button", { name: "Scan", exact: true }).tap();
  };
  await openScan(first.page);
  await first.page.getByRole("button", { name: "No barcode — add front photo" }).tap();
  const chooser = first.page.waitForEvent("filechooser");
  await first.page.getByRole("button", { name: "Front from photo" }).tap();
  await (await chooser).setFiles({ name: "front.jpg", mimeType: "image/jpeg", buffer: await drawPage("green") });
  await first.page.getByRole("button", { name: "Save Product" }).tap();
  // The message is the promise under test: the kill follows it without any further wait.
  await first.page.getByText("Product saved in Saved products.").waitFor();
  await first.kill();

  const second = await openApp();
  await openScan(second.page);
  await second.page.getByRole("button", { name: "Open saved products" }).tap();
  await second.page.getByRole("button", { name: "Open Saved product", exact: true }).tap();
  // The alternative text belongs to the photo itself, so the picture must have come back and not
  // just the product's entry.
  await second.page.getByAltText("Front photo saved for this product").waitFor();
  await second.close();
});

test("photographed pages that were not handed over yet begin the next scan", async () => {
  const first = await openApp();
  const openScan = async (page: Page) => {
    await page.getByRole("button", { name: "Add Recipe", exact: true }).last().tap();
    await page.getByRole("button", { name: "Photograph or upload recipe with AI" }).last().tap();
  };
  await openScan(first.page);
  // The index starts at 0 and the app counts from 1, so green is page 1 and blue page 2.
  for (const [at, colour] of (["green", "blue"] as const).entries()) {
    const chooser = first.page.waitForEvent("filechooser");
    await first.page.getByRole("button", { name: "From photo" }).tap();
    await (await chooser).setFiles({ name: "page.jpg", mimeType: "image/jpeg", buffer: await drawPage(colour) });
    // The next photo waits until this one is taken in, which also makes the last one ready before
    // the kill.
    await first.page.getByText(`Page ${at + 1} ready`).waitFor();
  }
  await first.kill();

  const second = await openApp();
  await openScan(second.page);
  // No photo was chosen in this browser, so a second page can only come from the two kept earlier.
  await second.page.getByText("Page 2 ready").waitFor();
  await second.close();
});

test("a large kitchen keeps its last changes, and once it is erased it stays so", async () => {
  // The constant is declared below, which works because test bodies run after the whole module has
  // been evaluated.
  const picture = `data:image/png;base64,${ONE_PIXEL}`;
  const first = await openBrowser(profile);
  // The leading slash replaces the app's own path but keeps its origin, so the app later finds the
  // storage filled here.
  await first.page.goto(new URL("/privacy", app.url).href);
  const kitchen = await openKitchen(first.page);
  await kitchen("fill", 2000, 20_000);
  await kitchen("change", picture, 750);
  await first.kill();

  const second = await openApp();
  const after = await openKitchen(second.page);
  // After 2000 recipes were filled in, the change leaves 1999, along with the new picture and 750
  // for salt.
  expect(await after("read")).toEqual({ recipes: 1999, picture, salt: 750 });
  await after("eraseDevice");
  // Killed right after the erase, so a removal put off until later would show up in the next
  // browser.
  await second.kill();

  const last = await openApp();
  // No picture is expected either: toEqual would fail on one that was still there.
  expect(await (await openKitchen(last.page))("read")).toEqual({ recipes: 0, salt: 0 });
  await last.close();
});

const ONE_PIXEL = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
