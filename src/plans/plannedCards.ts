import { indexFirst } from "../base/groups";
import { lazy } from "../base/lazy";
import type { PantryItem } from "../pantry/pantryRecords";
import { createRecipeAvailabilityPantryIndex } from "../recipes/availability/pantryIndex";
import { calculateRecipeMatchSummary } from "../recipes/readiness";
import type { FrameworkRecipe } from "../recipes/recipeCards";
import { formatRecipeServingsLabel } from "../recipes/servings";
import type { OccasionRecipeItem } from "./planRecords";

export type PlannedCards = (item: OccasionRecipeItem) => FrameworkRecipe | undefined;

/**
 * The cards of planned recipes, each ready or not for as many as it is planned for. They are worked out as they are
 * asked for, once for each recipe and number of servings.
 */
export function createPlannedCards(
  cards: readonly FrameworkRecipe[],
  pantryItems: readonly PantryItem[],
): PlannedCards {
  const byId = indexFirst(cards, ({ id }) => id);
  const pantryIndex = lazy(() => createRecipeAvailabilityPantryIndex(pantryItems));
  const known = new Map<string, FrameworkRecipe>();
  return ({ recipeId, servings }) => {
    const card = byId.get(recipeId);
    const key = `${servings} ${recipeId}`;
    if (!card || known.has(key)) return known.get(key);
    const matchSummary = calculateRecipeMatchSummary(card.source, pantryItems, servings, pantryIndex());
    const servingsLabel = formatRecipeServingsLabel(card.source, servings);
    const planned = { ...card, ...matchSummary, matchSummary, servingsLabel };
    known.set(key, planned);
    return planned;
  };
}
