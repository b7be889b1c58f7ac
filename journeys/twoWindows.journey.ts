import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { openKitchen } from "./support/kitchen";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test("what two windows save at the same time is all there, once", async () => {
  const household = await app.newHousehold();
  const openWindow = async () => {
    const page = await household.newPage();
    await page.goto(new URL("/privacy", app.url).href);
    return openKitchen(page);
  };
  const [here, there] = [await openWindow(), await openWindow()];
  await here("fill", 0, 5000);
  await Promise.all([here("keepAdding", "here", 20, 10), there("keepAdding", "there", 20, 10)]);
  const name = (count: number) =>
    ["here", "there"].flatMap((window) => Array.from({ length: count }, (_, at) => `${window} ${at}`)).sort();
  const all = { stockRows: name(20), recipes: name(10), salt: 40 };
  for (const read of [here, there]) await expect.poll(() => read("readAdded")).toEqual(all);
});
