import type { UnitSystem } from "../../../catalogue/units/unitSystems";
import type { PantryItem, PantryProfile } from "../../../pantry/pantryRecords";
import type { RecipePlanning } from "../../../plans/screen/usePlanningAction";
import type { Costing } from "../../../prices/costing";
import type { PageActions } from "../../../shell/pagePart";
import type { ChangeableExclusions } from "../../exclusions";
import type { SavedRecipe } from "../../recipeRecords";

/** Controls are drawn only for the actions that are given. */
export interface UniversalRecipeViewProps {
  readonly open: boolean;
  readonly recipe: SavedRecipe | null;
  /** What the loaded pantries hold. */
  readonly pantryItems: readonly PantryItem[];
  /** The pantries can't be read: nobody can say what is missing. */
  readonly isStockUnknown?: boolean | undefined;
  /** What isn't eaten; the recipe says whether it holds any of it. */
  readonly exclusions?: ChangeableExclusions | undefined;
  readonly pantryProfiles: readonly PantryProfile[];
  readonly activeServings: number;
  readonly unitSystem: UnitSystem;
  readonly canGoPrevious: boolean;
  readonly canGoNext: boolean;
  readonly onBack: () => void;
  readonly onPrevious: () => void;
  readonly onNext: () => void;
  readonly onCook?: (() => void) | undefined;
  readonly onSaveRecipe?: PageActions["saveRecipe"] | undefined;
  /** Whether the household no longer has a recipe that is still being edited here. */
  readonly isDeleted?: ((recipe: SavedRecipe) => boolean) | undefined;
  /** Answers with the reason when the recipe is still there. */
  readonly onDelete?: ((recipe: SavedRecipe) => Promise<string | undefined>) | undefined;
  /** What is known to speak against it: nobody is asked whether to delete it then. */
  readonly undeletableReason?: string | undefined;
  /** Answers with what to tell the user, or with an empty text. */
  readonly onAddMissingToShopping?: ((recipe: SavedRecipe, servings: number) => Promise<string>) | undefined;
  /** Why shopping can't take the missing ingredients now. */
  readonly shoppingDisabledReason?: string | undefined;
  readonly onAddMissingToPantry?: PageActions["addMissingToPantry"] | undefined;
  readonly onDeleteMissingIngredient?: PageActions["deleteMissingIngredient"] | undefined;
  readonly planning?: RecipePlanning | undefined;
  readonly costing?: Costing | undefined;
  /** For the prices that the recipe's cost lacks. */
  readonly onOpenKitchenManager?: PageActions["openKitchenManager"] | undefined;
}
