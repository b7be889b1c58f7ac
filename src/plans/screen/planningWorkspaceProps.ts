import type { PantryItem } from "../../pantry/pantryRecords";
import type { Costing } from "../../prices/costing";
import type { ExcludedIngredientNames } from "../../recipes/cookingExclusions";
import type { FrameworkRecipe } from "../../recipes/recipeCards";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { RecipeCardDisplay } from "../../settings/deviceSettings";
import type { PageActions } from "../../shell/pagePart";
import type { ListLayout, Say } from "../../shell/ui";
import type { OccasionRecipeItem } from "../planRecords";
import type { PlanExclusionsSource } from "./PlanExclusions";
import type { Planner } from "./usePlanner";

export type PlanningWorkspaceProps = {
  planner: Planner;
  recipes: readonly SavedRecipe[];
  recipesReady: boolean;
  cards: readonly FrameworkRecipe[];
  pantryItems: readonly PantryItem[];
  exclusions: PlanExclusionsSource;
  /** What neither the household nor the plan on show eats. */
  excludedNames: ExcludedIngredientNames;
  /** Whether the exclusions of the plan are open. */
  excluding: readonly [boolean, (isExcluding: boolean) => void];
  cardDisplay: RecipeCardDisplay;
  layout: ListLayout;
  controlsShown: boolean;
  onOpenRecipe: (item: OccasionRecipeItem) => void;
  onReviewRecipe: (recipeId: string) => void;
  onRecipeRemoved: (item: OccasionRecipeItem) => void;
  costing: Costing;
  /** The household's day, where it is known. */
  today?: string | undefined;
  onOpenPantryIngredient?: ((name: string) => void) | undefined;
  onCookPlanned?: ((item: OccasionRecipeItem) => void) | undefined;
  onShop?: PageActions["addOccasionMissingToShopping"] | undefined;
  onSetIngredientUsed?: PageActions["setPlanningIngredientUsed"] | undefined;
  say: Say;
};
