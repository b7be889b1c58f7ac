import { isPositiveNumber } from "../../base/guards";
import { roundTo } from "../../base/numbers";
import { collapseSpaces, joinDistinct } from "../../base/text";
import { normalizeIngredientMatchText } from "../../catalogue/identity/matchText";
import { canonicalUnitText, formatUnitLabel, getMeasurementUnit } from "../../catalogue/units/unitRegistry";
import type { IngredientQuantity } from "../../parsing/parsedRecords";
import { addRecipeQuantities } from "../ingredients/recipeQuantity";
import type { IngredientAvailability, MissingIngredientLine } from "./availabilityRecords";

/** What to buy for an ingredient that is missing or short. */
export function toMissingIngredientLine(entry: IngredientAvailability): MissingIngredientLine {
  const { status, requiredQuantity, requiredUnit, shortageQuantity, pantryUnit } = entry;
  // Beside a bowl of rice, which nobody can weigh, two kilos of it may be short all the same.
  const isShort = status === "partial" || (status === "incompatible-unit" && isPositiveNumber(shortageQuantity));
  const quantity = isShort && shortageQuantity !== undefined ? roundTo(shortageQuantity, 4) : requiredQuantity;
  const unit = (isShort && entry.shortageUnit) || requiredUnit;
  if (isCountOfMeasured(entry, unit)) {
    return {
      ...identify(entry),
      quantity: "",
      unit: "",
      ...original(entry, quantity, unit),
      notes: askForReview(entry),
    };
  }
  if (status === "incompatible-unit") {
    return { ...identify(entry), quantity, unit: formatUnitLabel(unit), notes: askForReview(entry) };
  }
  return {
    ...identify(entry),
    quantity,
    unit: formatUnitLabel(unit) || formatUnitLabel(pantryUnit),
    ...(isShort && original(entry, requiredQuantity, requiredUnit || pantryUnit)),
    notes: entry.notes,
  };
}

function identify({ recipeIngredientName: name, matchedPantryItem: item, optional }: IngredientAvailability) {
  return { name, ...(item && { ingredientId: item.id }), optional };
}

function original({ recipeIngredientName }: IngredientAvailability, quantity: IngredientQuantity, unit: string) {
  const originalUnit = formatUnitLabel(unit);
  return {
    originalQuantity: quantity,
    originalUnit,
    originalText: collapseSpaces(`${quantity} ${originalUnit} ${recipeIngredientName}`),
  };
}

function askForReview({ notes, matchReason }: IngredientAvailability): string {
  return [notes, matchReason, "Amount needs review."].filter(Boolean).join(" ");
}

/** Nobody can say how many cloves to buy of what is stocked in grams, unless the catalogue knows their weight. */
function isCountOfMeasured({ pantryUnit, matchedPantryItem }: IngredientAvailability, unit: string): boolean {
  const stocked = getMeasurementUnit(pantryUnit || matchedPantryItem?.unit);
  return getMeasurementUnit(unit)?.family === "count" && stocked !== null && stocked.family !== "count";
}

/** One line for each ingredient and unit. */
export function mergeMissingIngredientLines(lines: readonly MissingIngredientLine[]): readonly MissingIngredientLine[] {
  const merged = new Map<string, MissingIngredientLine>();
  for (const line of lines) {
    const { ingredientId, name, unit } = line;
    const key = `${ingredientId ?? normalizeIngredientMatchText(name)}|${canonicalUnitText(unit)}`;
    const kept = merged.get(key);
    merged.set(key, kept ? mergeLines(kept, line) : line);
  }
  return [...merged.values()];
}

function mergeLines(kept: MissingIngredientLine, later: MissingIngredientLine): MissingIngredientLine {
  const originalText = joinDistinct(kept.originalText ?? "", later.originalText ?? "");
  return {
    ...kept,
    quantity: addRecipeQuantities(kept.quantity, later.quantity),
    ...(originalText && { originalText }),
    notes: joinDistinct(kept.notes, later.notes),
  };
}
