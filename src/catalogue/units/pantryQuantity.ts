import { isOneOf, isPositiveNumber } from "../../base/guards";
import { convertUnitQuantity } from "./convert";
import { convertMassRequirementToCount } from "./countRequirements";
import { convertGramsToMlByDensity, convertMlToGramsByDensity, getIngredientMeasurementProfile } from "./densities";
import type { MeasurementUnit } from "./measurementUnits";
import { getMeasurementUnit } from "./unitRegistry";

export interface PantryStockUnitConversionRequest {
  readonly recipeQuantity: number;
  readonly recipeUnit: string;
  /** Names grams, millilitres or pieces; kilograms and litres are no units of stock here. */
  readonly pantryStockUnit: string;
  readonly ingredientId?: string | undefined;
  readonly ingredientName?: string | undefined;
  /** A text that may name the ingredient's size or form. */
  readonly sourceLabel?: string | undefined;
}

type PantryStockUnitStatus =
  | "INVALID_QUANTITY"
  | "UNSUPPORTED_UNIT_FAMILY"
  | "SAME_UNIT"
  | "CONVERTED"
  | "MISSING_IDENTITY"
  | "MISSING_PROFILE"
  | "MISSING_DENSITY";

/** How a recipe's or an older record's amount stands in a pantry's stock unit, or why it can't. */
export interface PantryStockUnitConversion {
  readonly status: PantryStockUnitStatus;
  readonly originalQuantity: number;
  readonly originalUnit: string;
  readonly pantryStockUnit: string;
  readonly convertedQuantity: number | null;
  readonly convertedUnit: string | null;
  readonly ingredientId: string | undefined;
  readonly ingredientName: string | undefined;
  readonly reason: string;
  readonly source: "NONE" | "DIRECT_UNIT" | "DENSITY_BASELINE";
}

export function convertRecipeQuantityToPantryStockUnit(
  request: PantryStockUnitConversionRequest,
): PantryStockUnitConversion {
  const { status, quantity, reason, source } = convert(request);
  return {
    status,
    originalQuantity: request.recipeQuantity,
    originalUnit: request.recipeUnit,
    pantryStockUnit: request.pantryStockUnit,
    convertedQuantity: quantity,
    convertedUnit: quantity === null ? null : request.pantryStockUnit,
    ingredientId: request.ingredientId,
    ingredientName: request.ingredientName,
    reason,
    source,
  };
}

interface Outcome extends Pick<PantryStockUnitConversion, "status" | "reason" | "source"> {
  readonly quantity: number | null;
}

function refuse(status: PantryStockUnitStatus, reason: string): Outcome {
  return { status, quantity: null, reason, source: "NONE" };
}

function convert(request: PantryStockUnitConversionRequest): Outcome {
  const { recipeQuantity: quantity, ingredientId, ingredientName } = request;
  if (!isPositiveNumber(quantity)) {
    return refuse("INVALID_QUANTITY", "Recipe quantity must be a finite positive number.");
  }
  const to = getMeasurementUnit(request.pantryStockUnit);
  const written = getMeasurementUnit(request.recipeUnit);
  // Ounces of what is stocked in millilitres are fluid ounces.
  const from = written?.unit === "ounce" && to?.unit === "ml" ? getMeasurementUnit("fluid ounce") : written;
  if (!from || !to || !isOneOf(to.unit, ["gram", "ml", "each"])) {
    return refuse("UNSUPPORTED_UNIT_FAMILY", "Recipe or pantry stock unit is not supported by approved unit logic.");
  }
  if (from === to) {
    const reason = "Recipe unit already matches pantry stock unit.";
    return { status: "SAME_UNIT", quantity, reason, source: "DIRECT_UNIT" };
  }
  if (from.family === to.family) {
    const direct = convertUnitQuantity({ quantity, fromUnit: from.unit, toUnit: to.unit });
    if (!direct.ok) return refuse("UNSUPPORTED_UNIT_FAMILY", direct.reason);
    const reason = "Converted with approved direct unit logic.";
    return { status: "CONVERTED", quantity: direct.quantity, reason, source: "DIRECT_UNIT" };
  }
  if (from.family === "mass" && to.unit === "each") {
    const context = request.sourceLabel || ingredientName;
    const count = convertMassRequirementToCount({
      quantity,
      sourceUnit: from.unit,
      ingredientId,
      ingredientName,
      context,
    });
    if (!count.ok) return refuse("UNSUPPORTED_UNIT_FAMILY", count.reason);
    return { status: "CONVERTED", quantity: count.quantity, reason: count.reason, source: "DIRECT_UNIT" };
  }
  if (from.family === "volume" && to.unit === "gram") return convertByDensity(request, from, "ml");
  if (from.family === "mass" && to.unit === "ml") return convertByDensity(request, from, "gram");
  return refuse(
    "UNSUPPORTED_UNIT_FAMILY",
    "Only same-family units or resolved mass/volume density bridges are supported.",
  );
}

function convertByDensity(
  { recipeQuantity, ingredientId, ingredientName, sourceLabel }: PantryStockUnitConversionRequest,
  from: MeasurementUnit,
  base: "ml" | "gram",
): Outcome {
  if (!ingredientId) {
    return refuse("MISSING_IDENTITY", "Ingredient identity is required before density baseline conversion.");
  }
  const profile = getIngredientMeasurementProfile(ingredientId, sourceLabel || ingredientName);
  if (!profile) {
    return refuse("MISSING_PROFILE", "No ingredient measurement profile exists for the resolved ingredient identity.");
  }
  if (!profile.densityProfile) {
    return refuse("MISSING_DENSITY", "No approved density profile exists for this ingredient identity.");
  }
  const amount = convertUnitQuantity({ quantity: recipeQuantity, fromUnit: from.unit, toUnit: base });
  const bridge = base === "ml" ? convertMlToGramsByDensity : convertGramsToMlByDensity;
  const converted = amount.ok ? bridge(profile.ingredientId, amount.quantity, sourceLabel) : undefined;
  if (!converted) {
    const direction = base === "ml" ? "volume to weight" : "weight to volume";
    return refuse("MISSING_DENSITY", `Approved density baseline cannot convert this ${direction}.`);
  }
  return { status: "CONVERTED", quantity: converted.value, reason: converted.reason, source: "DENSITY_BASELINE" };
}
