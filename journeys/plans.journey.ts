import { afterAll, beforeAll, expect, test } from "vitest";
import { addRecipeToOccasion } from "../src/plans/itemEditing";
import { createRecipeOccasion } from "../src/plans/planEditing";
import { readRecipeVault } from "../src/recipes/vault/vaultStore";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

test("a household plans a week on its phone, and finds each meal where it put it", async () => {
  const context = await app.openHousehold("phone", fillKitchen);
  const page = await context.newPage();
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: typeof name === "string" });
  const openPlanner = () => button("Meal planner").tap();
  const planRecipe = async (meal: string, title: string) => {
    await button(`Add meal to ${meal}`).tap();
    const top = await page.evaluate(() => scrollY);
    await button("Recipe").tap();
    // What was searched for the meal before is over.
    await expect.poll(() => page.getByPlaceholder("Search recipes").inputValue()).toBe("");
    await page.getByPlaceholder("Search recipes").fill(title);
    await button(new RegExp(`^Add .*${title} to Week`)).tap();
    await page.getByText(`${title} added to Week.`).waitFor();
    // The table is back where it stood.
    await expect.poll(async () => Math.abs((await page.evaluate(() => scrollY)) - top)).toBeLessThan(3);
  };

  await page.goto(app.url);
  await openPlanner();
  await button("Create new meal plan").first().tap();
  await button("Save Meal Plan").tap();
  await page.getByText("Type a meal plan name first. Name each mealtime before saving the plan.").waitFor();
  await page.getByLabel("Meal plan name").fill("Week");
  await page.getByLabel("Start", { exact: true }).fill("2026-06-08");
  await page.getByLabel("End", { exact: true }).fill("2026-06-14");
  await page.getByLabel("Mealtime 1", { exact: true }).fill("Breakfast");
  await button("Add mealtime").tap();
  await button("Save Meal Plan").tap();
  await page.getByText("Name each mealtime before saving the plan.").waitFor();
  await page.getByLabel("Mealtime 2", { exact: true }).fill("Supper");
  await button("Save Meal Plan").tap();

  await planRecipe("Supper on Tuesday, Jun 9, 2026", "Cottage pie");
  await planRecipe("Supper on Thursday, Jun 11, 2026", "Chicken pot pie");
  await button("Add meal to Breakfast on Wednesday, Jun 10, 2026").tap();
  await button("Ingredient").tap();
  await page.getByLabel("Search ingredients").fill("apple");
  await page
    .getByRole("group", { name: "Ingredient matches" })
    .getByRole("button", { name: /^Apple Fruit/ })
    .tap();
  await page.getByLabel("Ingredient amount for this meal").fill("6");
  await page.keyboard.press("Enter");
  await button(/^Show tools for Cottage pie/).tap();
  await button(/^Edit servings for Cottage pie/).tap();
  await page.getByRole("dialog").getByLabel("Servings").fill("9");
  await button("Save").tap();
  await button(/^Edit servings for Cottage pie/)
    .getByText("9 servings")
    .waitFor();

  const second = await context.newPage();
  await page.reload();
  await openPlanner();
  await page.getByText("6 medium").waitFor();
  expect(await page.locator(".pv-planned strong").allTextContents()).toEqual([
    "Cottage pie",
    "Apple",
    "Chicken pot pie",
  ]);
  await button(/^Show tools for Cottage pie/).tap();
  await button(/^Edit servings for Cottage pie/)
    .getByText("9 servings")
    .waitFor();

  // Another window deletes the plan while it is on show here.
  await second.goto(app.url);
  await second.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Recipes" }).tap();
  await second.getByLabel("Recipe workspace").selectOption("meal-plan");
  await second.getByRole("button", { name: "Meal Planner Diary" }).tap();
  await second.getByRole("button", { name: "Delete Week" }).tap();
  await second.getByRole("dialog").getByRole("button", { name: "Delete", exact: true }).tap();
  await page.getByText("Create a meal plan to begin.").waitFor();
});

test("a plan shops for itself, and what is cooked of it is settled everywhere", async () => {
  const context = await app.openHousehold("phone", () => {
    fillKitchen();
    const recipe = readRecipeVault().value.find(({ title }) => title === "Cottage pie")!;
    const created = createRecipeOccasion("Party");
    if (created.status === "created") addRecipeToOccasion({ occasionId: created.occasion.id, recipe, servings: 12 });
  });
  const page = await context.newPage();
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: typeof name === "string" });
  const go = (name: string) =>
    page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name }).tap();

  const rows = page.locator(".pv-shopping-row");

  await page.goto(app.url);
  await go("Shop");
  await rows.first().waitFor();
  const before = await rows.count();
  await go("Recipes");
  await page.getByLabel("Recipe workspace").selectOption("occasion");
  await page.getByLabel("Occasion name").selectOption("Party");
  await button("Add to Shop").tap();
  await expect.poll(() => rows.count()).toBeGreaterThan(before);
  // What somebody takes off stays off, though the plan still needs it.
  const planned = await rows.count();
  await rows
    .last()
    .getByRole("button", { name: /^Remove/ })
    .tap();
  await page.getByText("Its plan asks for it again").waitFor();
  await button("Remove").tap();
  await page.getByText(/removed from the shopping list\.$/).waitFor();
  await expect.poll(() => rows.count()).toBe(planned - 1);

  await page.goBack();
  await button("Cook Cottage pie").tap();
  expect(await page.getByLabel("Planned servings").inputValue()).toBe("12");
  expect(await page.getByLabel("Planned servings").isDisabled()).toBe(true);
  await button("Made This").tap();
  await page.getByRole("dialog", { name: "Finish Cooking" }).getByText("Insufficient Pantry stock").waitFor();
  await button("Finish with available stock").tap();
  await page.getByRole("dialog", { name: "Cooking Complete" }).waitFor();
  await button("Close").tap();
  await button("Return to previous screen from Cook").tap();
  await button("Cooked Cottage pie").waitFor();
  await go("Shop");
  await expect.poll(() => rows.count()).toBe(before);
});
