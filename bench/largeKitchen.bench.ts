import type { Page } from "playwright-core";
import { startApp } from "../journeys/support/app";
import { markFirst, USABLE } from "../journeys/support/start";
import { build } from "../scripts/build";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { addPantryIngredientsToProfile } from "../src/pantry/membership";
import { saveLoadedPantryIds } from "../src/pantry/pantryState";
import { serializeStockLedger } from "../src/stock/ledgerFormat";
import { stockLedger, stockRow } from "../src/stock/testing";
import { MASTER_PANTRY_ID, MASTER_RECIPE_BOOK_ID, MY_PANTRY_ID, STORAGE_KEYS } from "../src/storage/keys";
import { writeStoredString, writeStoredValue } from "../src/storage/storedValues";
import { compareWithPlainList, PLAIN_LIST_UNIT } from "./browser";
import { createHousehold } from "./household";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "the longest task after a page with 2,000 recipes and 20,000 stock rows says that it takes input",
    unit: PLAIN_LIST_UNIT,
    atMost: 15,
    run: () => inLargeKitchen((page, url) => compareWithPlainList(page, () => start(page, url), "longestTask")),
  },
  {
    name: "the longest task of saving a food's amount there",
    unit: PLAIN_LIST_UNIT,
    atMost: 10,
    run: () =>
      inLargeKitchen(async (page, url) => {
        await start(page, url);
        await choose(page, "Pantry");
        await page.locator(".pv-ingredient-card").first().tap();
        return compareWithPlainList(
          page,
          async () => {
            for (const amount of ["300", "400", "500"]) {
              await page.getByRole("button", { name: "Edit", exact: true }).last().tap();
              await page.keyboard.type(amount);
              await during(page, "an amount", async () => {
                await page.keyboard.press("Enter");
                await page.getByRole("dialog", { name: "Edit Pantry Ingredient" }).waitFor({ state: "detached" });
              });
            }
          },
          "longestTask",
        );
      }),
  },
  {
    name: "the first recipe opened after a start there",
    unit: "× a later one",
    atMost: 1.5,
    run: () =>
      inLargeKitchen(async (page, url) => {
        await start(page, url);
        await choose(page, "Recipes");
        const open = (at: number) => async () => {
          await during(page, "a recipe", () => page.locator(".pv-recipe-card").nth(at).tap());
          await page.getByRole("button", { name: "Close viewer" }).tap();
        };
        const first = await compareWithPlainList(page, open(0), "longestTask");
        for (const at of [1, 2]) await open(at)();
        return first / (await compareWithPlainList(page, open(3), "longestTask"));
      }),
  },
  {
    name: "the longest task of a letter in a recipe's ingredient there",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    run: () =>
      inLargeKitchen(async (page, url) => {
        await start(page, url);
        await choose(page, "Recipes");
        await page.locator(".pv-recipe-card").first().tap();
        await page.getByRole("button", { name: "Edit", exact: true }).first().tap();
        await page
          .getByRole("textbox", { name: /^(Ingredient name|Find ingredient match)$/ })
          .first()
          .fill("");
        return compareWithPlainList(
          page,
          async () => {
            for (const letter of "flour") await during(page, "a letter", () => page.keyboard.type(letter));
          },
          "longestTask",
        );
      }),
  },
];

const FOODS = 400;

/** Five years of recipes and stock, on a phone. */
async function inLargeKitchen(measure: (page: Page, url: string) => Promise<number>): Promise<number> {
  await build();
  const app = await startApp();
  try {
    const context = await app.openHousehold("phone", () => {
      const ids = [...getCatalogueItems().keys()].slice(0, FOODS);
      const rows = Array.from({ length: 20_000 }, (_, at) =>
        stockRow({
          transactionId: `row-${at}`,
          ingredientId: ids[at % FOODS]!,
          quantityDelta: 500,
          occurredAt: new Date(Date.UTC(2022, 0, 1) + at * 7_200_000).toISOString(),
          localOrder: at + 1,
        }),
      );
      writeStoredString(STORAGE_KEYS.pantryStockLedger, serializeStockLedger(stockLedger(...rows)));
      const recipeBookPlacements = [{ bookId: MASTER_RECIPE_BOOK_ID }];
      const recipes = createHousehold().recipes(2000);
      writeStoredValue(
        STORAGE_KEYS.recipes,
        recipes.map((recipe) => ({ ...recipe, recipeBookPlacements })),
      );
      addPantryIngredientsToProfile(ids, MY_PANTRY_ID);
      saveLoadedPantryIds([MY_PANTRY_ID, MASTER_PANTRY_ID]);
    });
    await markFirst(context, USABLE);
    return await measure(await context.newPage(), app.url);
  } finally {
    await app.close();
  }
}

const SETTLED_MS = 4000;

/** From the first input that the page takes until nothing is left to read. */
async function start(page: Page, url: string): Promise<void> {
  await page.addInitScript(() => {
    new PerformanceObserver((list) => {
      if (list.getEntriesByName("first").length > 0) performance.mark("the start starts");
    }).observe({ type: "mark", buffered: true });
  });
  await page.goto(url);
  await page.locator(USABLE).waitFor();
  await page.waitForTimeout(SETTLED_MS);
  await page.evaluate(() => performance.mark("the start ends"));
}

const choose = (page: Page, screen: string) => page.getByRole("button", { name: screen, exact: true }).tap();

/** Marks a step as a span, with what follows from it. */
async function during(page: Page, name: string, step: () => Promise<unknown>): Promise<void> {
  await page.evaluate((span) => performance.mark(`${span} starts`), name);
  await step();
  await page.waitForTimeout(700);
  await page.evaluate((span) => performance.mark(`${span} ends`), name);
}
