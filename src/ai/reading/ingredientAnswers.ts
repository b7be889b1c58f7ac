import { isText } from "../../base/guards";
import { lazy } from "../../base/lazy";
import type { ConnectedMilIngredient } from "../../catalogue/catalogueData";
import { CONNECTED_MIL_INGREDIENTS } from "../../catalogue/catalogueTables";
import {
  findConnectedMilIngredientById,
  isConnectedMilConflict,
  resolveConnectedMilIngredientIdentity,
} from "../../catalogue/identity/lookup";
import { COMBINED_RECIPE_INGREDIENT_PARTS } from "../../parsing/combinedIngredients";
import { expandIngredientLine } from "../../parsing/compoundLines";

/** The catalogue as every reader gets it. It is long, so it is written at the first reading. */
export const getIngredientCataloguePrompt = lazy(() =>
  [
    "Use the following ingredient catalogue ONLY to map identities. It is not evidence of any photographed size, price, quantity, date or product.",
    "Map the actual ingredient to its ingredientId, or to null when its identity is unclear or the catalogue has no appropriate one.",
    "Interpret shop abbreviations and harmless preparation wording: three large chopped onions are three onions.",
    "Preserve meaningful differences: dried, cooked or canned beans; condensed or plain milk; cuts of meat; genuinely different ingredients.",
    "Never invent a catalogue ID.",
    "Never use common package sizes as evidence of this package's size.",
    "INGREDIENT CATALOGUE (id then name):",
    ...CONNECTED_MIL_INGREDIENTS.filter(isActive).map((row) => `${row.ingredientId}\t${row.ingredientName}`),
  ].join("\n"),
);

export interface AnsweredIdentity {
  readonly ingredientId: string;
  readonly ingredientName: string;
}

/** The catalogue ingredient that a reader named for a text; undefined where the user had better look at it. */
export function resolveAnsweredIngredientIdentity(id: unknown, sourceText: string): AnsweredIdentity | undefined {
  if (id === null || id === undefined) return undefined;
  if (!isText(id)) throw new Error("AI returned an invalid ingredient identity.");
  const ingredient = findConnectedMilIngredientById(id);
  if (!ingredient || !isActive(ingredient)) throw new Error("AI returned an ingredient outside the active catalogue.");
  const { ingredientId, ingredientName } = ingredient;
  if (isConnectedMilConflict(ingredientId, sourceText)) return undefined;
  const [asked, answered] = [ingredientStateSignature(sourceText), ingredientStateSignature(ingredientName)];
  if (asked && answered && asked !== answered) return undefined;
  return namesAnotherFood(sourceText, ingredientId) ? undefined : { ingredientId, ingredientName };
}

/** Coconut milk is no milk: what the app itself finds in the text speaks against a reader that found something else. */
function namesAnotherFood(text: string, ingredientId: string): boolean {
  const found = expandIngredientLine(text).flatMap(({ name }) => resolveConnectedMilIngredientIdentity(name) ?? []);
  const meant = COMBINED_RECIPE_INGREDIENT_PARTS.get(ingredientId) ?? [ingredientId];
  return found.length > 0 && !found.some((food) => meant.includes(food.ingredientId));
}

const STATES = /\b(?:dried|dry|cooked|raw|canned|tinned|condensed|sweetened|unsweetened|concentrated|powdered)\b/g;
const SAME_STATES = new Map([
  ["dry", "dried"],
  ["tinned", "canned"],
]);

/** The words of a text that make one food another: dried, canned, condensed. */
export function ingredientStateSignature(text: string): string {
  const states = text.toLowerCase().match(STATES) ?? [];
  return states
    .map((state) => SAME_STATES.get(state) ?? state)
    .sort()
    .join("|");
}

function isActive({ deprecatedByIngredientId, ingredientStatus }: ConnectedMilIngredient): boolean {
  return !deprecatedByIngredientId && ingredientStatus !== "retired";
}
