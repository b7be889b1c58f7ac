import type { SavedRecipe } from "../recipes/recipeRecords";

/** Changes the recipe under review, as it stands by then. */
export type EditReview = (change: (recipe: SavedRecipe) => SavedRecipe) => void;
