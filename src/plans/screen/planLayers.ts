import type { OccasionIngredientItem, OccasionRecipeItem } from "../planRecords";

/** What is asked or typed over a plan. */
export type PlanLayer =
  | { readonly kind: "mealtimes" }
  | { readonly kind: "new-meal"; readonly date: string; readonly name: string }
  | { readonly kind: "rename-meal"; readonly mealId: string }
  | { readonly kind: "delete-meal"; readonly mealId: string }
  | { readonly kind: "ingredient"; readonly item?: OccasionIngredientItem; readonly mealId?: string | undefined }
  | { readonly kind: "remove-ingredient"; readonly item: OccasionIngredientItem }
  | { readonly kind: "servings" | "notes" | "remove-recipe"; readonly item: OccasionRecipeItem }
  | { readonly kind: "delete-plan"; readonly planId: string };

export type OpenLayer = (layer: PlanLayer) => void;
