import { readNumber, roundTo } from "../../base/numbers";
import type { ConnectedMilCupSpoonWeight, ConnectedMilDefaultWeight, ConnectedMilIngredient } from "../catalogueData";
import { findConnectedMilIngredientById, findConnectedMilIngredientByNameOrAlias } from "../identity/lookup";
import { resolveConnectedMilIngredientFromRecipeText } from "../identity/recipeTextMatch";
import { getCupSpoonWeights, getDefaultWeights } from "../ingredientRows";
import { consensusDensity, densityFromCupSpoonWeight, filterCupSpoonWeightsByForm } from "./cupSpoonWeights";
import type { MeasurementUnit, UnitFamily, UnitName } from "./measurementUnits";
import { getPieceWeight, isPieceSize } from "./pieceWeights";
import { getMeasurementUnit, resolveMeasurementUnit, type UnitText } from "./unitRegistry";

export interface UnitConversionRequest {
  readonly quantity: number | string;
  readonly fromUnit: UnitText;
  readonly toUnit: UnitText;
  /** The ingredient matters only between counts, masses and volumes. */
  readonly ingredientId?: string | undefined;
  /** Also chooses among the ingredient's forms: "packed brown sugar" weighs more than loose. */
  readonly ingredientName?: string | undefined;
}

export type UnitConversionResult =
  | {
      readonly ok: true;
      readonly quantity: number;
      readonly unit: UnitName;
      readonly confidence: "exact" | "standard" | "ingredient";
      readonly reason?: string | undefined;
    }
  | { readonly ok: false; readonly confidence: "unsupported"; readonly reason: string };

/** A quantity in another unit. Refusals carry a reason to show; callers then leave the amount as written. */
export function convertUnitQuantity(request: UnitConversionRequest): UnitConversionResult {
  const quantity = readNumber(request.quantity);
  if (!Number.isFinite(quantity)) return refuse("Quantity is not numeric.");
  const from = getMeasurementUnit(request.fromUnit);
  const to = getMeasurementUnit(request.toUnit);
  if (!from || !to) return refuse("Unknown or missing unit.");
  if (from === to) return { ok: true, quantity, unit: to.unit, confidence: "exact" };
  if (from.family === to.family) {
    if (from.family === "count") {
      return refuse("Choose an ingredient with a known unit size in All ingredients to convert between these units.");
    }
    const converted = roundTo((quantity * from.toBaseFactor) / to.toBaseFactor, 4);
    return { ok: true, quantity: converted, unit: to.unit, confidence: "standard" };
  }
  const ingredient = findIngredient(request);
  const fact = ingredient && findConversionFact(ingredient, request.ingredientName, from, to);
  if (!fact) return refuse("No ingredient-specific conversion exists for different unit families.");
  const converted = fact.unit === from ? quantity * fact.makes : quantity / fact.makes;
  return { ok: true, quantity: roundTo(converted, 4), unit: to.unit, confidence: "ingredient", reason: fact.note };
}

function refuse(reason: string): UnitConversionResult {
  return { ok: false, confidence: "unsupported", reason };
}

function findIngredient({ ingredientId = "", ingredientName = "" }: UnitConversionRequest) {
  return (
    findConnectedMilIngredientById(ingredientId) ??
    findConnectedMilIngredientByNameOrAlias(ingredientName) ??
    resolveConnectedMilIngredientFromRecipeText(ingredientName) ??
    findConnectedMilIngredientByNameOrAlias(ingredientId)
  );
}

/** How many of the other unit one of this unit makes, for one ingredient. */
interface ConversionFact {
  readonly unit: MeasurementUnit;
  readonly makes: number;
  readonly note: string;
}

function findConversionFact(
  { ingredientId }: ConnectedMilIngredient,
  context: string | undefined,
  from: MeasurementUnit,
  to: MeasurementUnit,
): ConversionFact | undefined {
  const ofFamily = (family: UnitFamily) => [from, to].find((unit) => unit.family === family);
  const [count, volume, mass] = [ofFamily("count"), ofFamily("volume"), ofFamily("mass")];
  if (count) return weighPiece(getDefaultWeights(ingredientId), count, count === from ? to : from);
  return volume && mass && weighVolume(getCupSpoonWeights(ingredientId), context, volume, mass);
}

/** Only a single row may answer: "can" and "tin" are one unit, so two rows for them are no answer. */
function weighPiece(
  rows: readonly ConnectedMilDefaultWeight[],
  count: MeasurementUnit,
  target: MeasurementUnit,
): ConversionFact | undefined {
  const size = isPieceSize(count.unit) ? count.unit : "default";
  const unitOf = ({ formOrUnit }: ConnectedMilDefaultWeight) => resolveMeasurementUnit(formOrUnit);
  const answering = rows.filter((row) => unitOf(row) === count.unit || (size !== "default" && unitOf(row) === "each"));
  const unnamed = rows.filter((row) => unitOf(row) === null);
  const [row, ...others] = answering.length === 0 && count.unit === "each" ? unnamed : answering;
  const weight = row && getPieceWeight(row, size);
  const weightUnit = getMeasurementUnit(row?.weightUnit);
  if (!row || others.length > 0 || !weight || weightUnit?.family !== target.family) return undefined;
  return {
    unit: count,
    makes: (weight * weightUnit.toBaseFactor) / target.toBaseFactor,
    note: row.reviewNotes || `Unit size from All ingredients (${row.formOrUnit}).`,
  };
}

function weighVolume(
  rows: readonly ConnectedMilCupSpoonWeight[],
  context: string | undefined,
  volume: MeasurementUnit,
  mass: MeasurementUnit,
): ConversionFact | undefined {
  // The form is chosen among all rows first: what a text calls liquid must not be weighed as the spoonable form.
  const weighed = filterCupSpoonWeightsByForm(rows, context).flatMap((row) => {
    const density = row.unit === "gram" ? densityFromCupSpoonWeight(row) : undefined;
    return density === undefined ? [] : { row, grams: density * volume.toBaseFactor };
  });
  const grams = consensusDensity(weighed.map((entry) => entry.grams));
  if (grams === undefined) return undefined;
  const evidence = weighed.find((entry) => Math.abs(entry.grams - grams) <= 0.0001)!.row;
  return {
    unit: volume,
    makes: grams / mass.toBaseFactor,
    note: evidence.reviewNotes || `Density from All ingredients (${evidence.form}).`,
  };
}
