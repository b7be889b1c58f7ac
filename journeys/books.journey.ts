import { fileURLToPath } from "node:url";
import { afterAll, beforeAll, test } from "vitest";
import { bundleScript } from "../scripts/bundle";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test("a recipe book made in one window stands in the other at once, each time", async () => {
  const household = await app.newHousehold();
  const content = await bundleScript(fileURLToPath(new URL("./support/books.page.ts", import.meta.url)));
  const openWindow = async () => {
    const page = await household.newPage();
    await page.goto(new URL("/privacy", app.url).href);
    await page.addScriptTag({ content });
    return page;
  };
  const [here, there] = [await openWindow(), await openWindow()];
  await here.evaluate("provendi.showBooks()");
  for (let count = 1; count <= 20; count += 1) {
    await there.evaluate(`provendi.makeBook("Book ${count}")`);
    await here.getByText(`Book ${count}`, { exact: true }).waitFor();
  }
});
