import { afterAll, beforeAll, expect, test } from "vitest";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

test("a household makes a book with chapters on its phone, files recipes there, and says what it doesn't eat", async () => {
  const context = await app.openHousehold("phone", fillKitchen);
  const page = await context.newPage();
  const button = (name: string | RegExp) => page.getByRole("button", { name });
  const openRecipes = () =>
    page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Recipes" }).tap();

  await page.goto(app.url);
  await openRecipes();
  await button("Open Recipe Book Library").tap();
  await button("Create new Recipe Book").tap();
  await page.getByLabel("Book name").fill("Sunday");
  await button("Save Recipe Book").tap();
  for (const name of ["Roasts", "Puddings"]) {
    await page.getByLabel("New chapter").fill(name);
    await button("Create Chapter").tap();
    await page.getByText(`Created chapter: ${name}`).waitFor();
  }

  await page.getByRole("button", { name: "Add recipes", exact: true }).tap();
  for (const [chapter, titles] of [
    ["Puddings", ["Buttermilk pancakes", "Chicken pot pie"]],
    ["Roasts", ["Cottage pie", "Chicken pot pie"]],
  ] as const) {
    await button(/^Recipe book destination/).tap();
    const menu = page.getByRole("group", { name: "Recipe book destinations" });
    await menu.waitFor();
    if (!(await menu.getByRole("button", { name: chapter }).isVisible())) {
      await menu.getByRole("button", { name: "Sunday" }).tap();
    }
    await menu.getByRole("button", { name: chapter }).tap();
    for (const title of titles) {
      await button(new RegExp(`^Add .*${title} to Sunday / ${chapter}`)).tap();
      if (chapter === "Roasts" && title === "Chicken pot pie") {
        await page.getByText("It leaves Sunday / Puddings.").waitFor();
      }
      await button("Add to book").tap();
      await page.getByText(`${title} was added to Sunday / ${chapter}`).waitFor();
    }
  }

  await page.reload();
  await openRecipes();
  await button("Open Recipe Book Library").tap();
  await button("Open Sunday").tap();
  await page.getByRole("button", { name: "Roasts", exact: true }).tap();
  await expect
    .poll(() => page.locator(".pv-visual-card-title").allTextContents())
    .toEqual(["Chicken pot pie", "Cottage pie"]);

  const second = await context.newPage();
  await second.goto(app.url);
  await second.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: "Recipes" }).tap();
  const pancakes = second.locator(".pv-recipe-card", { hasText: "Buttermilk pancakes" });
  await pancakes.waitFor();
  await button("Exclude").tap();
  await page.getByPlaceholder("Search ingredients").fill("buttermilk");
  await page
    .getByRole("checkbox", { name: /^Buttermilk/ })
    .first()
    .tap();
  await pancakes.getByText("Excluded ingredients").waitFor();
  await button("Clear exclusions").tap();
  await page.getByRole("dialog").getByRole("button", { name: "Clear", exact: true }).tap();
  await pancakes.getByText("Excluded ingredients").waitFor({ state: "detached" });

  // The viewed book goes in one window, and the other moves on without losing a recipe.
  await second.getByRole("button", { name: /^Sunday: / }).tap();
  await page.getByRole("button", { name: "Exclusions", exact: true }).tap();
  await button("Open Recipe Book Library").tap();
  await button("Delete Sunday").tap();
  await page.getByRole("button", { name: "Delete", exact: true }).tap();
  await second.getByRole("button", { name: /^Master Recipe Book: Viewing/ }).waitFor();
  await pancakes.waitFor();
  await context.close();
});
