import { collapseSpaces } from "../../base/text";
import { canonicalUnitText } from "../../catalogue/units/unitRegistry";
import type { ParsedIngredient } from "../../parsing/parsedRecords";
import { stripListBullet } from "../../parsing/textForms";
import type { RecipeIngredient } from "../recipeRecords";
import { readPositiveQuantity } from "./recipeQuantity";

/** The recipe line that a row was read from, when it is known. */
export function getRowLine({
  sourceIngredientLine,
  originalText,
}: Partial<Pick<RecipeIngredient, "sourceIngredientLine" | "originalText">>): string {
  return sourceIngredientLine?.trim() || originalText?.trim() || "";
}

/** The row as one text: "2 cup flour". */
export function joinRowText({ quantity, unit, name }: RecipeIngredient): string {
  return [quantity, unit, name]
    .map((part) => String(part).trim())
    .filter(Boolean)
    .join(" ");
}

/** An ingredient read from a row's texts. What the row says of its place in the recipe still holds. */
export function placeInRow(read: ParsedIngredient, row: RecipeIngredient): RecipeIngredient {
  return { ...read, optional: row.optional || read.optional, component: read.component || row.component };
}

/** Which ingredient a row stands for, and all else that it says. */
export function splitIdentity(row: RecipeIngredient) {
  const { ingredientId, canonicalName, canonicalPantryUnit, displayName, variantLabel, variantSource, ...others } = row;
  const { normalizationStatus, milIdentityConfirmedByUser, requirementMode, ...rest } = others;
  const catalogue = { ingredientId, canonicalName, canonicalPantryUnit, displayName, variantLabel, variantSource };
  return { identity: { ...catalogue, normalizationStatus, milIdentityConfirmedByUser, requirementMode }, rest };
}

/** Whether the row counts pieces, or says nothing of how it is measured. */
export function hasPlainUnit({ unit }: RecipeIngredient): boolean {
  return ["", "each"].includes(canonicalUnitText(unit));
}

const PRESENCE =
  /\b(?:to taste|as (?:needed|required)|for (?:brushing|frying|greasing|dusting|dredging|coating|rolling|serving|garnish|garnishing|topping)|to (?:serve|drizzle))\b/i;
/** «Olive oil 2 tbsp, plus extra to drizzle» needs the two spoons. */
const EXTRA = /\bplus (?:extra|more)\b[^;]*/gi;
const LEADING_AMOUNT =
  /^(?:[.,]?\d|[¼-¾⅐-⅞]|(?:an?|one|two|three|four|five|six|seven|eight|nine|ten|half|quarter|dozen)\b)/i;

/** Whether the recipe needs an amount of the ingredient or only that it is there, as oil for frying. */
export function inferIngredientRequirementMode(row: RecipeIngredient): "presence" | "quantity" {
  if (readPositiveQuantity(row.quantity) === undefined) return "presence";
  const texts = collapseSpaces(
    [row.unit, row.name, row.notes, row.originalText, row.sourceIngredientLine].filter(Boolean).join("; "),
  ).replace(EXTRA, "");
  return PRESENCE.test(texts) && !LEADING_AMOUNT.test(stripListBullet(getRowLine(row) || joinRowText(row)))
    ? "presence"
    : "quantity";
}
