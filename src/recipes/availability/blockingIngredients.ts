import { normalizeConnectedMilKey } from "../../catalogue/identity/keys";
import { formatQuantityForUnitSystem } from "../../catalogue/units/quantityDisplay";
import { canonicalUnitText, formatUnitLabel } from "../../catalogue/units/unitRegistry";
import type { UnitSystem } from "../../catalogue/units/unitSystems";
import type { IngredientQuantity } from "../../parsing/parsedRecords";
import { addRecipeQuantities } from "../ingredients/recipeQuantity";
import type { IngredientAvailability } from "./availabilityRecords";

/** What keeps a recipe from being cooked, by what can be done about it. */
export interface BlockingIngredientGroups {
  /** Nothing of it is there, also where a pantry lists it: "All ingredients" lists everything. */
  readonly missingFromPantry: readonly BlockingIngredientRow[];
  readonly insufficientStock: readonly BlockingIngredientRow[];
  readonly needsReview: readonly BlockingIngredientRow[];
}

export interface BlockingIngredientRow {
  readonly name: string;
  /** The pantry item that would serve. */
  readonly itemId?: string;
  /** "unchecked" when a pantry lists the ingredient as not there. */
  readonly pantryPresence?: IngredientAvailability["pantryPresence"];
  /** Amounts as the household reads them. Nothing is needed of what only has to be there, such as salt to taste. */
  readonly inStock: string;
  readonly needed: string;
  /** Present where nobody can tell which ingredient is meant: what to do about it. */
  readonly question?: string;
  /** The rows of the recipe behind this one. */
  readonly sourceIndexes: readonly number[];
}

/** Groups what blocks a recipe. Amounts of one ingredient in one unit are added up. */
export function groupBlockingIngredients(
  entries: readonly IngredientAvailability[],
  unitSystem: UnitSystem,
): BlockingIngredientGroups {
  const pick = (group: keyof BlockingIngredientGroups) =>
    mergeNeeds(entries.filter((entry) => groupOf(entry) === group).map(readNeed)).map((need) =>
      toRow(need, unitSystem),
    );
  return {
    missingFromPantry: pick("missingFromPantry"),
    insufficientStock: pick("insufficientStock"),
    needsReview: pick("needsReview"),
  };
}

function groupOf({ status }: IngredientAvailability): keyof BlockingIngredientGroups {
  if (status === "incompatible-unit") return "needsReview";
  return status === "partial" ? "insufficientStock" : "missingFromPantry";
}

interface Need {
  readonly entry: IngredientAvailability;
  readonly quantity: IngredientQuantity;
  readonly unit: string;
  readonly sourceIndexes: readonly number[];
}

function readNeed(entry: IngredientAvailability): Need {
  const { status, requiredQuantity, requiredUnit, pantryUnit, convertedRequiredQuantity, sourceIndexes } = entry;
  const need = (quantity: IngredientQuantity, unit: string) => ({ entry, quantity, unit, sourceIndexes });
  if (status === "incompatible-unit") return need(requiredQuantity, label(requiredUnit) || requiredUnit.trim());
  if (status === "partial") {
    const unit = entry.shortageUnit || pantryUnit || requiredUnit;
    return need(entry.shortageQuantity ?? requiredQuantity, label(unit) || label(pantryUnit));
  }
  if (entry.matchedPantryItem && convertedRequiredQuantity !== undefined) {
    return need(convertedRequiredQuantity, label(pantryUnit || requiredUnit));
  }
  return need(requiredQuantity, label(requiredUnit) || label(pantryUnit));
}

function mergeNeeds(needs: readonly Need[]): readonly Need[] {
  const merged = new Map<string, Need>();
  for (const need of needs) {
    const name = need.entry.recipeIngredientName;
    const key = `${normalizeConnectedMilKey(name) || name}|${canonicalUnitText(need.unit)}`;
    const kept = merged.get(key);
    merged.set(key, kept ? addNeed(kept, need) : need);
  }
  return [...merged.values()];
}

function addNeed(kept: Need, later: Need): Need {
  return {
    ...kept,
    quantity: addRecipeQuantities(kept.quantity, later.quantity),
    sourceIndexes: [...new Set([...kept.sourceIndexes, ...later.sourceIndexes])],
  };
}

function toRow({ entry, quantity, unit, sourceIndexes }: Need, unitSystem: UnitSystem): BlockingIngredientRow {
  const { recipeIngredientName: name, matchedPantryItem: item, pantryPresence } = entry;
  const { pantryQuantity, pantryUnit, requiredUnit } = entry;
  const format = (amount: IngredientQuantity, inUnit: string) =>
    formatQuantityForUnitSystem({
      quantity: amount,
      unit: inUnit,
      ingredientName: name,
      // What is stocked in ml is needed in ml too, as the recipe itself says.
      canonicalPantryUnit: pantryUnit,
      unitSystem,
    }).text;
  return {
    name,
    ...(item && { itemId: item.id }),
    ...(pantryPresence && { pantryPresence }),
    inStock: format(pantryQuantity, label(pantryUnit || requiredUnit)),
    needed: quantity ? format(quantity, unit) : "",
    ...(entry.reviewReason === "identity" && { question: entry.matchReason }),
    sourceIndexes,
  };
}

function label(unit: string): string {
  return formatUnitLabel(unit, false);
}
