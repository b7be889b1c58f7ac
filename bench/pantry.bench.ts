import type { Page } from "playwright-core";
import { startApp } from "../journeys/support/app";
import { build } from "../scripts/build";
import { parseCsvText } from "../src/base/csv";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { listIngredients, NO_FILTERS } from "../src/pantry/ingredientList";
import { buildPantryTableRows } from "../src/pantry/itemDisplay";
import { buildPantryProfileViews, viewStockItems } from "../src/pantry/itemViews";
import { readPantryState, savePantryStockItems } from "../src/pantry/pantryState";
import { PANTRY_STOCK_CSV_REQUIRED_COLUMNS } from "../src/pantry/spreadsheet/stockColumns";
import { applyPantryStockCsvImport } from "../src/pantry/spreadsheet/stockImport";
import { listStockCsvRows, previewPantryStockCsvImport } from "../src/pantry/spreadsheet/stockPreview";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import { compareWithPlainList, PLAIN_LIST_UNIT, runInBrowser } from "./browser";
import { compareWithSorting, type Measurement, SORTING } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "importing a spreadsheet with an amount for every ingredient",
    unit: "× the same with one amount",
    atMost: 20,
    run: () => measureImport(getCatalogueItems().size) / measureImport(1),
  },
  { name: "one keystroke of a search over the whole catalogue", unit: SORTING, atMost: 4, run: measureSearch },
  {
    name: "ingredients drawn when the whole catalogue is opened",
    unit: "cards",
    atMost: 60,
    atLeast: 60,
    run: () => withPantry((page) => page.locator(".pv-ingredient-card").count()),
  },
  {
    name: "the longest task on the way from A to Z by the letters",
    unit: PLAIN_LIST_UNIT,
    atMost: 7,
    run: () => withPantry((page) => compareWithPlainList(page, () => jump(page), "longestTask")),
  },
  {
    name: "ingredients drawn when the Kitchen Manager opens on the whole catalogue",
    unit: "rows",
    atMost: 80,
    atLeast: 80,
    run: () => inKitchenManager("countRows"),
  },
  {
    name: "ingredients drawn anew by a tick among them",
    unit: "rows",
    atMost: 1,
    atLeast: 1,
    run: () => inKitchenManager("countRedrawnRows"),
  },
];

const inKitchenManager = async (name: string) => (await runInBrowser("kitchenManager.page.tsx", [name]))[0] as number;

const TYPED = ["flour", "olive oil", "potatoes", "black pepper"];

/** The slowest keystroke of some searches, each letter typed in its turn. */
function measureSearch(): number {
  const rows = buildPantryTableRows([...getCatalogueItems().values()]);
  const texts = TYPED.flatMap((word) => Array.from(word, (_, index) => word.slice(0, index + 1)));
  return Math.max(
    ...texts.map((searchText) => compareWithSorting(() => listIngredients(rows, { ...NO_FILTERS, searchText }), 31)),
  );
}

/** An import into a kitchen that has something of everything already. */
function measureImport(count: number): number {
  installDeviceStore(100_000_000);
  const items = [...getCatalogueItems().values()];
  savePantryStockItems(items.map((item) => ({ ...item, quantity: 5 })));
  let amount = 5;
  return processorTime(() => {
    amount += 1;
    const rows = items.slice(0, count).map(({ id }) => `${id},,,,,,${amount},`);
    const table = parseCsvText([PANTRY_STOCK_CSV_REQUIRED_COLUMNS.join(","), ...rows].join("\n"));
    const { value } = readPantryState();
    const known = listStockCsvRows(viewStockItems(value), buildPantryProfileViews(value));
    applyPantryStockCsvImport(previewPantryStockCsvImport(table, known, "replace"));
  }, 5);
}

async function withPantry(measure: (page: Page) => Promise<number>): Promise<number> {
  await build();
  const app = await startApp();
  try {
    const page = await app.open("phone");
    await page.getByRole("button", { name: "Pantry" }).click();
    await page.locator(".pv-ingredient-card").first().waitFor();
    return await measure(page);
  } finally {
    await app.close();
  }
}

async function jump(page: Page): Promise<void> {
  const letters = page.getByRole("scrollbar", { name: "Ingredient list scroll position" });
  for (let run = 0; run < 5; run += 1) {
    await letters.press("a");
    await page.getByText("00 Flour", { exact: true }).waitFor();
    await page.evaluate(() => performance.mark("a jump starts"));
    await letters.press("z");
    await page.getByText("Zwieback", { exact: true }).waitFor();
    await page.evaluate(() => performance.mark("a jump ends"));
  }
}
