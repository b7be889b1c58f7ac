import { isFiniteNumber } from "../base/guards";
import { createPrefixedId } from "../base/ids";
import { joinDistinct } from "../base/text";
import { formatQuantityForUnitSystem } from "../catalogue/units/quantityDisplay";
import type { UnitSystem } from "../catalogue/units/unitSystems";
import type { PantryItem } from "../pantry/pantryRecords";
import type { MissingIngredientLine } from "../recipes/availability/availabilityRecords";
import { splitIngredientIdentityAndNote } from "../recipes/ingredients/ingredientTexts";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { getRecipeReference } from "../recipes/vault/recipeReferences";
import { formatCompactQuantityText, SOME } from "./compactQuantity";
import { buildCountablePartLabel } from "./countableParts";
import { applyShoppingPurchaseGuidance } from "./purchaseGuidance";
import { convertAmount, findShoppedItem, getPantryUnit } from "./shoppedItem";
import { convertShoppingItemToPantryUnit } from "./shoppingNeeds";
import type { ShoppingListItem } from "./shoppingRecords";
import { findUnstatedNeed } from "./unstatedNeed";

/** A line to buy, with the recipe's own words for it where the caller has them. */
export type ShoppingLine = MissingIngredientLine & { readonly sourceIngredientLine?: string };

/** One new row for each line of what a recipe lacks. */
export function buildRecipeShoppingItems(
  recipe: SavedRecipe,
  lines: readonly ShoppingLine[],
  unitSystem: UnitSystem = "original",
  pantryItems: readonly PantryItem[] = [],
): ShoppingListItem[] {
  return lines.map((line) => buildRow(recipe, line, unitSystem, pantryItems));
}

function buildRow(
  recipe: SavedRecipe,
  line: ShoppingLine,
  unitSystem: UnitSystem,
  pantryItems: readonly PantryItem[],
): ShoppingListItem {
  const { identityName, note = "" } = splitIngredientIdentityAndNote(line.name);
  const item = findShoppedItem({ name: identityName, ingredientId: line.ingredientId }, pantryItems);
  const name = item?.name ?? identityName;
  const ingredientId = line.ingredientId ?? item?.id;
  const isStated = isFiniteNumber(line.quantity);
  // Something has to be bought also where nobody can say how much.
  const shortage = isStated
    ? Number(line.quantity)
    : item
      ? findUnstatedNeed(item, line.originalUnit ?? line.unit)
      : SOME;
  const unit = isStated || !item ? line.unit : item.unit;
  const recipeRef = getRecipeReference(recipe);
  const create = (measure: (quantity: number) => Pick<ShoppingListItem, "quantity" | "unit">): ShoppingListItem => {
    const { quantity, unit } = measure(shortage);
    const needed = measure(isStated ? getWholeNeed(line, item) : shortage);
    return {
      id: createPrefixedId("shop"),
      ingredientId,
      name,
      quantity,
      unit,
      neededQuantity: quantity,
      neededUnit: unit,
      linkedRecipeId: recipe.id,
      linkedRecipeTitle: recipe.title,
      linkedRecipeRef: recipeRef,
      sources: [
        {
          recipeId: recipe.id,
          recipeRef,
          recipeTitle: recipe.title,
          neededQuantity: needed.quantity,
          neededUnit: needed.unit,
        },
      ],
      checked: false,
      notes: joinDistinct(note, line.notes) || `Needed for ${recipeRef} ${recipe.title}`,
    };
  };
  const asWritten = (quantity: number) => ({ quantity, unit });
  const asShown = (quantity: number) => {
    const shown = formatQuantityForUnitSystem({
      ...asWritten(quantity),
      ingredientName: name,
      ingredientId,
      unitSystem,
    });
    return isFiniteNumber(shown.quantity)
      ? { quantity: shown.quantity, unit: shown.unit || unit }
      : asWritten(quantity);
  };
  const row = create(asWritten);
  const measured = convertShoppingItemToPantryUnit(row, pantryItems);
  // Only what the pantry can't measure is in the household's own units: to ounces and back, 500 g are a little more.
  const converted = measured === row ? create(asShown) : measured;
  const shoppingNeededLabel = isStated
    ? buildCountablePartLabel({
        ...converted,
        context: `${line.name}\n${line.sourceIngredientLine ?? ""}, ${line.notes}`,
      })
    : nameUnclearAmount(line);
  return applyShoppingPurchaseGuidance({ ...converted, shoppingNeededLabel }, pantryItems);
}

/** What the recipe asks for in all. A line that says so is short of it by what the pantry lacks. */
function getWholeNeed({ quantity, unit, originalQuantity }: ShoppingLine, item: PantryItem | undefined): number {
  if (!isFiniteNumber(quantity)) return 0;
  if (!item || originalQuantity === undefined) return quantity;
  return quantity + (convertAmount(item.quantity, getPantryUnit(item), unit, item) ?? 0);
}

/** "Needed: 3 sachets" of what is weighed. */
function nameUnclearAmount({ originalQuantity, originalUnit = "" }: ShoppingLine): string | undefined {
  return isFiniteNumber(originalQuantity)
    ? `Needed: ${formatCompactQuantityText(originalQuantity, originalUnit)}`
    : undefined;
}
