/*
 * Holds the orders of a recipe list as a table and sorts cards by one of them. Each entry other
 * than the alphabetical one builds its comparison from a measure or a name, and rising or falling
 * turns a measure into a comparison. Sorting goes by title first and by the chosen order second,
 * so cards that are equal in the second keep their title order.
 */
import { isFilledText } from "../../base/guards";
import { compareCodeUnits, compareNames } from "../../base/order";
import type { FrameworkRecipe } from "../recipeCards";
import { getRecipeTitleWithoutReference } from "./recipeTexts";

interface RecipeOrder {
  readonly value: string;
  readonly label: string;
  /** Recipes that are equal here follow their titles. */
  readonly compare?: (a: FrameworkRecipe, b: FrameworkRecipe) => number;
}

/** The orders of a recipe list, as Settings offers them. */
export const RECIPE_SORT_OPTIONS: readonly RecipeOrder[] = [
  { value: "alphabetical", label: "Alphabetical" },
  { value: "category", label: "Category", compare: (a, b) => compareNames(a.category, b.category) },
  { value: "ready-first", label: "Ready first", compare: rising(countMissing) },
  { value: "missing-low-to-high", label: "Missing ingredients low to high", compare: rising(countMissing) },
  { value: "missing-high-to-low", label: "Missing ingredients high to low", compare: falling(countMissing) },
  { value: "ingredients-low-to-high", label: "Ingredient count low to high", compare: rising(countIngredients) },
  { value: "ingredients-high-to-low", label: "Ingredient count high to low", compare: falling(countIngredients) },
  { value: "recently-added", label: "Recently added", compare: falling(({ source }) => toTime(source.createdAt)) },
  { value: "recently-updated", label: "Recently updated", compare: falling(({ source }) => toTime(source.updatedAt)) },
  { value: "servings-low-to-high", label: "Servings low to high", compare: rising(countServings) },
  { value: "servings-high-to-low", label: "Servings high to low", compare: falling(countServings) },
  // A recipe without a cook time comes last in either direction.
  {
    value: "cook-time-low-to-high",
    label: "Cook time low to high",
    compare: rising(({ source }) => source.timing?.cookMinutes ?? Number.POSITIVE_INFINITY),
  },
  {
    value: "cook-time-high-to-low",
    label: "Cook time high to low",
    compare: falling(({ source }) => source.timing?.cookMinutes ?? Number.NEGATIVE_INFINITY),
  },
];

/** The cards in the order chosen; by title for an order that isn't known. */
export function sortFrameworkRecipes(
  recipes: readonly FrameworkRecipe[],
  sortMode = "alphabetical",
): readonly FrameworkRecipe[] {
  // Both "alphabetical" and an unknown value leave compare undefined, which means title order
  // alone.
  const { compare } = RECIPE_SORT_OPTIONS.find(({ value }) => value === sortMode) ?? {};
  const byTitle = recipes
    .map((recipe) => ({ recipe, title: getRecipeTitleWithoutReference(recipe) }))
    .sort((a, b) => compareNames(a.title, b.title) || compareCodeUnits(a.recipe.id, b.recipe.id))
    .map(({ recipe }) => recipe);
  // Relies on sort being stable. It sorts in place, which is fine because byTitle is a new array
  // and the caller's list stays as it was.
  return compare ? byTitle.sort(compare) : byTitle;
}

/** A recipe whose readiness isn't known may miss any number. */
function countMissing({ availabilityFilter, missingCount }: FrameworkRecipe): number {
  // With a missingCount of 0 such a recipe would otherwise pass for a ready one; as infinity it
  // comes after a recipe that misses 2 in the rising order.
  return availabilityFilter === "all" ? Number.POSITIVE_INFINITY : missingCount;
}

function countIngredients({ source }: FrameworkRecipe): number {
  // Rows without a filled name don't count, so three blank ones give 0.
  return source.ingredients.filter(({ name }) => isFilledText(name)).length;
}

function countServings({ source }: FrameworkRecipe): number {
  return Math.max(0, source.servings);
}

function toTime(text = ""): number {
  // A missing or unreadable time gives NaN, which would break the comparison, so it becomes 0 and
  // sorts as the oldest.
  return Date.parse(text) || 0;
}

/**
 * A function declaration, so the table above can already call it while the module loads.
 */
function rising(measure: (recipe: FrameworkRecipe) => number) {
  return (a: FrameworkRecipe, b: FrameworkRecipe) => {
    const [first, second] = [measure(a), measure(b)];
    // Compares instead of subtracting, since infinity minus infinity is NaN and two unknown
    // recipes must come out equal.
    return first === second ? 0 : first < second ? -1 : 1;
  };
}

function falling(measure: (recipe: FrameworkRecipe) => number) {
  const compare = rising(measure);
  // Swapping the arguments keeps ties at 0, so equal recipes still run from A to Z, which
  // reversing a sorted list would undo.
  return (a: FrameworkRecipe, b: FrameworkRecipe) => compare(b, a);
}
