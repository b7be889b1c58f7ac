import type { KeptValue } from "../../shell/kept";
import type { FrameworkRecipe } from "../recipeCards";

// What the screens and the work on readiness tell each other: read and set these with `useKept`.

export interface RecipeAvailabilityState {
  /** The cards of Home and Pantry: recipes of the loaded books that suit the meal, once their readiness is known. */
  readonly dashboardRecipes: readonly FrameworkRecipe[];
  /** How many others are ready. They are worked out after those, and nobody knows before. */
  readonly readyForOtherMeals: number | undefined;
  /** The cards of the Recipes screen. A recipe whose readiness isn't known yet has the filter "all". */
  readonly recipes: readonly FrameworkRecipe[];
  readonly loading: boolean;
  readonly progress: RecipeAvailabilityProgress;
}

export interface RecipeAvailabilityProgress {
  readonly done: number;
  readonly total: number;
  readonly phase: "idle" | "preparing" | "calculating";
}

/** The readiness of the household's recipes, kept up to date while Home or Recipes is shown. Screens only read it. */
export const recipeAvailability: KeptValue<RecipeAvailabilityState> = {
  initial: {
    dashboardRecipes: [],
    readyForOtherMeals: undefined,
    recipes: [],
    loading: true,
    progress: { done: 0, total: 0, phase: "preparing" },
  },
};

/** The recipes of the plan that the Recipes screen has open. They get cards whatever book they are in. */
export const contextRecipeIds: KeptValue<readonly string[]> = { initial: [] };

/** The recipe that is open or being cooked. It gets a card too. */
export const selectedRecipeId: KeptValue<string | null> = { initial: null };
