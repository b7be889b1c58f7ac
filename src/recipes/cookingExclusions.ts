import { indexFirst } from "../base/groups";
import { isFilledText, uniqueTrimmedStrings } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import { compareCodeUnits, compareNames } from "../base/order";
import { buildDisplayCategorySearchText, matchesDisplayCategoryFilter } from "../catalogue/display/categories";
import { readFreeFrom } from "../catalogue/identity/freeFrom";
import { normalizeConnectedMilKey } from "../catalogue/identity/keys";
import { resolveConnectedMilIngredientIdentity } from "../catalogue/identity/lookup";
import { resolveConnectedMilIngredientFromRecipeText } from "../catalogue/identity/recipeTextMatch";
import { getCatalogueItems } from "../pantry/catalogueItems";
import type { PantryItem } from "../pantry/pantryRecords";
import { listSourceFoods } from "./availability/sourceFoods";
import type { RecipeIngredient, SavedRecipe } from "./recipeRecords";

/** What a recipe's card says when the household excludes one of its ingredients. */
export const EXCLUDED_INGREDIENTS_MESSAGE = "Recipe contains excluded ingredients. Change under recipes> exclusions.";

type ExcludableIngredient = Pick<PantryItem, "id" | "name" | "category" | "subCategory">;

/** The ingredients to choose exclusions from, each once, by name. */
export function listExclusionIngredients<Item extends ExcludableIngredient>(items: readonly Item[]): Item[] {
  const distinct = [...indexFirst(items, ({ id }) => id.trim()).values()];
  return distinct.sort((a, b) => compareNames(a.name, b.name) || compareCodeUnits(a.id, b.id));
}

/** The whole catalogue and what the household added itself, whether a loaded pantry holds it or not. */
export const listExcludableIngredients = memoizeByObject((stockedIngredients: readonly PantryItem[]) =>
  listExclusionIngredients([...getCatalogueItems().values(), ...stockedIngredients]),
);

interface ExclusionFilter {
  readonly searchText?: string;
  readonly category?: string;
  readonly subCategory?: string;
}

/** Eggs come before everything else that lies in the aisle of dairy and eggs. */
export function filterExclusionIngredients<Item extends ExcludableIngredient>(
  items: readonly Item[],
  { searchText = "", category = "All", subCategory = "" }: ExclusionFilter,
): Item[] {
  const search = searchText.trim().toLowerCase();
  const inAisle = items.filter((item) => matchesDisplayCategoryFilter(item, category, subCategory));
  if (search === "") return inAisle;
  const named = inAisle.filter(({ name }) => name.toLowerCase().includes(search));
  const isNamed = new Set(named);
  return [...named, ...inAisle.filter((item) => !isNamed.has(item) && getAisleText(item).includes(search))];
}

const getAisleText = memoizeByObject((item: ExcludableIngredient) => buildDisplayCategorySearchText(item));

export interface ExcludedIngredientNames {
  readonly ingredientNamesById: ReadonlyMap<string, string>;
  /** By the key under which the catalogue compares names. */
  readonly ingredientNamesByKey: ReadonlyMap<string, string>;
}

/**
 * The names of the excluded ingredients, from the catalogue and the household's own. Which pantries are loaded makes no
 * difference, and ids that nobody knows exclude nothing.
 */
export function buildExcludedIngredientNames(
  stockedIngredients: readonly ExcludableIngredient[],
  excludedIds: readonly string[] | undefined,
): ExcludedIngredientNames {
  const ids = new Set(uniqueTrimmedStrings(excludedIds));
  const builtIn = [...ids].flatMap((id) => getCatalogueItems().get(id) ?? []);
  const own = stockedIngredients.filter(({ id }) => ids.has(id.trim()));
  const excluded = listExclusionIngredients([...builtIn, ...own]);
  const byKey = indexFirst(excluded, ({ name }) => normalizeConnectedMilKey(name));
  return {
    ingredientNamesById: new Map(excluded.map(({ id, name }) => [id.trim(), name])),
    ingredientNamesByKey: new Map(Array.from(byKey, ([key, { name }]) => [key, name])),
  };
}

/** The names of the excluded ingredients that a recipe contains, each once, in order. */
export function findExcludedIngredientsInRecipe(recipe: SavedRecipe, names: ExcludedIngredientNames): string[] {
  if (names.ingredientNamesById.size === 0) return [];
  return sortNames(recipe.ingredients.flatMap((row) => findExcludedName(row, names) ?? []));
}

function findExcludedName(
  { ingredientId = "", canonicalName, name, displayName }: RecipeIngredient,
  { ingredientNamesById, ingredientNamesByKey }: ExcludedIngredientNames,
): string | undefined {
  const byId = ingredientNamesById.get(ingredientId.trim());
  if (byId !== undefined) return byId || canonicalName || name;
  for (const text of [canonicalName, name, displayName].filter(isFilledText)) {
    const found =
      listFoodsIn(text)
        .map((id) => ingredientNamesById.get(id))
        .find((excluded) => excluded !== undefined) ?? ingredientNamesByKey.get(normalizeConnectedMilKey(text));
    if (found !== undefined) return found || text;
  }
  return undefined;
}

const DIET = /^(?:meat-free|plant-based|vegan|vegetarian)$/;

/** The foods that a name stands for and where they come from. Gluten-free mayonnaise is still mayonnaise. */
function listFoodsIn(name: string): readonly string[] {
  const ingredient = resolveConnectedMilIngredientIdentity(name);
  if (ingredient) return [ingredient.ingredientId, ...listSourceFoods(ingredient)];
  const { labels, rest } = readFreeFrom(name) ?? { labels: [], rest: "" };
  const food = labels.some((label) => DIET.test(label)) ? undefined : resolveConnectedMilIngredientFromRecipeText(rest);
  return food ? [food.ingredientId, ...listSourceFoods(food)] : [];
}

interface CookingExclusionCheck {
  readonly recipe: SavedRecipe | null | undefined;
  /** Every ingredient that the household has stocked or added, whatever pantry holds it. */
  readonly stockedIngredients: readonly ExcludableIngredient[];
  /** The household's exclusions for all recipes. */
  readonly excludedIngredientIds: readonly string[] | undefined;
  /** The meal plan or occasion that the recipe is cooked for. */
  readonly occasion?: { readonly name: string; readonly excludedIngredientIds?: readonly string[] } | null | undefined;
}

/** Why a recipe isn't cooked, and where to change that; empty when nothing speaks against it. */
export function getRecipeCookingExclusionNotice(check: CookingExclusionCheck): string {
  const { recipe, stockedIngredients, excludedIngredientIds, occasion } = check;
  if (!recipe) return "";
  const exclusions = [
    { place: "Recipes", ids: excludedIngredientIds },
    { place: occasion?.name ?? "", ids: occasion?.excludedIngredientIds },
  ]
    .map(({ place, ids }) => {
      const names = buildExcludedIngredientNames(stockedIngredients, ids);
      return { place, names: findExcludedIngredientsInRecipe(recipe, names) };
    })
    .filter(({ names }) => names.length > 0);
  if (exclusions.length === 0) return "";
  const names = sortNames(exclusions.flatMap((exclusion) => exclusion.names)).join(", ");
  const places = exclusions.map(({ place }) => place).join(" and ");
  return `Cooking is excluded because this recipe contains ${names}. Change Exclusions in ${places} before cooking it.`;
}

function sortNames(names: readonly string[]): string[] {
  return [...new Set(names)].sort(compareNames);
}
