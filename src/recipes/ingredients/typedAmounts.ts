import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";
import {
  countLeadingQuantityTokens,
  countLeadingUnitTokens,
  fixLeadingDecimal,
  normalizeLeadingQuantity,
  replaceLeadingNumberWords,
} from "../../parsing/quantity";
import { normalizeIngredientText } from "../../parsing/textForms";
import type { RecipeIngredient } from "../recipeRecords";
import { editRecipeIngredientQuantity, editRecipeIngredientUnit, renameRecipeIngredient } from "./ingredientEdits";

// People type "500g mince" into the first field they see. Each part then goes to its own field, in their own words.

/** The row with what was typed as its name, and the amount in front of it, if the row has none yet. */
export function typeIngredientName(row: RecipeIngredient, text: string): RecipeIngredient {
  const hasAmount = row.quantity !== "" || row.unit !== "";
  const typed = hasAmount || isKnownName(text) ? undefined : readTypedAmount(text);
  return typed ? renameRecipeIngredient(withAmount(row, typed), typed.rest) : renameRecipeIngredient(row, text);
}

/** The row with what was typed as its quantity, and with the unit and the name behind it, where these are still empty. */
export function typeIngredientQuantity(row: RecipeIngredient, text: string): RecipeIngredient {
  if (row.unit === "" && row.name === "" && isNameAlone(text)) {
    return renameRecipeIngredient({ ...row, quantity: "" }, text);
  }
  const typed = row.unit === "" ? readTypedAmount(text) : undefined;
  if (!typed || !(typed.unit || typed.rest) || (typed.rest && row.name)) {
    return { ...row, ...editRecipeIngredientQuantity(text) };
  }
  const measured = withAmount(row, typed);
  return typed.rest ? renameRecipeIngredient(measured, typed.rest) : measured;
}

/** "00 flour" and "2 minute noodles" are names. */
const isKnownName = (text: string) => resolveConnectedMilIngredientIdentity(text) !== undefined;

/** "some cheese" is no count of two. */
const VAGUE_AMOUNT = /^(some|a few|a little|a bit|plenty)(?: of)?(?: |$)/i;
const AMOUNT_BEGUN = /^(?:an?|half|quarter|to taste|as needed)$/i;

/** "salt and pepper" has no amount, and a row without a name would be lost. */
function isNameAlone(text: string): boolean {
  const plain = normalizeIngredientText(text);
  if (isKnownName(plain)) return true;
  const words = plain.split(" ");
  const saysHowMuch = AMOUNT_BEGUN.test(plain) || countLeadingUnitTokens(words) === words.length;
  return /^\p{L}/u.test(plain) && !saysHowMuch && !readTypedAmount(text);
}

interface TypedAmount {
  readonly quantity: string;
  readonly unit: string;
  readonly rest: string;
}

function withAmount(row: RecipeIngredient, { quantity, unit }: TypedAmount): RecipeIngredient {
  return { ...row, ...editRecipeIngredientQuantity(quantity), ...editRecipeIngredientUnit(unit) };
}

function readTypedAmount(text: string): TypedAmount | undefined {
  const plain = normalizeIngredientText(text);
  const [opening = "", vague = ""] = VAGUE_AMOUNT.exec(plain) ?? [];
  if (vague) return { quantity: vague, unit: "", rest: plain.slice(opening.length) };
  const counted = fixLeadingDecimal(replaceLeadingNumberWords(plain));
  if (!/^\d/.test(counted)) return undefined;
  const words = normalizeLeadingQuantity(counted).split(" ");
  const unitAt = countLeadingQuantityTokens(words);
  // "2 T sugar" are tablespoons; in "2 t" a tomato may be on its way.
  const isSpoon = /^t$/i.test(words[unitAt] ?? "") && words.length > unitAt + 1;
  const restAt = unitAt + (isSpoon ? 1 : countLeadingUnitTokens(words.slice(unitAt)));
  const unit = words.slice(unitAt, restAt).join(" ");
  const rest = words.slice(restAt).join(" ").replace(/^of /i, "");
  // "1 1/" is still being typed, "2 x 400 g" is beyond two fields, and "a la king" counts nothing.
  const isUnclear =
    unitAt === 0 || /^(?:[^\p{L}]|x \d)/u.test(rest) || (unit === "" && /^an? /i.test(plain) && /^1 /.test(counted));
  return isUnclear ? undefined : { quantity: words.slice(0, unitAt).join(" "), unit, rest };
}
