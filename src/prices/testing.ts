import type { PantryItem } from "../pantry/pantryRecords";
import { writeStorageBatch } from "../storage/storedValues";
import { type ConfirmedPriceInput, planConfirmedIngredientPrice } from "./priceLedger";

/** Records a price as the editor of an ingredient does. */
export function recordPrice(ingredient: PantryItem, lineTotal: number, more: Partial<ConfirmedPriceInput> = {}) {
  const input: ConfirmedPriceInput = {
    source: "manual-pic",
    sourceEvidenceId: `pic:${ingredient.id}:${more.shop?.id ?? ""}`,
    ingredient,
    purchasedQuantity: 1,
    purchasedUnit: ingredient.unit === "each" ? "each" : "kg",
    lineTotal,
    currency: "NAD",
    purchasedAt: "2026-08-01T10:00:00.000Z",
    ...more,
  };
  const plan = planConfirmedIngredientPrice(input);
  writeStorageBatch(plan.writes);
  return plan;
}
