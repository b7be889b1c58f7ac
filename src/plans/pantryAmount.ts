import { convertUnitQuantity } from "../catalogue/units/convert";
import { convertCountRequirement } from "../catalogue/units/countRequirements";
import type { OccasionIngredientItem } from "./planRecords";

type PlannedAmount = Pick<OccasionIngredientItem, "ingredientId" | "ingredientName" | "quantity" | "unit">;

/** Why a count can't be told is known, where it was one. */
type PantryAmount = { readonly ok: true; readonly quantity: number } | { readonly ok: false; readonly reason?: string };

/** What a planned amount comes to in the unit in which the pantry keeps the ingredient. */
export function convertPlannedAmount(planned: PlannedAmount, toUnit: string): PantryAmount {
  const { ingredientId, ingredientName, quantity, unit } = planned;
  const count = convertCountRequirement({
    quantity,
    sourceUnit: unit,
    ingredientId,
    ingredientName,
    sourceText: `${quantity} ${unit} ${ingredientName}`,
    context: `${unit} ${ingredientName}`,
  });
  if (count.applicable && !count.ok) return { ok: false, reason: count.reason };
  const amount = count.ok ? { quantity: count.quantity, fromUnit: count.unit } : { quantity, fromUnit: unit };
  const converted = convertUnitQuantity({ ...amount, toUnit, ingredientId, ingredientName });
  return converted.ok ? { ok: true, quantity: converted.quantity } : { ok: false };
}
