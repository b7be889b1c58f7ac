import { isPositiveNumber } from "../base/guards";
import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import { isPantryItemAlwaysInStock } from "../pantry/alwaysInStock";
import type { PantryItem } from "../pantry/pantryRecords";
import { convertPlannedAmount } from "./pantryAmount";
import type { OccasionIngredientItem } from "./planRecords";

export interface PlanningIngredientReadiness {
  readonly status: "ready" | "no-stock" | "check-amount";
  /** Why it isn't ready. */
  readonly message: string;
  /** In the pantry item's own unit. */
  readonly requiredQuantity?: number;
  readonly pantryItem?: PantryItem;
}

/** Amounts that differ by less are the same. */
const TOLERANCE = 0.000001;

/** Whether a planned ingredient can be taken from the pantry, and how much that takes. */
export function checkPlanningIngredientReadiness(
  { ingredientId: plannedId, ingredientName: name, quantity, unit }: OccasionIngredientItem,
  pantryItems: readonly PantryItem[],
): PlanningIngredientReadiness {
  const ingredientId = resolveConnectedMilIngredientId(plannedId) || plannedId;
  const pantryItem = pantryItems.find(({ id }) => id === ingredientId);
  if (!pantryItem) {
    return { status: "no-stock", message: `${name} is not in the selected Pantry. Review its stock first.` };
  }
  const check = (message: string) => ({ status: "check-amount", message, pantryItem }) as const;
  if (!isPositiveNumber(quantity)) return check(`Check the amount for ${name} before recording it as used.`);
  const pantryUnit = pantryItem.unit || pantryItem.defaultPantryUnit;
  const needed = convertPlannedAmount({ ingredientId, ingredientName: name, quantity, unit }, pantryUnit);
  if (!needed.ok && needed.reason !== undefined) return check(`Check the amount for ${name}: ${needed.reason}`);
  if (!needed.ok || !isPositiveNumber(needed.quantity)) {
    return check(`Check the unit for ${name} before recording it as used.`);
  }
  const about = { requiredQuantity: needed.quantity, pantryItem };
  if (!isPantryItemAlwaysInStock(pantryItem) && Math.max(0, pantryItem.quantity) + TOLERANCE < needed.quantity) {
    const message = `There is not enough ${name} recorded in Pantry. Review its stock or the planned amount first.`;
    return { ...about, status: "no-stock", message };
  }
  return { ...about, status: "ready", message: "" };
}
