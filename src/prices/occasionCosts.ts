import { groupBy } from "../base/groups";
import { roundTo, sumOf } from "../base/numbers";
import { isEnough } from "../catalogue/units/enough";
import { isPantryItemAlwaysInStock } from "../pantry/alwaysInStock";
import type { PantryItem } from "../pantry/pantryRecords";
import { resolveOccasionIngredientRequirement } from "../plans/ingredientRequirement";
import type { OccasionIngredientItem, RecipeOccasion } from "../plans/planRecords";
import { readItemStock } from "../recipes/availability/stockComparison";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { normalizeCurrencyCode } from "./currency";
import { convertToPriceUnit, getPriceUnit } from "./priceDraft";
import type { IngredientPriceProfiles } from "./priceProfiles";
import {
  type CostStatus,
  estimateMissingIngredientCost,
  estimateNeedsCost,
  estimateOptionalCost,
  type MissingIngredientCost,
  type OptionalCostEstimate,
} from "./recipeCosts";
import { listRecipeNeeds, type RecipeNeed } from "./recipeNeeds";

/** What a plan costs: its recipes for as many as they are planned for, and its loose ingredients. */
export interface OccasionCostEstimate extends OptionalCostEstimate {
  readonly status: CostStatus;
  readonly currency: string;
  readonly knownTotal: number;
  readonly recipeCount: number;
  readonly completelyPricedRecipeCount: number;
  readonly unpricedIngredients: readonly string[];
  readonly costToBuyMissingIngredients: MissingIngredientCost;
}

interface OccasionCostRequest {
  readonly occasion: RecipeOccasion;
  readonly recipes: readonly SavedRecipe[];
  readonly pantryItems: readonly PantryItem[];
  readonly profiles: IngredientPriceProfiles;
  readonly currency: string;
}

export function estimateOccasionCost({ occasion, recipes, pantryItems, ...prices }: OccasionCostRequest) {
  const currency = normalizeCurrencyCode(prices.currency);
  const byId = new Map(recipes.map((recipe) => [recipe.id, recipe]));
  const needs = occasion.items.flatMap(({ recipeId, servings }) => {
    const recipe = byId.get(recipeId);
    return recipe ? [listRecipeNeeds(recipe, pantryItems, servings)] : [];
  });
  const ofRecipes = needs.map((own) => own.filter(({ optional }) => !optional));
  const ofIngredients = (occasion.ingredientItems ?? []).map((item) => [toNeed(item, pantryItems)]);
  const price = (needs: readonly RecipeNeed[]) => estimateNeedsCost(needs, prices.profiles, currency);
  const recipeCosts = ofRecipes.map(price);
  const costs = [...recipeCosts, ...ofIngredients.map(price)];
  const isUnknown = costs.every(({ status }) => status === "unavailable");
  const isComplete = costs.every(({ status }) => status === "complete");
  return {
    status: isUnknown ? "unavailable" : isComplete ? "complete" : "partial",
    currency,
    knownTotal: roundTo(sumOf(costs.map(({ knownTotal }) => knownTotal)), 4),
    recipeCount: recipeCosts.length,
    completelyPricedRecipeCount: recipeCosts.filter(({ status }) => status === "complete").length,
    unpricedIngredients: [...new Set(costs.flatMap(({ gaps }) => gaps.map(({ ingredientName }) => ingredientName)))],
    ...estimateOptionalCost(needs.flat(), prices.profiles, currency),
    costToBuyMissingIngredients: estimateMissingIngredientCost(
      joinNeeds([...ofRecipes, ...ofIngredients].flat()),
      prices.profiles,
      currency,
    ),
  } satisfies OccasionCostEstimate;
}

function toNeed(planned: OccasionIngredientItem, pantryItems: readonly PantryItem[]): RecipeNeed {
  const { ingredientId, ingredientName, pantryItem, ...amount } = resolveOccasionIngredientRequirement(
    planned,
    pantryItems,
  );
  const unit = pantryItem && getPriceUnit(pantryItem);
  const quantity =
    pantryItem && unit && !amount.needsReview
      ? (convertToPriceUnit(amount.quantity, amount.unit, unit, pantryItem) ?? undefined)
      : undefined;
  const need: RecipeNeed = {
    key: `ingredient:${ingredientId}`,
    name: ingredientName,
    optional: false,
    item: pantryItem,
    unit,
    quantity,
    isUnconvertible: quantity === undefined,
    isPartlyUnknown: false,
  };
  return { ...need, missing: findMissing([need]) };
}

/** What several recipes need of one ingredient is bought once, and the stock counts once. */
function joinNeeds(needs: readonly RecipeNeed[]): RecipeNeed[] {
  return Array.from(groupBy(needs, ({ key }) => key).values(), (group) => {
    const [first] = group;
    return group.length === 1 ? first! : { ...first!, missing: findMissing(group) };
  });
}

function findMissing(group: readonly RecipeNeed[]): number | undefined {
  const { item } = group[0]!;
  if (item && isPantryItemAlwaysInStock(item)) return 0;
  if (!item || group.some(({ quantity, missing }) => quantity === undefined && missing !== 0)) return undefined;
  const needed = sumOf(group.map(({ quantity = 0 }) => quantity));
  const { quantity: held, unit } = readItemStock(item);
  return isEnough(held, needed, unit) ? 0 : roundTo(needed - Math.max(0, held), 4);
}
