import type { ConnectedMilDefaultWeight } from "../catalogueData";
import { normalizeConnectedMilKey } from "../identity/keys";
import { findConnectedMilIngredientById, findConnectedMilIngredientByNameOrAlias } from "../identity/lookup";
import { getDefaultWeights } from "../ingredientRows";
import { getExactPieceWeight, isPieceSize } from "./pieceWeights";
import { resolveMeasurementUnit } from "./unitRegistry";

/** What one part of an ingredient weighs or holds: exactly one of grams and millilitres is known. */
export interface IngredientPartSize {
  readonly ingredientName: string;
  readonly ingredientId: string;
  readonly partUnit: string;
  readonly gramsPerPart?: number;
  readonly mlPerPart?: number;
  readonly confidence: "high" | "medium" | "low";
  readonly notes: string;
}

/** The size of one part ("slice", "clove", "medium" ...) of the ingredient with this id, name or slug. */
export function findIngredientPartSize(idOrName: string, partUnit: string): IngredientPartSize | null {
  const ingredient = findConnectedMilIngredientById(idOrName) ?? findConnectedMilIngredientByNameOrAlias(idOrName);
  const rows = ingredient ? getDefaultWeights(ingredient.ingredientId) : [];
  const part = normalizeConnectedMilKey(partUnit);
  const size = isPieceSize(part) ? part : "default";
  const weighed = rows.flatMap((row) => {
    const weight = getExactPieceWeight(row, size);
    return weight === undefined ? [] : { row, weight };
  });
  const found =
    weighed.find(({ row }) => isPart(row, part)) ??
    (size === "default" ? undefined : weighed.find(({ row }) => row.formOrUnit === "each"));
  const unit = resolveMeasurementUnit(found?.row.weightUnit);
  if (!ingredient || !found || (unit !== "gram" && unit !== "ml")) return null;
  return {
    ingredientName: ingredient.ingredientName,
    ingredientId: ingredient.ingredientId,
    partUnit,
    ...(unit === "gram" ? { gramsPerPart: found.weight } : { mlPerPart: found.weight }),
    confidence: gradeConfidence(found.row.sourceConfidence),
    notes: found.row.reviewNotes || `Canonical MIL reference: ${found.row.formOrUnit}.`,
  };
}

function isPart({ formOrUnit }: ConnectedMilDefaultWeight, part: string): boolean {
  const form = normalizeConnectedMilKey(formOrUnit);
  const words = form.split(" ");
  return listVariants(part).some((variant) => variant === form || words.includes(variant));
}

/** The part as asked and a plain singular of it. Callers ask for one part, so it need not know "slices". */
function listVariants(part: string): string[] {
  const singular = part.endsWith("ies") ? `${part.slice(0, -3)}y` : part.replace(/es$|([^s])s$/, "$1");
  const leaf = part === "leave" || part === "leaves" ? "leaf" : "";
  return [part, singular, leaf].filter((variant) => variant !== "");
}

function gradeConfidence(source: string): IngredientPartSize["confidence"] {
  const grade = normalizeConnectedMilKey(source);
  if (/high|explicit|user reviewed/.test(grade)) return "high";
  return /low|inferred/.test(grade) ? "low" : "medium";
}
