import { previewStoredDeduction } from "../src/cook/deduction/commitDeduction";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { savePantryItemStock } from "../src/pantry/pantryOperations";
import { saveLoadedPantryIds } from "../src/pantry/pantryState";
import readStartupPantryData from "../src/pantry/startupPantry";
import { readProductStockSnapshot, saveIngredientStockEdit } from "../src/pantry/stockEditing";
import { completeCooking } from "../src/plans/planLinks";
import { settleRecipe } from "../src/recipes/availability/requirements";
import { recipeOf } from "../src/recipes/testing";
import { DEFAULT_SETTINGS, saveSettingsRecords } from "../src/settings/settings";
import { serializeStockLedger } from "../src/stock/ledgerFormat";
import { listPackageDateReminders } from "../src/stock/packageDateReminders";
import { replayStockLedger } from "../src/stock/replay";
import { stockLedger, stockRow } from "../src/stock/testing";
import type { StockTransaction } from "../src/stock/transactionRecord";
import { MASTER_PANTRY_ID, STORAGE_KEYS } from "../src/storage/keys";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "replay of 20,000 stock rows",
    unit: "× that of 2,000",
    atMost: 12,
    run() {
      const [few, many] = [createRows(2_000), createRows(20_000)];
      // As copies, since the replay of rows that it has seen is remembered.
      const replayAnew = (rows: readonly StockTransaction[]) =>
        replayStockLedger({ transactions: rows.map((row) => ({ ...row })) });
      for (let round = 0; round < 10; round += 1) replayAnew(many);
      const timeOfTen = processorTime(() => Array.from({ length: 10 }, () => replayAnew(few)), 15);
      return (processorTime(() => replayAnew(many), 15) * 10) / timeOfTen;
    },
  },
  {
    name: "one editor save and what the page reads after it, with 20,000 rows and their dates",
    unit: "replays of all rows",
    atMost: 1.05,
    run() {
      const rows = createRows(20_000);
      installDeviceStore().setItem(STORAGE_KEYS.pantryStockLedger, serializeStockLedger(stockLedger(...rows)));
      saveSettingsRecords({ ...DEFAULT_SETTINGS, pantryDateTrackingEnabled: true });
      const ingredientId = rows[0]!.ingredientId;
      return countReplays(rows.length, () => {
        const { totalQuantity } = readProductStockSnapshot(ingredientId);
        saveIngredientStockEdit({
          ingredientId,
          stockScope: "total",
          quantity: totalQuantity / 2,
          ingredientUpdate: { notes: "Measured" },
        });
        readStartupPantryData();
      });
    },
  },
  {
    name: "a recipe of 30 ingredients taken off the pantry, with 20,000 rows",
    unit: "× saving one ingredient's stock",
    atMost: 2,
    run() {
      const rows = createRows(20_000);
      installDeviceStore().setItem(STORAGE_KEYS.pantryStockLedger, serializeStockLedger(stockLedger(...rows)));
      saveSettingsRecords({ ...DEFAULT_SETTINGS, pantryDateTrackingEnabled: true });
      saveLoadedPantryIds([MASTER_PANTRY_ID]);
      const stocked = [...new Set(rows.map(({ ingredientId }) => ingredientId))];
      const lines = stocked.map((id) => `1 g ${getCatalogueItems().get(id)?.name}`);
      const cookable = lines.filter((line) => {
        const cooked = { recipe: settleRecipe(recipeOf([line])), servings: 4, sourceId: "" };
        const { deductions, unsafeItems, shortages } = previewStoredDeduction(cooked);
        return deductions.length > unsafeItems.length + shortages.length;
      });
      const recipe = settleRecipe(recipeOf(cookable.slice(0, 30)));
      let turn = 0;
      const cook = () => {
        const { deductions } = completeCooking({ recipe, servings: 4, sourceId: `cook-session-${turn++}` });
        if (deductions.length < 25) throw new Error("Too little of it is in the pantry.");
      };
      const save = () => savePantryItemStock(stocked[0]!, { quantity: 400 + (turn++ % 50) });
      cook();
      save();
      return processorTime(cook, 9) / processorTime(save, 9);
    },
  },
  {
    name: "the date reminders of 20,000 stock rows",
    unit: "× their replay",
    atMost: 1,
    run() {
      const dated = createRows(20_000).map((row) => ({ ...row, expiryDate: row.occurredAt.slice(0, 10) }));
      const copy = () => ({ transactions: dated.map((row) => ({ ...row })) });
      const replay = processorTime(() => replayStockLedger(copy()), 9);
      const ledger = copy();
      return processorTime(() => listPackageDateReminders(ledger), 9) / replay;
    },
  },
];

/** Years of a household: what is bought is used up lot by lot, counted now and then, and sometimes taken back. */
function createRows(count: number): StockTransaction[] {
  const ingredientIds = [...getCatalogueItems().keys()].slice(0, 150);
  return Array.from({ length: count }, (_, at) => {
    const transactionId = `row-${at}`;
    const common = {
      transactionId,
      ingredientId: ingredientIds[at % ingredientIds.length]!,
      occurredAt: new Date(Date.UTC(2020, 0, 1) + at * 3_600_000).toISOString(),
      localOrder: at + 1,
    };
    const earlier = `row-${at - ingredientIds.length}`;
    const turn = Math.floor(at / ingredientIds.length) % 8;
    if (turn === 1 || turn === 5) {
      const productAllocations = [{ productId: null, quantityDelta: -300, lotId: earlier }];
      return stockRow({ ...common, kind: "cook-deduction", quantityDelta: -300, productAllocations });
    }
    if (turn === 6)
      return stockRow({ ...common, kind: "restore", quantityDelta: 300, reverseTransactionIds: [earlier] });
    if (turn === 7) return stockRow({ ...common, kind: "manual-set", quantityDelta: 0, absoluteQuantity: 450 });
    return stockRow({ ...common, quantityDelta: 500, expiryDate: "2027-06-01" });
  });
}

/** Every replay sorts each row once, ingredient by ingredient. */
function countReplays(rowCount: number, work: () => void): number {
  const { sort } = Array.prototype;
  let sortedRows = 0;
  Array.prototype.sort = function (...order) {
    if (this[0]?.idempotencyKey) sortedRows += this.length;
    return sort.apply(this, order);
  };
  try {
    work();
  } finally {
    Array.prototype.sort = sort;
  }
  return sortedRows / rowCount;
}
