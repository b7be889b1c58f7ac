/*
 * Works out, for each item of an earlier trip, whether it can go into the pantry as it stands or
 * what the user must settle first. The class is looked at first, then the matching ingredient,
 * then the amount and unit, and the first of these that fails sets the status. A planned item then
 * goes to chooseAtFirst, which answers for those that leave nothing to ask. Nothing here writes to
 * the pantry.
 */
import { resolveConnectedMilIngredientId } from "../../catalogue/catalogueData";
import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";
import { convertUnitQuantity } from "../../catalogue/units/convert";
import { viewPantryItem } from "../../pantry/itemViews";
import type { PantryItem, PantryState } from "../../pantry/pantryRecords";
import type { ShoppingTrip, ShoppingTripItem } from "../../shopping/tripRecords";

/** What is to become of one item of an earlier trip. */
export type ItemChoice =
  | { readonly action: "skip" }
  | { readonly action: "stock"; readonly ingredientId: string; readonly quantity: number; readonly unit: string }
  | {
      readonly action: "add-custom";
      readonly quantity: number;
      readonly unit: "g" | "ml";
      readonly pantryIds: readonly string[];
      /** A pantry to make for it. */
      readonly newPantryName: string;
    };

export interface PlannedItem {
  readonly item: ShoppingTripItem;
  readonly status: "needs-classification" | "skipped" | "new-ingredient" | "ready" | "needs-review";
  /**
   * In the ingredient's own stock unit when the status is ready, otherwise as the trip gave it, or
   * 0 where it gave none.
   */
  readonly quantity: number;
  readonly unit: string;
  readonly ingredient: PantryItem | undefined;
  /** As a sentence. */
  readonly reason: string;
}

/** How each item can come into the pantry. */
export function planItems({ items }: ShoppingTrip, pantries: PantryState): readonly PlannedItem[] {
  return items.map((item) => {
    const { inventoryClass, buyQuantity, neededQuantity, unit: text = "" } = item;
    // A bought amount of 0 counts as not given: buyQuantity 0 with neededQuantity 2 plans 2.
    const [quantity, unit] = [buyQuantity || neededQuantity || 0, text.trim()];
    const plan = { item, quantity, unit, ingredient: undefined };
    if (!inventoryClass) {
      return { ...plan, status: "needs-classification", reason: "Choose Food Ingredient or Keep on receipt only." };
    }
    if (inventoryClass !== "food") {
      return { ...plan, status: "skipped", reason: "This purchase stays on the receipt. It does not add stock." };
    }
    const ingredient = findIngredient(item, pantries);
    if (!ingredient) {
      const reason = "No matching ingredient found in Pantry or All ingredients.";
      return { ...plan, status: "new-ingredient", reason };
    }
    // An amount of 0 or an empty unit isn't converted, so it ends as needs-review, with the
    // ingredient kept for the question.
    const stocked = quantity > 0 && unit ? toStockUnit(quantity, unit, ingredient) : undefined;
    if (stocked !== undefined) {
      const reason = "Matched and unit-compatible.";
      return { ...plan, ingredient, status: "ready", quantity: stocked, unit: ingredient.unit, reason };
    }
    const reason =
      quantity > 0
        ? `Unit requires confirmation (${unit || "not set"} vs ${ingredient.unit}).`
        : "Quantity requires confirmation.";
    return { ...plan, ingredient, status: "needs-review", reason };
  });
}

/** What needs no question. */
export function chooseAtFirst({ status, ingredient, quantity, unit }: PlannedItem): ItemChoice | undefined {
  if (status === "skipped") return { action: "skip" };
  // The quantity needs no further conversion, since planItems has put a ready item in the
  // ingredient's unit. The other statuses give undefined and wait for the user.
  return status === "ready" && ingredient
    ? { action: "stock", ingredientId: ingredient.id, quantity, unit }
    : undefined;
}

function findIngredient({ ingredientId, capture, itemName }: ShoppingTripItem, pantries: PantryState) {
  const named = ingredientId || capture?.matchedIngredientId;
  const own = pantries.stock.find(({ isCustom, customName }) => isCustom && customName === itemName);
  // A match stored with the item comes before a custom item of exactly the same name, and that
  // before a lookup by name, so a recorded match isn't replaced by a guess.
  const id = named ?? own?.id ?? resolveConnectedMilIngredientIdentity(itemName)?.ingredientId;
  return (id && viewPantryItem(pantries, resolveConnectedMilIngredientId(id))) || undefined;
}

export function toStockUnit(
  quantity: number,
  fromUnit: string,
  ingredient: Pick<PantryItem, "id" | "name" | "unit">,
): number | undefined {
  // Equal units skip the conversion, so a unit fits itself whatever the converter knows of it.
  if (fromUnit === ingredient.unit) return quantity;
  const { id: ingredientId, name: ingredientName, unit: toUnit } = ingredient;
  const converted = convertUnitQuantity({ quantity, fromUnit, toUnit, ingredientId, ingredientName });
  return converted.ok ? converted.quantity : undefined;
}
