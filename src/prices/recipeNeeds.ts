import { groupBy } from "../base/groups";
import { memoizeByObject } from "../base/memo";
import { roundTo, sumOf } from "../base/numbers";
import { isPantryItemAlwaysInStock } from "../pantry/alwaysInStock";
import { getCatalogueItems } from "../pantry/catalogueItems";
import type { PantryItem } from "../pantry/pantryRecords";
import { createRecipeAvailabilityPantryIndex, findSupply } from "../recipes/availability/pantryIndex";
import { getRecipeRequirements, type Requirement } from "../recipes/availability/requirements";
import { convertRequirement } from "../recipes/availability/stockComparison";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { getPriceUnit } from "./priceDraft";
import type { PriceUnit } from "./priceRecords";

/** What a recipe needs of one ingredient, as far as no price matters. */
export interface RecipeNeed {
  /** The same for all that asks for this ingredient. */
  readonly key: string;
  readonly name: string;
  readonly optional: boolean;
  /** What serves it: the pantry's item, else the catalogue's. Absent while nobody knows which ingredient is meant. */
  readonly item?: PantryItem | undefined;
  readonly unit?: PriceUnit | undefined;
  /** Absent where the recipe gives no usable amount. */
  readonly quantity?: number | undefined;
  /** The recipe says how much, but nobody can tell it in the ingredient's unit. */
  readonly isUnconvertible: boolean;
  /** Some of its rows say no amount. */
  readonly isPartlyUnknown: boolean;
}

/**
 * What a recipe needs of the pantries at a number of servings. The latest answer is kept with the recipe: a new price
 * changes none of it.
 */
export function listRecipeNeeds(
  recipe: SavedRecipe,
  pantryItems: readonly PantryItem[],
  servings: number,
): readonly RecipeNeed[] {
  const latest = latestOf(recipe);
  if (latest.pantryItems !== pantryItems || latest.servings !== servings) {
    Object.assign(latest, { pantryItems, servings, needs: findNeeds(recipe, pantryItems, servings) });
  }
  return latest.needs ?? [];
}

interface LatestNeeds {
  pantryItems?: readonly PantryItem[];
  servings?: number;
  needs?: readonly RecipeNeed[];
}

const latestOf = memoizeByObject((_recipe: SavedRecipe): LatestNeeds => ({}));

function findNeeds(recipe: SavedRecipe, pantryItems: readonly PantryItem[], servings: number): readonly RecipeNeed[] {
  const pantry = createRecipeAvailabilityPantryIndex(pantryItems);
  const asked = getRecipeRequirements(recipe, servings).rows.flatMap(({ needs, parts }) => {
    const supplied = parts
      // Nobody buys tap water, and what is no food isn't part of the meal.
      .filter(({ isNonStock, rowType }) => !isNonStock && rowType === "ingredient")
      .map((part) => {
        const { requirement, item, isAvailable } = findSupply(part, pantry);
        return { requirement, item: isAvailable ? item : undefined };
      });
    if (needs === "all" || supplied.length < 2) return supplied;
    return [
      supplied.find(({ item }) => item && (item.quantity > 0 || isPantryItemAlwaysInStock(item))) ?? supplied[0]!,
    ];
  });
  const groups = groupBy(asked, ({ requirement }) => `${keyOf(requirement)} ${requirement.optional}`);
  return Array.from(groups.values(), (rows) => describeNeed(rows));
}

interface Supplied {
  readonly requirement: Requirement;
  readonly item: PantryItem | undefined;
}

function keyOf({ ingredientId, name }: Requirement): string {
  return ingredientId ? `ingredient:${ingredientId}` : `name:${name.trim().toLowerCase()}`;
}

function describeNeed(rows: readonly Supplied[]): RecipeNeed {
  const { requirement, item: stocked } = rows[0]!;
  const item = stocked ?? getCatalogueItems().get(requirement.ingredientId ?? "");
  const unit = item && getPriceUnit(item);
  const described = {
    key: keyOf(requirement),
    name: item?.name ?? requirement.name,
    optional: requirement.optional,
    item,
    unit,
  };
  const measured = rows.filter(({ requirement: { isPresence } }) => !isPresence);
  const isPartlyUnknown = measured.length < rows.length;
  const amounts = unit
    ? measured.map((row) => ({ part: row.requirement.part, ...convert(row.requirement, unit) }))
    : [];
  const isUnconvertible = amounts.some(({ quantity }) => quantity === undefined);
  const quantity = amounts.length > 0 && !isUnconvertible ? addAmounts(amounts) : undefined;
  return { ...described, isPartlyUnknown, isUnconvertible, quantity };
}

function convert(requirement: Requirement, unit: string): { readonly quantity?: number } {
  const conversion = convertRequirement(requirement, unit);
  return conversion.ok ? { quantity: conversion.quantity } : {};
}

/** The lemon that gave its zest still has its juice: of parts, the greatest amount counts. */
function addAmounts(amounts: readonly { readonly part: string; readonly quantity?: number }[]): number {
  const sums = Array.from(
    groupBy(amounts, ({ part }) => part),
    ([part, group]) => ({ part, sum: sumOf(group.map(({ quantity = 0 }) => quantity)) }),
  );
  const whole = sums.find(({ part }) => part === "")?.sum ?? 0;
  return roundTo(whole + Math.max(0, ...sums.filter(({ part }) => part !== "").map(({ sum }) => sum)), 4);
}
