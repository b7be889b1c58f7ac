import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { CONNECTED_MIL_INGREDIENTS } from "../src/catalogue/catalogueTables";
import { FULL_PICTURES, ingredientImageSlug, THUMBNAILS } from "../src/catalogue/display/pictures";
import { BUILT, type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test("every ingredient has its picture and thumbnail, and no picture is left over", () => {
  const slugs = CONNECTED_MIL_INGREDIENTS.map((row) => ingredientImageSlug(row.ingredientName)).sort();
  const files = slugs.map((slug) => `${slug}.jpg`).sort();
  expect(readdirSync(join(BUILT, FULL_PICTURES)).sort()).toEqual(files);
  expect(readdirSync(join(BUILT, THUMBNAILS)).sort()).toEqual(files);
  const map = JSON.parse(readFileSync(join(BUILT, "ingredient-image-map.json"), "utf8"));
  expect(Object.entries(map)).toEqual(slugs.map((slug) => [slug, `${FULL_PICTURES}${slug}.jpg`]));
});

test("the pantry shows its ingredients", async () => {
  const page = await app.open("phone", "?screen=pantry");
  const flour = page.getByRole("button", { name: "00 Flour" }).locator("img");
  await flour.waitFor();
  await expect.poll(() => flour.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBeGreaterThan(100);
  expect(await flour.getAttribute("src")).toBe(`${THUMBNAILS}00-flour.jpg`);
});
