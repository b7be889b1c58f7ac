import { groupBy } from "../../base/groups";
import { convertCountRequirement } from "../../catalogue/units/countRequirements";
import { convertRecipeQuantityToPantryStockUnit } from "../../catalogue/units/pantryQuantity";
import { getMeasurementUnit } from "../../catalogue/units/unitRegistry";
import { isRecordedOtherwise, replayStockLedger } from "../../stock/replay";
import { readPantryStockLedger } from "../../stock/stockLedger";
import type { PantryStockItem } from "../pantryRecords";
import { updatePantryState } from "../pantryState";
import { withoutCountReview } from "../stockItems";

/**
 * Counts once more what older releases recorded in a unit that its ingredient no longer has: three onions become their
 * weight. Every device makes the same count, so a household has it once. What has no known weight stays as it is.
 */
export function recountOldUnits(): readonly string[] {
  const ledger = readPantryStockLedger();
  if (ledger.status !== "available") return [];
  const { transactions } = ledger.value;
  const replayed = replayStockLedger(ledger.value);
  const rowsOf = groupBy(transactions, ({ ingredientId }) => ingredientId);
  let count = 0;

  const recount = (item: PantryStockItem): PantryStockItem => {
    if (!isRecordedOtherwise(replayed, item.id, item.unit)) return item;
    let quantity = 0;
    for (const [unit, rows] of groupBy(rowsOf.get(item.id) ?? [], (row) => row.unit)) {
      const held = replayStockLedger({ transactions: rows }).quantities.get(item.id) ?? 0;
      const converted = convertOldAmount(item.id, held, unit, item.unit);
      if (converted === undefined) return item;
      quantity += converted;
    }
    count += 1;
    return { ...item, quantity, notes: withoutCountReview(item.notes) };
  };
  updatePantryState(
    (state) => {
      count = 0;
      const stock = state.stock.map(recount);
      return count > 0 ? { ...state, stock } : state;
    },
    { kind: "manual-set", sourceId: "pantry-stock-unit-v1", note: "Stock of an older release in today's unit." },
  );
  return count > 0 ? [`stock-units-recounted:${count}`] : [];
}

/** An older release's amount in today's unit of its ingredient, where the catalogue knows that. */
export function convertOldAmount(ingredientId: string, quantity: number, from: string, to: string): number | undefined {
  if (quantity === 0 || from === to) return quantity;
  if (getMeasurementUnit(from)?.family === "count") {
    const counted = convertCountRequirement({ quantity, sourceUnit: from, ingredientId });
    return counted.ok && counted.unit === to ? counted.quantity : undefined;
  }
  const { convertedQuantity } = convertRecipeQuantityToPantryStockUnit({
    recipeQuantity: quantity,
    recipeUnit: from,
    pantryStockUnit: to,
    ingredientId,
  });
  return convertedQuantity ?? undefined;
}
