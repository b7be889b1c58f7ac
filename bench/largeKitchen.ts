import { fileURLToPath } from "node:url";
import type { BrowserContext } from "playwright-core";
import type { RunningApp } from "../journeys/support/app";
import { USABLE } from "../journeys/support/start";
import { bundleScript } from "../scripts/bundle";
import { lazy } from "../src/base/lazy";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { addPantryIngredientsToProfile } from "../src/pantry/membership";
import { saveLoadedPantryIds } from "../src/pantry/pantryState";
import { addRecipeToOccasion } from "../src/plans/itemEditing";
import { createRecipeOccasion } from "../src/plans/planEditing";
import { recordPrice } from "../src/prices/testing";
import type { SavedRecipe } from "../src/recipes/recipeRecords";
import { normalizeSavedRecipe } from "../src/recipes/savedRecipe";
import { recipeOf } from "../src/recipes/testing";
import { serializeStockLedger } from "../src/stock/ledgerFormat";
import { stockLedger, stockRow } from "../src/stock/testing";
import { MASTER_PANTRY_ID, MASTER_RECIPE_BOOK_ID, MY_PANTRY_ID, STORAGE_KEYS } from "../src/storage/keys";
import { writeStoredString, writeStoredValue } from "../src/storage/storedValues";
import { createHousehold } from "./household";

const RECIPES = 2000;
const FOODS = 400;
const STOCK_ROWS = 20_000;
const PRICES = 3000;
const PLANS = 100;

/**
 * A device on which a household has kept five years of recipes with pictures, of stock, prices and plans. It was in use
 * before, so that whatever the app does once after an update is done.
 */
export async function openLargeKitchen(app: RunningApp): Promise<BrowserContext> {
  const context = await app.openHousehold("phone", fill);
  const page = await context.newPage();
  await page.goto(app.url);
  await page.locator(USABLE).waitFor();
  await page.addScriptTag({ content: await pictureScript() });
  await page.evaluate(`pictures.fill(${JSON.stringify(createRecipes().map(pictureOf))})`);
  const keys = [STORAGE_KEYS.storageManifest, STORAGE_KEYS.recipeAvailabilityCache];
  await page.waitForFunction((wanted) => wanted.every((key) => localStorage.getItem(key)), keys);
  await page.close();
  return context;
}

const pictureScript = lazy(() =>
  bundleScript(fileURLToPath(new URL("./largeKitchen.page.ts", import.meta.url)), "pictures"),
);
const pictureOf = ({ displayImageMediaId = "" }: SavedRecipe) => displayImageMediaId;

function fill(): void {
  const foods = [...getCatalogueItems().values()].slice(0, FOODS);
  const dayOf = (at: number, count: number) => new Date(Date.UTC(2022, 0, 1) + (at / count) * FIVE_YEARS).toISOString();
  const rows = Array.from({ length: STOCK_ROWS }, (_, at) =>
    stockRow({
      transactionId: `row-${at}`,
      ingredientId: foods[at % FOODS]!.id,
      unit: foods[at % FOODS]!.unit,
      quantityDelta: 500,
      occurredAt: dayOf(at, STOCK_ROWS),
      localOrder: at + 1,
    }),
  );
  writeStoredString(STORAGE_KEYS.pantryStockLedger, serializeStockLedger(stockLedger(...rows)));
  const ids = foods.map(({ id }) => id);
  addPantryIngredientsToProfile(ids, MY_PANTRY_ID);
  saveLoadedPantryIds([MY_PANTRY_ID, MASTER_PANTRY_ID]);

  const recipes = createRecipes();
  writeStoredValue(STORAGE_KEYS.recipes, recipes);

  const { entry } = recordPrice(foods[0]!, 10);
  const prices = Array.from({ length: PRICES }, (_, at) => {
    const { id, name } = foods[at % FOODS]!;
    const evidence = { id: `price-${at}`, sourceEvidenceId: `receipt ${at}`, purchasedAt: dayOf(at, PRICES) };
    return { ...entry, ...evidence, ingredientId: id, ingredientName: name, lineTotalMinor: 100 + (at % 900) };
  });
  writeStoredValue(STORAGE_KEYS.ingredientPriceLedger, prices);

  for (let at = 0; at < PLANS; at += 1) {
    const startDate = dayOf(at, PLANS).slice(0, 10);
    const created = createRecipeOccasion(`Week ${at}`, { kind: "occasion", startDate, endDate: startDate });
    if (created.status !== "created") throw new Error(created.status);
    for (let dish = 0; dish < 7; dish += 1) {
      addRecipeToOccasion({ occasionId: created.occasion.id, recipe: recipes[(at * 7 + dish) % RECIPES]! });
    }
  }
}

const FIVE_YEARS = 5 * 365 * 86_400_000;

/** Every other one has a line that names no food, as recipes from elsewhere do. */
const createRecipes = lazy((): readonly SavedRecipe[] => {
  const foods = [...getCatalogueItems().values()].slice(0, FOODS);
  const household = createHousehold();
  const written = household.recipes(RECIPES);
  return written.map(({ id, recipeRef, title, tags, instructions, ingredients, createdAt, updatedAt }, at) => {
    const named = ingredients.map(({ quantity }, row) => `${quantity} g ${foods[(at * 13 + row * 7) % FOODS]!.name}`);
    const lines = at % 2 === 0 ? named : [...named, ingredients[0]!.originalText];
    const recipeText = [...lines, ...instructions].join("\n");
    const recipe = recipeOf(lines, {
      ...{ id, recipeRef, title, tags, instructions, recipeText, createdAt, updatedAt },
      sourceType: "website",
      originalImportedText: recipeText,
      displayImageMediaId: `picture-${at}`,
      recipeBookPlacements: [{ bookId: MASTER_RECIPE_BOOK_ID }],
    });
    return normalizeSavedRecipe(recipe);
  });
});
