import type { Page } from "playwright-core";
import { type RunningApp, startApp } from "../journeys/support/app";
import { build } from "../scripts/build";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { savePantryStockItems } from "../src/pantry/pantryState";
import { addRecipeToOccasion } from "../src/plans/itemEditing";
import { createRecipeOccasion } from "../src/plans/planEditing";
import { collectPlanShoppingRequirements } from "../src/plans/shopping/planNeeds";
import { reconcilePlanningShopping } from "../src/plans/shopping/planShopping";
import { recipeOf } from "../src/recipes/testing";
import { readRecipeVault } from "../src/recipes/vault/vaultStore";
import { STORAGE_KEYS } from "../src/storage/keys";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { processorTime } from "../src/testing/processorTime";
import { compareWithPlainList, PLAIN_LIST_UNIT } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "a plan of two years opens, times a plan of one month",
    unit: "×",
    atMost: 2,
    run: () =>
      withPlans(async (page) => {
        const [month, years] = [await measureOpening(page, "Month"), await measureOpening(page, "Years")];
        return years / month;
      }),
  },
  {
    name: "the longest task while two years of meals are scrolled",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    run: () =>
      withPlans(async (page) => {
        await measureOpening(page, "Years");
        return findLongestTask(page, async () => {
          for (let step = 0; step < 40; step += 1) await page.mouse.wheel(0, 600);
        });
      }),
  },
  {
    name: "the longest task while one of 2,190 meals is chosen as a destination",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    run: () =>
      withPlans(async (page) => {
        await measureOpening(page, "Years");
        const choices = page.getByLabel("Meal plan destination");
        const open = async () => {
          await page.getByRole("button", { name: "Add recipes" }).click();
          await page.waitForTimeout(1000);
        };
        const close = () => page.getByRole("button", { name: "View plan" }).click();
        return findLongestTask(page, async () => void (await choices.selectOption({ index: 900 })), open, close);
      }),
  },
  {
    name: "a tick in Shop until it is painted, with 60 planned recipes and 2,200 ingredients",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    run: () =>
      withHousehold(fillLinkedKitchen, "Shop", async (page) => {
        await page.locator(".pv-shopping-row").first().waitFor();
        await page.waitForTimeout(3000);
        return compareWithPlainList(page, () => tickRows(page));
      }),
  },
  {
    name: "the needs of 60 planned recipes while their stock stays, against 2,200 ingredients",
    unit: "× the time after a change of stock",
    atMost: 0.3,
    run() {
      const { stockItems, recipes, plan } = createLinkedKitchen();
      const byId = new Map(recipes.map((recipe) => [recipe.id, recipe]));
      const measure = (getStock: () => typeof stockItems) =>
        processorTime(() => collectPlanShoppingRequirements([plan], byId, getStock()), 15);
      return measure(() => stockItems) / measure(() => stockItems.map((item) => ({ ...item })));
    },
  },
];

function createLinkedKitchen() {
  const stockItems = [...getCatalogueItems().values()].slice(0, 2200);
  const recipes = Array.from({ length: 60 }, (_, at) =>
    recipeOf(
      stockItems.slice(at * 30, at * 30 + 10).map(({ name }) => `300 g ${name}`),
      { id: `recipe-${at}`, recipeRef: `#${at + 100}`, title: `Dish ${at}` },
    ),
  );
  const items = recipes.map(({ id, title }) => ({ id, recipeId: id, recipeTitle: title, servings: 6, addedAt: "" }));
  const shoppingLink = { active: true, updatedAt: "2027" };
  const plan = { id: "plan", name: "Plan", items, shoppingLink, createdAt: "", updatedAt: "" };
  return { stockItems, recipes, plan };
}

/** A plan of two years and one of a month, each with a recipe in every meal of its first days. */
function fillPlans(): void {
  fillKitchen();
  const recipes = readRecipeVault().value;
  const dayIn = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10);
  // Recipes opens on a plan that holds today.
  for (const [name, days] of [
    ["Month", 30],
    ["Years", 729],
  ] as const) {
    const mealtimes = ["Breakfast", "Lunch", "Supper"];
    const created = createRecipeOccasion(name, {
      kind: "meal-plan",
      startDate: dayIn(0),
      endDate: dayIn(days),
      mealtimes,
    });
    if (created.status !== "created") throw new Error(created.status);
    const { id: occasionId, meals = [] } = created.occasion;
    for (const [at, { id: mealId }] of meals.slice(0, 93).entries()) {
      addRecipeToOccasion({ occasionId, recipe: recipes[at % recipes.length]!, mealId });
    }
  }
}

function withPlans(measure: (page: Page) => Promise<number>): Promise<number> {
  return withHousehold(fillPlans, "Recipes", async (page) => {
    await page.getByLabel("Recipe workspace").selectOption("meal-plan");
    await page.locator(".pv-day").first().waitFor();
    return measure(page);
  });
}

async function withHousehold(
  fill: () => void,
  screen: string,
  measure: (page: Page) => Promise<number>,
): Promise<number> {
  await build();
  const app: RunningApp = await startApp();
  try {
    const context = await app.openHousehold("desktop", fill);
    const page = await context.newPage();
    // What a step waits for in vain is named.
    page.setDefaultTimeout(20_000);
    await page.goto(app.url);
    await page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: screen }).click();
    return await measure(page);
  } finally {
    await app.close();
  }
}

/** Everything is in the house, but not enough of it for what is planned. */
function fillLinkedKitchen(): void {
  const { stockItems, recipes, plan } = createLinkedKitchen();
  savePantryStockItems(stockItems.map((item) => ({ ...item, quantity: 5 })));
  localStorage.setItem(STORAGE_KEYS.recipes, JSON.stringify(recipes));
  localStorage.setItem(STORAGE_KEYS.recipeOccasions, JSON.stringify([plan]));
  reconcilePlanningShopping();
}

/** Ticks rows one after the other, each until it is on the screen. */
async function tickRows(page: Page): Promise<void> {
  const rows = page.locator(".pv-shopping-row input[type=checkbox]");
  for (const label of await rows.evaluateAll((all) => all.slice(0, 9).map(({ ariaLabel }) => ariaLabel))) {
    await page.evaluate(async (name) => {
      const row = `input[aria-label="${name}"]`;
      performance.mark("tick starts");
      document.querySelector<HTMLInputElement>(row)!.click();
      while (!document.querySelector<HTMLInputElement>(row)?.checked) await new Promise(requestAnimationFrame);
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      performance.mark("tick ends");
    }, label);
    await page.waitForTimeout(1000);
  }
}

/** The median time from the choice of a plan to its first picture, in the browser's own clock. */
async function measureOpening(page: Page, name: string): Promise<number> {
  const times: number[] = [];
  for (let run = 0; run < 7; run += 1) {
    await page.getByLabel("Meal plan name").selectOption(name === "Years" ? "Month" : "Years");
    await page.waitForTimeout(500);
    times.push(
      await page.evaluate(async (plan) => {
        const select = document.querySelector<HTMLSelectElement>('select[aria-label="Meal plan name"]')!;
        const before = document.querySelector(".pv-day");
        const start = performance.now();
        select.selectedIndex = [...select.options].findIndex(({ text }) => text === plan);
        select.dispatchEvent(new Event("change", { bubbles: true }));
        let day = before;
        while (day === before || !day?.clientHeight) {
          await new Promise(requestAnimationFrame);
          day = document.querySelector(".pv-day");
        }
        await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
        return performance.now() - start;
      }, name),
    );
  }
  return times.sort((a, b) => a - b)[3]!;
}

function findLongestTask(
  page: Page,
  act: () => Promise<void>,
  prepare = async () => {},
  tidy = async () => {},
): Promise<number> {
  const run = async () => {
    for (let run = 0; run < 3; run += 1) {
      await page.getByLabel("Meal plan name").selectOption("Years");
      await page.waitForTimeout(300);
      await prepare();
      await page.evaluate(() => performance.mark("acting starts"));
      await act();
      await page.waitForTimeout(1000);
      await page.evaluate(() => performance.mark("acting ends"));
      await tidy();
    }
  };
  return compareWithPlainList(page, run, "longestTask");
}
