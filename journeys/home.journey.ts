import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { readSettingsRecords, saveSettingsRecords } from "../src/settings/settings";
import { SECONDARY_SCREENS } from "../src/shell/navigation/screens";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { MOVING, type RunningApp, startApp } from "./support/app";
import { typeRecipe } from "./support/recipes";
import { untilSaved } from "./support/saved";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
/** Recipes stays in the page while it is hidden. */
const card = (page: Page, title: string) => page.locator(".pv-recipe-card:visible", { hasText: title });

/** With a cursor that is always where the next thing is typed. */
async function stock(page: Page, ingredient: string, amount: number): Promise<void> {
  await page.locator("[type=search]:focus").waitFor();
  await page.keyboard.type(ingredient);
  await page.getByRole("option").first().tap();
  await page.locator("[role=spinbutton]:focus").waitFor();
  await page.keyboard.type(String(amount));
  await button(page, "Save").tap();
  await page.getByRole("dialog").waitFor({ state: "detached" });
}

test("a new household stocks its pantry, types in two recipes, sees what it can cook and shops for the rest", async () => {
  const page = await app.open("phone");
  await button(page, "Add my first ingredient").tap();
  await stock(page, "rice", 1000);
  await stock(page, "eggs", 6);
  // Not the whole catalogue: what was just added is in sight.
  await expect
    .poll(() => page.locator(".pv-ingredient-card .pv-visual-card-title").allTextContents())
    .toEqual(["Egg", "Rice"]);

  await button(page, "Home").tap();
  await page.getByText("2 ingredients in Pantry").waitFor();
  await button(page, "Other ways to add a recipe").tap();
  await page.getByRole("button", { name: "Add recipe manually" }).tap();
  await typeRecipe(page, "Egg fried rice", [
    ["300", "g", "rice"],
    ["4", "", "eggs"],
  ]);
  await button(page, "Add Recipe").tap();
  await page.getByRole("button", { name: "Add recipe manually" }).tap();
  await typeRecipe(page, "Chicken with rice", [
    ["500", "g", "chicken breast"],
    ["300", "g", "rice"],
  ]);

  await button(page, "Home").tap();
  await card(page, "Egg fried rice").getByText("Ready Now").waitFor();
  await card(page, "Chicken with rice").getByText("1 Ingredient Away").waitFor();
  await page.getByRole("button", { name: "1 Ingredient Away" }).first().tap();
  await card(page, "Chicken with rice").tap();
  await button(page, "To Shopping List").tap();
  const tick = page.getByRole("checkbox", { name: "Chicken Breast in trolley" });
  await tick.tap();

  await untilSaved(page);
  await page.reload();
  await card(page, "Egg fried rice").getByText("Ready Now").waitFor();
  await card(page, "Chicken with rice").getByText("1 Ingredient Away").waitFor();
  await button(page, "Pantry").tap();
  await page.locator(".pv-ingredient-card", { hasText: "Egg" }).waitFor();
  await button(page, "Shop").tap();
  await tick.waitFor();
  expect(await tick.isChecked()).toBe(true);
  expect(page.scriptErrors).toEqual([]);
});

test("from a full kitchen's Home each number and each search leads to what it speaks of", async () => {
  const page = await (await app.openHousehold("phone", fillKitchen)).newPage();
  await page.goto(app.url);
  const runOut = page.getByRole("button", { name: "Available to Stock" });
  const count = Number.parseInt(await runOut.innerText(), 10);
  await runOut.tap();
  await page.getByText("Apricot Jam").waitFor();
  await expect.poll(() => page.locator(".pv-ingredient-card").count()).toBe(count);

  await button(page, "Home").tap();
  const search = page.getByRole("combobox", { name: "Search" });
  await search.fill("e");
  await page.getByRole("option").first().waitFor();
  expect(await page.getByRole("option").count()).toBeLessThan(100);
  await search.fill("capsicum");
  await page.getByRole("option", { name: "Green Pepper" }).tap();
  await page.getByRole("dialog", { name: "Green Pepper" }).waitFor();
  await button(page, "Close viewer").tap();

  await button(page, "Home").tap();
  await search.fill("no such dish");
  await button(page, "Clear search").tap();
  await card(page, "Lentil and tomato curry").tap();
  await page.getByRole("dialog", { name: "Lentil and tomato curry" }).waitFor();
});

test("what a screen shows stays in its place while the rest arrives", async () => {
  const page = await (await app.openHousehold("tablet", fillKitchen, MOVING)).newPage();
  await page.goto(app.url);
  await card(page, "Lentil and tomato curry").waitFor();
  // As long as recipes are still counted, better ones take their place on the board.
  await page.getByText("...", { exact: true }).first().waitFor({ state: "detached" });
  await page.evaluate(() => {
    Object.assign(window, { moved: [] });
    new PerformanceObserver((list) => {
      for (const shift of list.getEntries()) if ("value" in shift) window.moved.push(Number(shift.value));
    }).observe({ type: "layout-shift" });
  });
  for (const [screen, shown] of [
    ["Pantry", ".pv-ingredient-card img"],
    ["Recipes", ".pv-recipe-card img"],
    ["Shop", ".pv-shopping-row"],
  ] as const) {
    await button(page, screen).tap();
    await page.locator(shown).first().waitFor();
    await page.waitForLoadState("networkidle");
    expect(await page.evaluate(() => window.moved.filter((share) => share > 0.001)), screen).toEqual([]);
  }
});

test("with text of twice the size no screen can be moved sideways", async () => {
  const fill = () => {
    fillKitchen();
    const unpriced = { costingEnabled: true, costingUseCheckersReferencePrices: false };
    saveSettingsRecords({ ...readSettingsRecords().merged, ...unpriced });
  };
  const width = 360;
  const page = await (await app.openHousehold("phone", fill, { viewport: { width, height: 640 } })).newPage();
  await page.goto(app.url);
  await page.addStyleTag({ content: ":root { font-size: 200% }" });
  const readWidth = () => page.evaluate(() => document.documentElement.scrollWidth);
  await card(page, "Lentil and tomato curry").tap();
  await page.getByRole("dialog").getByRole("button", { name: "Cook", exact: true }).tap();
  await page.locator(".pv-step-text").waitFor();
  for (const [screen, shown] of [
    ["Cook", ".pv-step-text"],
    ["Home", ".pv-recipe-card"],
    ["Pantry", ".pv-ingredient-card img"],
    ["Recipes", ".pv-recipe-card"],
    ["Shop", "text=No prices yet"],
  ] as const) {
    await button(page, screen).tap();
    await page.locator(shown).locator("visible=true").first().waitFor();
    expect(await readWidth(), screen).toBe(width);
  }
  for (const { label } of SECONDARY_SCREENS) {
    await button(page, "Open menu").tap();
    await page.getByRole("dialog").getByRole("button", { name: label }).tap();
    await page.getByRole("dialog").waitFor({ state: "detached" });
    await page.locator("main .pv-loading-surface").waitFor({ state: "detached" });
    await page.waitForLoadState("networkidle");
    expect(await readWidth(), label).toBe(width);
  }
  await button(page, "Open menu").tap();
  await page.getByRole("dialog").getByRole("button", { name: "Account & Connections" }).tap();
  await button(page, "Manage Devices & Sync").tap();
  await page.getByLabel("Provendi Setup").waitFor();
  expect(await readWidth(), "Devices & Sync").toBe(width);
});

declare global {
  interface Window {
    /** How much of the view moved, each time that something did. */
    moved: number[];
  }
}
