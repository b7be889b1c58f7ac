import type { ConnectedMilIngredient } from "../catalogueData";
import { resolveConnectedMilIngredientFromRecipeText } from "../identity/recipeTextMatch";

/** Where the next amount of a line begins. */
const NEXT_AMOUNT = /(?:[,;&+]|\band\b|\bplus\b)\s+(?=\d|[¼-¾⅐-⅞]|(?:an?|one|two|three|four|five|six)\s)/i;

/**
 * What a line says of one of the ingredients that it counts: in «1 small carrot, 1 celery stick and 1 onion» the onion
 * isn't small, and the carrot is no stick.
 */
export function findClauseOf({ ingredientId }: ConnectedMilIngredient, line: string): string {
  const clauses = line.split(NEXT_AMOUNT);
  if (clauses.length === 1) return line;
  const isOwn = (clause: string) => resolveConnectedMilIngredientFromRecipeText(clause)?.ingredientId === ingredientId;
  return clauses.find(isOwn) ?? line;
}
