/*
 * Lets two pages of one household save and read at the same time, and shows that neither loses the
 * other's work. Both tests share one running app but open a household of their own. The pages are
 * driven through the functions that openKitchen returns, which take an action's name and its
 * arguments.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { openKitchen } from "./support/kitchen";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

/** Two pages of one household's browser. */
async function openWindows() {
  const household = await app.newHousehold();
  const pages = [await household.newPage(), await household.newPage()] as const;
  for (const page of pages) await page.goto(new URL("/privacy", app.url).href);
  return { page: pages[0], here: await openKitchen(pages[0]), there: await openKitchen(pages[1]) };
}

test("what two windows save at the same time is all there, once", async () => {
  const { here, there } = await openWindows();
  await here("fill", 0, 5000);
  await Promise.all([here("keepAdding", "here", 20, 10), there("keepAdding", "there", 20, 10)]);
  const name = (count: number) =>
    ["here", "there"].flatMap((window) => Array.from({ length: count }, (_, at) => `${window} ${at}`)).sort();
  // name(20) gives 40 names, from "here 0" to "there 19", sorted as text. Equality with the whole
  // list fails on a lost row as well as on a doubled one.
  const all = { stockRows: name(20), recipes: name(10), salt: 40 };
  for (const read of [here, there]) await expect.poll(() => read("readAdded")).toEqual(all);
});

test("a recipe book made in one window stands in the other at once, each time", async () => {
  const { page, here, there } = await openWindows();
  await here("showBooks");
  for (let count = 1; count <= 20; count += 1) {
    await there("makeBook", `Book ${count}`);
    // Waiting inside the loop makes each book arrive before the next is made.
    await page.getByText(`Book ${count}`, { exact: true }).waitFor();
  }
});
