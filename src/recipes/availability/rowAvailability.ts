import { roundTo } from "../../base/numbers";
import { isEnough } from "../../catalogue/units/enough";
import { isAlwaysInStockByDefault, isPantryItemAlwaysInStock } from "../../pantry/alwaysInStock";
import type { PantryItem } from "../../pantry/pantryRecords";
import type { IngredientAvailability, IngredientAvailabilityStatus } from "./availabilityRecords";
import { findSupply, type RecipeAvailabilityPantryIndex } from "./pantryIndex";
import type { Requirement, RowRequirement } from "./requirements";
import { listSameFoods, listStates } from "./sourceFoods";
import { isInStock } from "./standIns";
import { convertRequirement, countWholeTins, type ItemStock, readItemStock } from "./stockComparison";

/** How much of each pantry item other rows take, by its id. */
type Taken = ReadonlyMap<string, number>;

/** How the rows of a recipe meet the pantry. Rows that leave a choice choose from what the others leave. */
export function evaluateRows(
  rows: readonly RowRequirement[],
  pantry: RecipeAvailabilityPantryIndex,
): readonly (readonly IngredientAvailability[])[] {
  const taken = new Map<string, number>();
  const evaluate = (row: RowRequirement) => {
    const entries = evaluateRow(row, pantry, taken);
    for (const { matchedPantryItem: item, convertedRequiredQuantity = 0, optional } of entries) {
      if (item && !optional) taken.set(item.id, (taken.get(item.id) ?? 0) + convertedRequiredQuantity);
    }
    return entries;
  };
  const settled = rows.map((row) => (leavesChoice(row) ? undefined : evaluate(row)));
  return rows.map((row, index) => settled[index] ?? evaluate(row));
}

const leavesChoice = ({ needs, parts }: RowRequirement) => needs !== "all" && parts.length > 1;

/** One entry, or one for each ingredient that the row needs. */
function evaluateRow(
  { listName, needs, parts }: RowRequirement,
  pantry: RecipeAvailabilityPantryIndex,
  taken: Taken,
): readonly IngredientAvailability[] {
  const entries = parts.map((part) => evaluateRequirement(part, pantry));
  if (entries.length < 2) return entries.flatMap((entry) => addOtherState(entry, parts[0]!, pantry));
  const names = parts.map(({ name }) => name);
  if (needs === "all") {
    return entries.map((entry) => ({
      ...entry,
      matchReason: `${entry.matchReason} Evaluated as one part of required compound ingredient ${names.join(" AND ")}.`,
    }));
  }
  const eaten = entries.filter(({ matchedPantryItem }) => !matchedPantryItem?.isExcluded);
  // Where two are as good, the recipe's own order decides.
  const best = (eaten.length > 0 ? eaten : entries).reduce((chosen, entry) =>
    isBetter(entry, chosen, taken) ? entry : chosen,
  );
  return [
    {
      ...best,
      recipeIngredientName: listName ?? best.recipeIngredientName,
      matchReason: `${best.matchReason} Evaluated as one of ${names.join(" OR ")}.`,
    },
  ];
}

/** Tins that were stocked as sweetcorn and tins that are canned sweetcorn make up three of them together. */
function addOtherState(
  entry: IngredientAvailability,
  requirement: Requirement,
  { eatenById }: RecipeAvailabilityPantryIndex,
): readonly IngredientAvailability[] {
  const { status, matchedPantryItem: item, pantryQuantity: held, pantryUnit: unit, shortageQuantity: rest = 0 } = entry;
  const ids = listStates(requirement.ingredientId);
  if (status !== "partial" || !item || !ids.includes(item.id)) return [entry];
  const other = ids.flatMap((id) => (id === item.id ? [] : (eatenById.get(id) ?? []))).find(isInStock);
  if (!other || readItemStock(other).unit !== unit) return [entry];
  const stock = readItemStock(other);
  const needed = { ...requirement, quantity: rest, amount: rest, unit, cookedWeight: 1, line: "" };
  const amount = { requiredQuantity: held, requiredUnit: unit, convertedRequiredQuantity: held, shortageQuantity: 0 };
  return [
    { ...entry, ...amount, status: "available", matchReason: `${nameMatch(item)} is used up.` },
    {
      ...entry,
      ...describe(needed),
      matchedPantryItem: other,
      pantryQuantity: stock.quantity,
      pantryUnit: unit,
      ...compare(needed, other, stock),
    },
  ];
}

const STATUS_ORDER = ["available", "optional", "partial", "incompatible-unit", "missing"];

/** The place of a status from the best to the worst. */
export function rankStatus(status: IngredientAvailabilityStatus): number {
  return STATUS_ORDER.indexOf(status);
}

function isBetter(a: IngredientAvailability, b: IngredientAvailability, taken: Taken): boolean {
  return (rankOption(a, taken) - rankOption(b, taken) || countLeft(b, taken) - countLeft(a, taken)) < 0;
}

function rankOption(entry: IngredientAvailability, taken: Taken): number {
  const { status, pantryQuantity, convertedRequiredQuantity: needed = 0 } = entry;
  // What isn't there is no better for an amount that nobody can weigh.
  if (status === "incompatible-unit" && pantryQuantity === 0) return rankStatus("missing");
  return rankStatus(status === "available" && needed > countLeft(entry, taken) ? "partial" : status);
}

function countLeft({ matchedPantryItem, pantryQuantity }: IngredientAvailability, taken: Taken): number {
  return pantryQuantity - (taken.get(matchedPantryItem?.id ?? "") ?? 0);
}

function evaluateRequirement(asked: Requirement, pantry: RecipeAvailabilityPantryIndex): IngredientAvailability {
  if (asked.rowType !== "ingredient") {
    return { ...describe(asked), status: "optional", confidence: "unknown", matchReason: IGNORED_ROWS[asked.rowType] };
  }
  const { requirement, item, confidence, isAvailable } = findSupply(asked, pantry);
  const entry = describe(requirement);
  if (!requirement.ingredientId) {
    return {
      ...entry,
      status: "incompatible-unit",
      confidence: "unknown",
      matchReason: "Choose the matching ingredient from All ingredients to check its stock.",
      reviewReason: "identity",
    };
  }
  if (requirement.isNonStock) {
    return {
      ...entry,
      ...NOTHING_NEEDED,
      requiredQuantity: 0,
      requiredUnit: "",
      status: "available",
      confidence: "normalized",
      matchReason: "Water and ice are treated as household non-stock items and do not block recipe readiness.",
    };
  }
  if (!item && [requirement.ingredientId, ...listSameFoods(requirement.ingredientId)].some(isInEveryKitchen)) {
    const matchReason = `${requirement.name} is taken to be always in stock and does not block recipe readiness.`;
    return {
      ...entry,
      ...NOTHING_NEEDED,
      shortageUnit: requirement.stockUnit,
      status: "available",
      confidence,
      matchReason,
    };
  }
  if (!item) {
    return { ...entry, confidence, ...lackAll(requirement, requirement.stockUnit, "No pantry match found.") };
  }
  const stock = readItemStock(item);
  const matched = { ...entry, confidence, matchedPantryItem: item } as const;
  if (!isAvailable) {
    const reason = `${nameMatch(item)}, but it is not checked as available in this pantry.`;
    return { ...matched, pantryPresence: "unchecked", ...lackAll(requirement, stock.unit, reason) };
  }
  return {
    ...matched,
    pantryPresence: "available",
    pantryQuantity: stock.quantity,
    pantryUnit: stock.unit,
    ...compare(requirement, item, stock),
  };
}

const isInEveryKitchen = (id: string) => isAlwaysInStockByDefault(id);

const IGNORED_ROWS = {
  "decorator-non-food": "Ingredient row is decorator or non-food text and is ignored for availability.",
  "descriptor-only": "Ingredient row contains only preparation descriptor text and is ignored for availability.",
};

const NOTHING_NEEDED = { convertedRequiredQuantity: 0, shortageQuantity: 0, shortageUnit: "" };

/** What every entry says of its requirement. */
function describe(requirement: Requirement) {
  const { name, quantity, unit, part, optional, notes, sourceIndex, component, importance } = requirement;
  return {
    recipeIngredientName: name,
    requiredQuantity: quantity,
    requiredUnit: unit,
    part,
    pantryQuantity: 0,
    pantryUnit: "",
    optional,
    notes,
    sourceIndexes: [sourceIndex],
    sourceComponents: component === "" ? [] : [component],
    ingredientRole: importance.role,
    ingredientImportance: importance.importance,
    ingredientImportanceConfidence: importance.confidence,
    ingredientImportanceReasons: importance.reasons,
    substitutionCandidates: [],
  };
}

function nameMatch({ name }: PantryItem): string {
  return `Matched pantry item "${name}"`;
}

type Verdict = Pick<IngredientAvailability, "status" | "matchReason"> & Partial<IngredientAvailability>;

/** Nothing of it is there: all that the recipe asks for is missing, in the unit in which the ingredient is stocked. */
function lackAll(requirement: Requirement, unit: string, reason: string): Verdict {
  const { optional, isPresence } = requirement;
  const status = optional ? "optional" : "missing";
  if (isPresence || unit === "") return { status, pantryUnit: unit, shortageUnit: unit, matchReason: reason };
  const conversion = convertRequirement(requirement, unit);
  if (!conversion.ok) {
    return {
      status: optional ? "optional" : "incompatible-unit",
      pantryUnit: unit,
      shortageUnit: "",
      matchReason: `${reason} ${conversion.reason} The original amount is preserved for review; no pantry quantity was invented.`,
      reviewReason: "unit",
    };
  }
  const quantity = countWholeTins(conversion.quantity, unit, requirement);
  return {
    status,
    requiredQuantity: quantity,
    requiredUnit: unit,
    convertedRequiredQuantity: quantity,
    pantryUnit: unit,
    shortageQuantity: quantity,
    shortageUnit: unit,
    matchReason: joinReasons(reason, conversion.reason),
  };
}

function compare(requirement: Requirement, item: PantryItem, stock: ItemStock): Verdict {
  const { optional, isPresence } = requirement;
  const match = nameMatch(item);
  const nothingShort = { ...NOTHING_NEEDED, shortageUnit: stock.unit };
  if (isPantryItemAlwaysInStock(item)) {
    const matchReason = `${match} is marked always in stock and does not block recipe readiness.`;
    return { ...nothingShort, status: "available", matchReason };
  }
  if (optional) {
    const conversion = isPresence ? undefined : convertRequirement(requirement, stock.unit);
    const converted = conversion?.ok ? { convertedRequiredQuantity: conversion.quantity } : {};
    return { ...converted, status: "optional", matchReason: `Optional ingredient matched pantry item "${item.name}".` };
  }
  if (isPresence && stock.quantity > 0) {
    const matchReason = `${match}; the source requires stock presence but provides no computable amount.`;
    return { ...nothingShort, status: "available", matchReason };
  }
  if (isPresence) {
    const matchReason = `${match}, but its stock is zero and the source requires ingredient presence.`;
    return { status: "missing", convertedRequiredQuantity: 0, shortageUnit: stock.unit, matchReason };
  }
  if (stock.quantity <= 0) return lackAll(requirement, stock.unit, `${match}, but its stock is zero.`);
  return compareAmounts(requirement, stock, match);
}

function compareAmounts(requirement: Requirement, { quantity: held, unit }: ItemStock, match: string): Verdict {
  const conversion = convertRequirement(requirement, unit);
  if (!conversion.ok) {
    const matchReason = conversion.isCount
      ? `${conversion.reason} Original count is preserved on the recipe; no stock quantity was invented.`
      : conversion.reason;
    return { status: "incompatible-unit", shortageUnit: "", matchReason };
  }
  const { isCount, reason } = conversion;
  const hasEnough = isEnough(held, conversion.quantity, unit, requirement.isPackaged);
  // Cooking then takes all that is there.
  const quantity = hasEnough
    ? Math.min(conversion.quantity, held)
    : countWholeTins(conversion.quantity, unit, requirement);
  const shortage = Math.max(0, roundTo(quantity - held, 4));
  return {
    // Pieces are told in the unit in which they are stocked, measures as the recipe gives them.
    ...(isCount && { requiredQuantity: conversion.quantity, requiredUnit: unit }),
    status: shortage > 0 ? "partial" : "available",
    convertedRequiredQuantity: quantity,
    shortageQuantity: shortage,
    shortageUnit: unit,
    matchReason: joinReasons(
      shortage > 0 ? `${match} is short by ${shortage} ${unit}.` : `${match} has enough stock.`,
      reason,
    ),
  };
}

function joinReasons(...reasons: readonly (string | undefined)[]): string {
  return reasons.filter(Boolean).join(" ");
}
