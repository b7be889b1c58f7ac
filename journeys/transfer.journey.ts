import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { openKitchen } from "./support/kitchen";

const PICTURE =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

async function openSection() {
  const page = await app.open();
  await button(page, "Open menu").tap();
  await page.getByRole("dialog", { name: "Provendi Menu" }).getByText("Data & Backup").tap();
  await page.getByRole("heading", { name: "Recipes & Recipe Books" }).tap();
  return page;
}

async function importRecipes(page: Page, ending: string): Promise<string> {
  await button(page, "Import Verified Recipes & Books").tap();
  const dialog = page.getByRole("dialog", { name: ending });
  const text = await dialog.getByRole(ending.includes("Stopped") ? "alert" : "status").innerText();
  await button(page, "Done").tap();
  return text;
}

test("recipes go to another kitchen in a file, and never over what is there", async () => {
  const giver = await openSection();
  const from = await openKitchen(giver);
  await from("fill", 12, 1);
  await from("change", PICTURE, 1);
  await giver.getByRole("radio", { name: "Selected recipe books" }).check();
  expect(await button(giver, "Export Recipes & Books").isDisabled()).toBe(true);
  await giver.getByRole("checkbox", { name: "Imported Recipes" }).check();
  const download = giver.waitForEvent("download");
  await button(giver, "Export Recipes & Books").tap();
  const path = join(mkdtempSync(join(tmpdir(), "provendi-transfer-")), "recipes.json");
  await (await download).saveAs(path);

  const page = await openSection();
  const kitchen = await openKitchen(page);
  const choose = async () => {
    const chooser = page.waitForEvent("filechooser");
    await button(page, "Recipes and Books file").tap();
    await (await chooser).setFiles(path);
  };
  await choose();
  await page.getByText("11 recipes found; 11 will be added").waitFor();
  expect(await importRecipes(page, "Recipes Imported Successfully")).toContain("11 recipes, 0 new books");
  expect(await kitchen("read")).toMatchObject({ recipes: 11, picture: PICTURE });

  await choose();
  await page.getByText("11 recipes found; 0 will be added").waitFor();
  expect(await button(page, "Import Verified Recipes & Books").isDisabled()).toBe(true);
  await page.getByRole("combobox", { name: "For 11 possible duplicate recipes" }).selectOption("add-copy");
  await kitchen("change", PICTURE, 1);
  expect(await importRecipes(page, "Recipe Import Stopped Safely")).toContain("changed after this preview");
  expect(await kitchen("read")).toMatchObject({ recipes: 10 });
  expect(await importRecipes(page, "Recipes Imported Successfully")).toContain("11 recipes, 0 new books");
  expect(await kitchen("read")).toMatchObject({ recipes: 21, picture: PICTURE });
  expect([...giver.scriptErrors, ...page.scriptErrors]).toEqual([]);
});
