import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import { getCatalogueItems } from "../pantry/catalogueItems";
import type { PantryItem } from "../pantry/pantryRecords";
import { convertPlannedAmount } from "./pantryAmount";
import type { OccasionIngredientItem } from "./planRecords";

type PlannedAmount = Pick<OccasionIngredientItem, "ingredientId" | "ingredientName" | "quantity" | "unit">;

/** A planned ingredient as its pantry measures it. */
export interface OccasionIngredientRequirement {
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly quantity: number;
  readonly unit: string;
  readonly pantryItem?: PantryItem | undefined;
  /** The amount can't be told in the pantry's unit. It stays as it was planned. */
  readonly needsReview: boolean;
  readonly reason: string;
}

export function resolveOccasionIngredientRequirement(
  planned: PlannedAmount,
  pantryItems: readonly PantryItem[],
): OccasionIngredientRequirement {
  const { quantity, unit } = planned;
  const ingredientId = resolveConnectedMilIngredientId(planned.ingredientId) || planned.ingredientId;
  const pantryItem = pantryItems.find(({ id }) => id === ingredientId) ?? getCatalogueItems().get(ingredientId);
  const ingredientName = pantryItem?.name ?? planned.ingredientName;
  const toUnit = pantryItem?.unit || pantryItem?.defaultPantryUnit || unit;
  const about = { ingredientId, ingredientName, pantryItem };
  const review = (reason: string) => ({ ...about, quantity, unit, needsReview: true, reason });

  const needed = convertPlannedAmount({ ingredientId, ingredientName, quantity, unit }, toUnit);
  return needed.ok
    ? { ...about, quantity: needed.quantity, unit: toUnit, needsReview: false, reason: "" }
    : review(needed.reason ?? "This ingredient amount needs a supported unit or reviewed size reference.");
}
