/*
 * Restores a backup of an earlier version through the app's own menu and checks the stock, prices,
 * list and trips that come of it. The first test does so offline and twice, then undoes purchases
 * and stocks a trip; the second damages one trip and carries the result on through a new backup.
 * Both use write to put the backup on disk and restore to hand it to the page, and compare what
 * openKitchen reads with EARLIER_AMOUNTS. The app and the temporary folder are shared by both
 * tests.
 */
import { mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { PlainRecord } from "../src/base/guards";
import { type RunningApp, startApp } from "./support/app";
import { EARLIER_AMOUNTS, makeEarlierBackup } from "./support/earlierKitchen";
import { openKitchen } from "./support/kitchen";
import { buildOf, isServedBy } from "./support/workers";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const look = async (page: Page, name: string) => {
  if (process.env.LOOK) await page.screenshot({ path: `${process.env.LOOK}/${name}.png` });
};
/**
 * Text has to match the whole name, while a pattern may match a part of it. The patterns serve
 * buttons of which only the beginning is known, such as "Close " or "Undo Cake flour".
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: typeof name === "string" }).last();
const held = async (page: Page) => (await openKitchen(page))("readHeld");

const folder = mkdtempSync(join(tmpdir(), "provendi-earlier-"));

/**
 * The file name is fixed, so each call replaces the backup written before it.
 */
function write(backup: object = makeEarlierBackup()): string {
  const path = join(folder, "earlier.json");
  writeFileSync(path, JSON.stringify(backup));
  return path;
}

/**
 * The default for path is evaluated on every call without one, so such a call writes the unchanged
 * backup afresh. The success dialog is still open on return: the caller has to reload the page or
 * press "Done" before going on beneath it.
 */
async function restore(page: Page, path = write()): Promise<void> {
  await button(page, "Open menu").tap();
  await page.getByRole("dialog", { name: "Provendi Menu" }).getByText("Data & Backup").tap();
  // Listening begins before the tap and is awaited after it; a chooser that opened before anyone
  // listened would be missed.
  const chooser = page.waitForEvent("filechooser");
  await button(page, "Backup file").tap();
  await (await chooser).setFiles(path);
  await button(page, "Restore Verified Backup").tap();
  await button(page, "Restore Backup").tap();
  await look(page, "earlier-0-restored");
  await page.getByRole("dialog", { name: "Backup Restored Successfully" }).waitFor();
}

async function openTrips(page: Page): Promise<void> {
  await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Shop" }).tap();
  // The button's name changes with its state, so both names are accepted. It is tapped only while
  // collapsed, since a tap on an expanded card would close it again.
  const card = page.getByRole("button", { name: /(Expand|Collapse) shopping trips/ });
  await card.waitFor();
  if ((await card.getAttribute("aria-expanded")) === "false") await card.tap();
  await page.getByText("Select all shown").waitFor();
}

test("without a network, the purchases of an earlier version count once, can be undone, and its trips can be stocked", async () => {
  const page = await app.open();
  // This has to come before the network is cut: the reloads further down can then only be answered
  // from what the browser already keeps.
  await isServedBy(page, await buildOf(page));
  await page.context().setOffline(true);
  await restore(page);
  expect(await held(page)).toEqual(EARLIER_AMOUNTS);
  await page.reload();
  expect(await held(page)).toEqual(EARLIER_AMOUNTS);
  // The same backup is restored a second time. The purchases in it must not be added again, so the
  // amounts stay as they were after the first time.
  await restore(page);
  await page.reload();
  expect(await held(page)).toEqual(EARLIER_AMOUNTS);

  const shopping = async () => (await openKitchen(page))("readShopping");
  expect(await shopping()).toEqual({ trips: 5, prices: [2599], list: [] });
  await openTrips(page);
  await look(page, "earlier-1-trips");
  await page.locator(".pv-trip-open", { hasText: "2 purchased items" }).tap();
  await button(page, "Open receipt review").tap();
  for (const name of ["Cake flour", "Dishwasher tablets"]) {
    // The name is only the beginning of the button's label, hence the pattern. A second button
    // then confirms the undoing, and its message is awaited before the next purchase is taken.
    await button(page, new RegExp(`^Undo ${name}`)).tap();
    await button(page, "Undo purchase").tap();
    await page.getByText(`${name} removed from stock. Other purchases are kept.`).first().waitFor();
  }
  await look(page, "earlier-2-undone");
  // Relies on the order in which EARLIER_AMOUNTS lists its keys: the flour has to stay first.
  const [flour] = Object.keys(EARLIER_AMOUNTS) as [string];
  // Only the two undone purchases may change the stock: flour falls to 250 and tablets to 3, and
  // whatever else was held keeps its amount.
  expect(await held(page)).toEqual({ ...EARLIER_AMOUNTS, [flour]: 250, tablets: 3 });
  await button(page, /^Close /).tap();
  // The price counts no more, and the ticked row is back.
  expect(await shopping()).toEqual({ trips: 5, prices: [], list: ["Dishwasher tablets"] });

  // Its pages had been shared one by one.
  await page.locator(".pv-trip-open", { hasText: "Harbour Market" }).tap();
  await button(page, "See original photos").tap();
  await page.getByAltText("Original till-slip page 2").waitFor();
  await button(page, /^Close /).tap();
  await look(page, "earlier-3-shared");
  await button(page, /^Close /).tap();

  await page.locator(".pv-trip-open", { hasText: "Old Mill" }).tap();
  await page.getByText("Finish on Android").waitFor();
  await look(page, "earlier-3-without-slip");
  // The count is taken without waiting, so it means something only because "Finish on Android" has
  // been seen just before.
  expect(await button(page, "Stock Pantry").count()).toBe(0);
  await button(page, /^Close /).tap();

  // A tap needs exactly one match, so the Old Mill trip is ruled out in case it shows the same
  // number of items.
  await page.locator(".pv-trip-open", { hasText: "4 purchased items" }).filter({ hasNotText: "Old Mill" }).tap();
  await button(page, "Stock Pantry").tap();
  await button(page, "Keep on receipt only: Sunlight").tap();
  await button(page, "Skip: Auntie's secret sauce").tap();
  await button(page, "Skip: Blue thingies").tap();
  await look(page, "earlier-4-stock");
  await button(page, "Stock Pantry").tap();
  await page.getByText("1 food item(s) stocked. 0 household item(s) saved. 3 skipped.").waitFor();
  // With three of the four rows skipped, Cake flour is the one that gets stocked: the 250 left
  // after the undoing grow by 1000 to 1250. Other entries aren't compared here.
  expect(await held(page)).toMatchObject({ [flour]: 1250 });
  expect(page.scriptErrors).toEqual([]);
});

test("a damaged trip is named and all others are taken over, as they are in a backup made afterwards", async () => {
  const { data, ...backup } = makeEarlierBackup();
  const [mixed, ...others] = data.shoppingHistory as readonly PlainRecord[];
  const [flour, tablets] = mixed!.stockTargets as readonly PlainRecord[];
  // Only the flour's quantity is spoilt, with a word where an amount belongs. The tablets of the
  // same trip and the remaining trips stay as they were.
  const damaged = { ...mixed, stockTargets: [{ ...flour, facts: { quantity: "many" } }, tablets] };
  const page = await app.open();
  await restore(page, write({ ...backup, data: { ...data, shoppingHistory: [damaged, ...others] } }));
  await look(page, "earlier-8-damaged");
  await page.getByText("AI-ai").first().waitFor();
  // The damage to the trip must not cost any stock: the amounts are the same as from the undamaged
  // backup.
  expect(await held(page)).toEqual(EARLIER_AMOUNTS);
  await button(page, "Done").tap();
  const download = page.waitForEvent("download");
  await button(page, "Make Full Backup").tap();
  const path = join(folder, "afterwards.pvbackup");
  await (await download).saveAs(path);
  const other = await app.open();
  // The new backup has to bring along both the stock and the notice about the damaged trip, so
  // both are checked again on a page opened for it.
  await restore(other, path);
  await other.getByText("AI-ai").first().waitFor();
  expect(await held(other)).toEqual(EARLIER_AMOUNTS);
});
