/*
 * Runs the development pages in a desktop browser against a dev server with a temporary data
 * folder and a small web site of its own. The tests share one browser context, so what one stores
 * is there for the next: the soup imported by the link test is the recipe that the timing test
 * works on. The data folder is shared with the server too, and tests put files into it or read
 * what was kept there. Console messages about loose writes are gathered over the whole run and
 * judged at the end.
 */
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { startDevServer } from "../scripts/dev";
import { openPublicPage } from "../server/publicPage";
import { STORAGE_KEYS } from "../src/storage/keys";
import { LOOSE_WRITE } from "../src/storage/turns";
import { DEVICES, WEB_ADDRESS } from "./support/app";
import { openBrowser } from "./support/browser";

/**
 * The second ingredient is made of nonsense words, so the importer also meets a line it can't
 * know.
 */
const SOUP = {
  "@type": "Recipe",
  name: "Pea soup",
  recipeIngredient: ["500 g peas", "2 florps of zibble"],
  recipeInstructions: "Simmer for 20 minutes.",
};
const folder = (name: string) => mkdtempSync(join(tmpdir(), `provendi-${name}-`));
const dataFolder = folder("dev");

let site: Server;
let web: string;
let server: Awaited<ReturnType<typeof startDevServer>>;
let browser: Awaited<ReturnType<typeof openBrowser>>;
/**
 * Filled by the listener on the context, which hears the pages of all tests, and checked once
 * after the last of them.
 */
const looseWrites: string[] = [];

beforeAll(async () => {
  site = createServer(({ url }, response) => {
    if (url !== "/soup") response.writeHead(404).end();
    else response.end(`<script type="application/ld+json">${JSON.stringify(SOUP)}</script>`);
  });
  // Port 0 lets the system pick a free one. The number is known only once the server listens,
  // hence the wait before the address is read.
  await new Promise<void>((resolve) => site.listen(0, WEB_ADDRESS, resolve));
  web = `http://${WEB_ADDRESS}:${(site.address() as AddressInfo).port}`;
  const openPage: typeof openPublicPage = (address, options) =>
    openPublicPage(address, { ...options, isAllowed: (ip) => ip === WEB_ADDRESS });
  server = await startDevServer({ port: 0, dataFolder, openPage });
  browser = await openBrowser(folder("profile"), DEVICES.desktop);
  browser.context.on("console", (message) => {
    if (message.text().includes(LOOSE_WRITE)) looseWrites.push(message.text());
  });
});
afterAll(async () => {
  await browser.close();
  await server.close();
  site.close();
  // Checked last, so that a failure here leaves no browser or server running.
  expect(looseWrites).toEqual([]);
});

const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true }).click();

/**
 * Pages opened here share local storage with each other, as two tabs of one browser do.
 */
async function open(address: string, opened = browser): Promise<Page> {
  const page = await opened.context.newPage();
  await page.goto(server.url + address);
  return page;
}

test("an empty pantry is filled once, and what has stock keeps it", async () => {
  const page = await open("/framework/dev/stock-seeder?auto=1");
  await page.getByText("Test stock ready").waitFor();
  await page.waitForURL(/\/framework\/\?fresh=/);
  const readLedger = () => page.evaluate((key) => localStorage.getItem(key), STORAGE_KEYS.pantryStockLedger);
  const seeded = await readLedger();
  await page.goto(`${server.url}/framework/dev/stock-seeder`);
  await press(page, "Fill zero stock");
  await page.getByText("0 zero-stock ingredients received test quantities.").waitFor();
  // The stored text is compared as it is, so even a rewrite with equal amounts but new times would
  // show.
  expect(await readLedger()).toBe(seeded);
  await page.close();
});

test("links are tested with the app's own importer, and each can be imported from there", async () => {
  const page = await open("/framework/dev/link-tester");
  // One link for each outcome: a readable recipe, a missing page, an address in a private network,
  // and text that isn't a link. Together they make the 4 on the button.
  const links = [`${web}/soup`, `${web}/gone`, "http://192.168.0.1/", "soup"];
  await page.getByLabel("Recipe, video, article, or website URLs").fill(links.join("\r\n"));
  await press(page, "Run Test (4)");
  await page.getByRole("heading", { name: "Pea soup" }).waitFor();
  await page.getByText("Success 50").waitFor();
  await page.getByText("There is no page at this link.").first().waitFor();
  await page.getByText("This link leads into your own network.").first().waitFor();
  await page.getByText("This is no web link.").first().waitFor();

  await press(page, "Open in Provendi Review");
  await press(page, "Import recipe");
  expect(await page.getByLabel("Recipe title").inputValue()).toBe("Pea soup");
  await press(page, "Save Recipe");
  await page.getByRole("dialog").getByRole("button", { name: "Save Recipe" }).click();
  // The form disappears once the recipe is saved; closing the page sooner could cut that off, and
  // the next test needs the recipe.
  await page.getByLabel("Recipe title").waitFor({ state: "hidden" });
  await page.close();
});

// Needs exactly the one recipe that the link test saved, so it can't run alone or before it.
test("a captured kitchen guards new times, and a title that was corrected meanwhile stays", async () => {
  const times = await open("/framework/dev/recipe-timing-maintenance");
  await times.getByText("The pre-change backup does not match the current recipe library.").waitFor();
  expect(await times.getByRole("button", { name: "Apply verified missing timings" }).isDisabled()).toBe(true);

  const capture = await open("/admin/help-capture");
  await press(capture, "Capture Current App State");
  await capture.getByText("Capture state saved to").waitFor();
  const readRecipes = () =>
    times.evaluate((key) => JSON.parse(localStorage.getItem(key) ?? "[]"), STORAGE_KEYS.recipes);
  // The id was given when the recipe was saved, so the update can be written only after reading it
  // back.
  const [{ id: recipeId }] = await readRecipes();
  const updates = [{ recipeId, replaceFields: ["cookMinutes"], cookMinutes: 25 }];
  writeFileSync(join(dataFolder, "dev/recipe-timing-updates.json"), JSON.stringify(updates));

  await times.reload();
  await times.getByText("Safety snapshot saved: 1 recipes at").waitFor();
  // The title changes in another tab after the maintenance page has loaded. Applying must
  // therefore start from what is stored now: writing back the copy read earlier would undo the new
  // title.
  await capture.evaluate((key) => {
    const [recipe] = JSON.parse(localStorage.getItem(key)!);
    localStorage.setItem(key, JSON.stringify([{ ...recipe, title: "Green pea soup" }]));
  }, STORAGE_KEYS.recipes);
  await press(times, "Apply verified missing timings");
  await times.getByText("Applied 1 verified timing field update(s) across 1 recipe(s).").waitFor();
  expect(await readRecipes()).toMatchObject([{ title: "Green pea soup", timing: { cookMinutes: 25 } }]);
  await press(times, "Apply verified missing timings");
  // The cooking time is already 25 minutes, so a second run finds nothing to change.
  await times.getByText("Applied 0 verified timing field update(s) across 0 recipe(s).").waitFor();
  const kept = readdirSync(join(dataFolder, "dev")).filter((name) => name.startsWith("recipes-after"));
  expect(readFileSync(join(dataFolder, "dev", kept[0]!), "utf8")).toContain("Green pea soup");
});

test("curated links are all there on a slow line, and links that can't be read are kept", async () => {
  const page = await open("/show-me-how-admin");
  await page.getByRole("searchbox", { name: "Search" }).fill("braising");
  await page.getByLabel("Status of Braising").selectOption("Checked");
  // A status of "Checked" doesn't hold while there is no link to check.
  expect(await page.getByLabel("Status of Braising").inputValue()).toBe("not-added");
  await page.getByLabel("Video link for Braising").fill("https://videos.example/braising");
  await page.getByText("1 / 301 links added").waitFor();
  await press(page, "Save");
  await page.getByText("Saved 1 links in this browser.").waitFor();

  // The list arrives a second late, so the page has to bring it together with the stored link
  // whichever is there first.
  await page.route("**/show-me-how-items.json", async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.continue();
  });
  await page.reload();
  await page.getByText("1 / 301 links added").waitFor();

  const key = "provendi-show-me-how-links";
  await page.evaluate((name) => localStorage.setItem(name, "{damaged"), key);
  await page.reload();
  await page.getByText("The stored links can't be read.").waitFor();
  await page.getByText("0 / 301 links added").waitFor();
  // Text that can't be read must be left exactly as it was, not replaced by an empty set of links.
  expect(await page.evaluate((name) => localStorage.getItem(name), key)).toBe("{damaged");
});

test("the review of a till slip can be looked at, down to its last missing thing", async () => {
  const page = await open("/framework/dev/till-slip-review?invalid=1");
  const confirm = page.getByRole("button", { name: "Confirm Receipt" });
  await page.getByLabel("Include Kitchen Foil").waitFor();
  expect(await page.getByLabel("Line total of Kitchen Foil").inputValue()).toBe("0.00");
  for (const name of ["Brown Onion", "Full Cream Milk"]) {
    // Each round clears one missing label. The button must still be disabled at the start of the
    // second, when one is left.
    expect(await confirm.isDisabled()).toBe(true);
    await press(page, `${name}: scan and save its product label before confirming the receipt.`);
    await page.getByLabel("Purchase type").selectOption("Receipt only");
  }
  // The click waits until the button is enabled, which proves that nothing else was missing.
  await confirm.click();
  await page.close();
});
