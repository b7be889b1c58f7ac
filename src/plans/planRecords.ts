/** What a household means to cook: an occasion, or a meal plan with one meal for each day and mealtime. */
export interface RecipeOccasion {
  readonly id: string;
  readonly name: string;
  /** Records from before there were kinds are occasions. */
  readonly kind?: PlanKind;
  /** The day of older occasions. */
  readonly date?: string;
  readonly startDate?: string;
  readonly endDate?: string;
  readonly items: readonly OccasionRecipeItem[];
  /** Every meal plan has them, an occasion has none. */
  readonly meals?: readonly MealPlanMeal[];
  /** The columns of the timetable, also those without a meal. */
  readonly mealtimes?: readonly string[];
  /** The fixed columns of older meal plans. */
  readonly mealNames?: readonly string[];
  /** Only where the columns stand in another order than their own. */
  readonly mealtimeOrder?: readonly string[];
  /** What isn't eaten here, beside the household's own exclusions. */
  readonly excludedIngredientIds?: readonly string[];
  readonly ingredientItems?: readonly OccasionIngredientItem[];
  readonly notes?: string;
  readonly isArchived?: boolean;
  readonly shoppingLink?: PlanningShoppingLink;
  readonly createdAt: string;
  readonly updatedAt: string;
}

export type PlanKind = "occasion" | "meal-plan";

/** A recipe for so many people, in a meal or for the whole occasion. */
export interface OccasionRecipeItem {
  readonly id: string;
  readonly recipeId: string;
  readonly recipeTitle: string;
  readonly servings: number;
  readonly addedAt: string;
  readonly notes?: string;
  readonly mealId?: string;
}

/** One cell of the timetable. */
export interface MealPlanMeal {
  readonly id: string;
  readonly date: string;
  readonly name: string;
}

/** An ingredient without a recipe, such as fruit or drinks. */
export interface OccasionIngredientItem {
  readonly id: string;
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly quantity: number;
  readonly unit: string;
  readonly addedAt: string;
  readonly mealId?: string;
  /** Its meal's day and mealtime, so that a lost meal can be restored. */
  readonly mealDate?: string;
  readonly mealName?: string;
  readonly notes?: string;
  readonly consumedAt?: string;
  /** The stock change that took it from the pantry. */
  readonly consumptionOperationId?: string;
}

/** Whether the plan feeds the shopping list, and what it no longer needs. */
interface PlanningShoppingLink {
  readonly active: boolean;
  readonly linkedAt?: string;
  readonly updatedAt: string;
  /** The planned recipes that were cooked. */
  readonly fulfilledItemIds?: readonly string[];
  readonly dismissedSources?: readonly DismissedPlanningSource[];
  /** The last day whose meals are over: up to there nothing is bought any more. A text that is no day counts as none. */
  readonly pastUntil?: string;
}

/** A need that was let go: with the shopping trip that held it, or with its row of the list. */
export interface DismissedPlanningSource {
  /** The id of the trip or the row. */
  readonly tripId: string;
  readonly source: PlanningSource;
}

/** What a plan needs of one ingredient. Shopping rows and bought items carry it. */
export interface PlanningSource {
  readonly kind: "recipe" | "ingredient";
  readonly occasionId: string;
  readonly occasionName: string;
  readonly occasionItemId: string;
  readonly ingredientId?: string;
  readonly ingredientName: string;
  readonly neededQuantity: number;
  readonly neededUnit: string;
  readonly mealId?: string;
  readonly mealName?: string;
  readonly occasionDate?: string;
  readonly recipeId?: string;
  readonly recipeRef?: string;
  readonly recipeTitle?: string;
}

/** Where a recipe is planned. */
export interface PlannedRecipeLink {
  readonly occasionId: string;
  readonly occasionItemId: string;
}

/** The columns of older meal plans. */
export const DEFAULT_MEAL_NAMES = ["Breakfast", "Lunch", "Supper"] as const;

/** Meal plans have a meal for every day of at most so many. */
export const MAX_PLANNING_RANGE_DAYS = 730;
