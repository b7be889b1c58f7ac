import { memoizeByObject } from "../../base/memo";
import { toPlainLetters } from "../../base/text";
import type { ListFilter } from "../../shell/ui";
import { matchesAvailabilityFilter } from "../availability/availabilityFilters";
import type { WantedAvailabilityFilter } from "../availability/availabilityRecords";
import { DEFAULT_MEAL_TIME, recipeMatchesMealTime } from "../mealTimes";
import { recipeIsInRecipeBooks } from "../recipeBooks";
import type { FrameworkRecipe } from "../recipeCards";
import type { RecipeBook } from "../recipeRecords";

/** What a recipe list can be narrowed to. */
export type RecipeReadinessFilter = WantedAvailabilityFilter | "needs-review";

export const RECIPE_LIST_PAGE_SIZE = 40;

export const RECIPE_READINESS_CHIPS: readonly ListFilter<WantedAvailabilityFilter>[] = [
  { id: "ready", label: "Ready Now", tone: "success" },
  { id: "one-away", label: "1 Ingredient Away", tone: "warning" },
  { id: "two-away", label: "2 Ingredients Away", tone: "danger" },
  { id: "more-than-two", label: "3+ Ingredients", tone: "danger" },
];

/** The recipes whose title (with its number), category or description holds the text; all of them for a blank one. */
export function searchRecipes(recipes: readonly FrameworkRecipe[], text: string): readonly FrameworkRecipe[] {
  const wanted = toPlainLetters(text.trim());
  return wanted === "" ? recipes : recipes.filter((recipe) => getSearchText(recipe).includes(wanted));
}

export function filterByReadiness(
  recipes: readonly FrameworkRecipe[],
  wanted: RecipeReadinessFilter,
): readonly FrameworkRecipe[] {
  if (wanted === "needs-review") return recipes.filter(needsReview);
  return recipes.filter(({ availabilityFilter }) => matchesAvailabilityFilter(availabilityFilter, wanted));
}

export function needsReview({ availabilityFilter }: FrameworkRecipe): boolean {
  return availabilityFilter === "all";
}

/** How many of the recipes stand in each of the books. */
export function countByBook(books: readonly RecipeBook[], recipes: readonly FrameworkRecipe[]) {
  return books.map((book) => ({
    book,
    count: recipes.filter(({ source }) => recipeIsInRecipeBooks(source, [book.id])).length,
  }));
}

/** The first of the books with most of these recipes, and of those for tonight, which Home counts, if there are any. */
export function findFullestBook(
  books: readonly RecipeBook[],
  recipes: readonly FrameworkRecipe[],
): RecipeBook | undefined {
  const tonight = recipes.filter(({ source }) => recipeMatchesMealTime(source, DEFAULT_MEAL_TIME));
  const counts = countByBook(books, tonight.length > 0 ? tonight : recipes);
  const most = Math.max(...counts.map(({ count }) => count));
  return counts.find(({ count }) => count === most)?.book;
}

/** Where a recipe stands in a list, with the recipes before and after it. */
export function getRecipeListNeighbours(
  recipes: readonly FrameworkRecipe[],
  selectedId: string | undefined,
): { readonly selectedIndex: number; readonly previousId?: string; readonly nextId?: string } {
  const selectedIndex = recipes.findIndex(({ id }) => id === selectedId);
  if (selectedIndex < 0) return { selectedIndex };
  return { selectedIndex, previousId: recipes[selectedIndex - 1]?.id, nextId: recipes[selectedIndex + 1]?.id };
}

/** Made once for each recipe, since every key press asks all of them. */
const getSearchText = memoizeByObject(({ title, category, description }: FrameworkRecipe) =>
  toPlainLetters([title, category, description].join("\n")),
);
