import type { Page } from "playwright-core";
import { button, type HelpPicture, openScreen } from "./picture";

const openRecipes = (page: Page) => openScreen(page, "Recipes");
const dialog = (page: Page) => page.getByRole("dialog").last();

async function openWorkspace(page: Page, name: string): Promise<void> {
  await openRecipes(page);
  await page.getByLabel("Recipe workspace").selectOption(name);
}

async function openRecipe(page: Page, name: RegExp): Promise<void> {
  await openRecipes(page);
  await page.getByRole("button", { name }).first().click();
}

const listRow = (page: Page, name: string) => page.getByRole("listitem").filter({ hasText: name });
const firstMealtime = (page: Page) => page.getByRole("textbox", { name: /^Mealtime/ }).first();

const BOBOTIE = /^Bobotie with yellow rice/;
const PANCAKES = /^Buttermilk pancakes/;

export const recipesPictures: readonly HelpPicture[] = [
  // The start screen shows it as well.
  {
    src: "/help/04-recipes.png",
    scale: 1,
    open: openRecipes,
    controls: (page) => [
      page.getByLabel("Recipe workspace"),
      button(page, "Open Recipe Book Library"),
      button(page, "List view"),
      button(page, "Add Recipe"),
      page.getByRole("button", { name: /^Ready Now/ }),
      page.getByRole("button", { name: BOBOTIE }),
    ],
  },
  {
    src: "/help/04-recipes-library.png",
    async open(page) {
      await openRecipes(page);
      await button(page, "Open Recipe Book Library").click();
      return page.getByRole("region", { name: "Recipe Book Library" });
    },
    controls: (page) => [
      button(page, "Create new Recipe Book"),
      listRow(page, "Family favourites").getByRole("button", { name: /^Edit/ }),
      listRow(page, "Family favourites").getByRole("checkbox"),
    ],
  },
  {
    src: "/help/04-planning.png",
    async open(page) {
      await openWorkspace(page, "Meal planner");
      await page.getByRole("button", { name: /^Create new/ }).click();
      await page.getByLabel("Meal plan name").fill("Next week");
      await firstMealtime(page).fill("Dinner");
      return page.locator(".pv-new-plan");
    },
    controls: (page) => [
      page.getByLabel("Meal plan name"),
      page.getByLabel("End", { exact: true }),
      firstMealtime(page),
      button(page, "Add mealtime"),
    ],
  },
  {
    src: "/help/04-recipes-organize.png",
    async open(page) {
      await openRecipes(page);
      await button(page, "Add recipes to a book").click();
      await page.getByRole("button", { name: /^Recipe book destination/ }).click();
      const places = page.getByRole("group", { name: "Recipe book destinations" });
      await places.getByRole("button", { name: "Family favourites", exact: true }).click();
      await places
        .getByRole("group", { name: /chapters$/ })
        .getByRole("button")
        .first()
        .click();
      return [page.locator(".pv-destination-about"), page.locator(".pv-card-frame").nth(1)];
    },
    controls: (page) => [
      page.getByRole("button", { name: /^Recipe book destination/ }),
      page
        .locator(".pv-card-frame")
        .getByTitle(/^Add to/)
        .first(),
    ],
  },
  {
    src: "/help/04-add-recipe-menu.png",
    async open(page) {
      await openRecipes(page);
      await button(page, "Add Recipe").click();
      return page.getByRole("region", { name: "Add Recipe" });
    },
  },
  {
    src: "/help/04-received-recipe-scans.png",
    async open(page) {
      await openRecipes(page);
      await button(page, "Add Recipe").click();
      await button(page, "Photograph or upload recipe with AI").click();
      return [button(page, "From photo"), page.getByRole("tablist", { name: "Scan type" })];
    },
    controls: (page) => [button(page, "From photo"), page.getByRole("tab", { name: "Recipe" })],
  },
  {
    src: "/help/04-occasion.png",
    async open(page) {
      await openWorkspace(page, "Occasion");
      await listRow(page, "Gran's birthday").getByRole("button", { name: /^Open/ }).click();
      return [page.locator(".pv-plan-top"), page.getByRole("article").first()];
    },
    controls: (page) => [
      page.getByLabel("Occasion name"),
      button(page, "Edit"),
      page.getByRole("button", { name: /^Edit servings for/ }).first(),
      page.getByRole("button", { name: /from this occasion$/ }).first(),
    ],
  },
  {
    src: "/help/04-meal-plan.png",
    async open(page) {
      await openWorkspace(page, "Meal planner");
      await page
        .getByRole("button", { name: /tools for/ })
        .first()
        .click();
      return page.locator(".pv-day").first();
    },
    controls: (page) => [
      page.getByTitle("Add recipe or ingredient").first(),
      page.getByRole("button", { name: /tools for/ }).first(),
      page.getByTitle(/from this meal$/),
    ],
  },
  {
    src: "/help/04-mealtimes-placement.png",
    async open(page) {
      await openWorkspace(page, "Meal planner");
      await button(page, "Mealtimes").click();
      await button(page, "Add mealtime").click();
      await page.getByLabel("Mealtime name").fill("Lunch");
      await page.getByLabel("Place mealtime").selectOption("Between Breakfast and Supper");
      return dialog(page);
    },
  },
  {
    src: "/help/05-recipe-add-missing-to-pantry.png",
    async open(page) {
      await openRecipe(page, /^Lamb and barley stew/);
      await page.getByRole("button", { name: /^Missing/ }).click();
      await page
        .getByRole("button", { name: /^Add to pantry/ })
        .first()
        .click();
      return dialog(page);
    },
    controls: (page) => [page.getByLabel("Save to pantry"), button(dialog(page), "Add")],
  },
  {
    src: "/help/05-recipe-card.png",
    async open(page) {
      await openRecipe(page, PANCAKES);
      return page.locator(".pv-recipe-top");
    },
    controls: (page) => [
      page.getByRole("button", { name: /^Open image options/ }),
      button(dialog(page), "Edit").first(),
      page.getByRole("button", { name: /^Missing/ }),
      button(dialog(page), "Cook"),
    ],
  },
  {
    src: "/help/05-recipe-image-options.png",
    async open(page) {
      await openRecipe(page, PANCAKES);
      await page.getByRole("button", { name: /^Open image options/ }).click();
      return dialog(page);
    },
    controls: (page) => [page.getByRole("button", { name: /^Change image/ }), button(page, "Remove image")],
  },
  {
    src: "/help/05-recipe-card-actions.png",
    async open(page) {
      await openRecipe(page, BOBOTIE);
      const notes = page.locator(".pv-section-card", { hasText: "Chef Notes" });
      return [notes, button(page, "Previous"), button(page, "Delete")];
    },
    controls: (page) => [button(page, "Add to Occasion"), button(page, "Move / Copy")],
  },
];
