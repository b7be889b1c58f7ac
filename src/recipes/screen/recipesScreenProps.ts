import type { UnitSystem } from "../../catalogue/units/unitSystems";
import type { CookSession } from "../../cook/cookSession";
import type { PantryItem, PantryProfile } from "../../pantry/pantryRecords";
import type { Costing } from "../../prices/costing";
import type { RecipeCardDisplay } from "../../settings/deviceSettings";
import type { Held } from "../../shell/kept";
import type { PageActions } from "../../shell/pagePart";
import type { ListLayout } from "../../shell/ui";
import type { UnfinishedForm } from "../../storage/unfinishedForms";
import type { RecipeAvailabilityProgress } from "../availability/availabilityState";
import type { FrameworkRecipe } from "../recipeCards";
import type { SavedRecipe } from "../recipeRecords";
import type { RecipeDeleteResult } from "../vault/deleteRecipe";
import type { ChangeExclusions } from "./ExclusionsPanel";
import type { UnfinishedRecipe } from "./editor/unfinishedRecipe";
import type { RecipeReadinessFilter } from "./recipeList";

export interface RecipesScreenProps {
  readonly recipes: readonly SavedRecipe[];
  readonly recipesReady: boolean;
  readonly recipesUnreadable: boolean;
  readonly frameworkRecipes: readonly FrameworkRecipe[];
  readonly recipeAvailabilityLoading: boolean;
  readonly recipeAvailabilityProgress: RecipeAvailabilityProgress;
  readonly pantryItems: readonly PantryItem[];
  readonly pantryUnreadable?: boolean;
  readonly pantryProfiles: readonly PantryProfile[];
  readonly loadedRecipeBookIds: readonly string[];
  readonly onLoadedRecipeBookIdsChange: (change: (ids: readonly string[]) => readonly string[]) => Promise<void>;
  readonly viewSelection: {
    readonly book: Held<string | null>;
    /** The id of a chapter of that book. */
    readonly chapter: Held<string | null>;
    readonly layout: Held<ListLayout | null>;
  };
  readonly organizerSelection: OrganizerSelection;
  /** Every ingredient that the household has stocked or added, whatever pantry holds it. */
  readonly stockedIngredients: readonly PantryItem[];
  /** What the household doesn't eat. */
  readonly excludedIngredientIds: readonly string[];
  /** They were lost, and nobody has looked at them since. */
  readonly exclusionsToCheck?: boolean;
  readonly onExcludedIngredientIdsChange: ChangeExclusions;
  /** The last choice of Recipes as a destination. Every new one leads back to the list. */
  readonly recipesTabSelection: { readonly reselected: boolean } | null;
  /** Tells of the recipes in the plan on show: they get cards whatever book they are in. */
  readonly onAvailabilityContextRecipeIdsChange: (ids: readonly string[]) => void;
  readonly initialAvailabilityFilter: RecipeReadinessFilter;
  /** Another screen asks for the ways of adding a recipe, or for the exclusions. */
  readonly initialCaptureAction: "choose" | "exclusions" | null;
  readonly onInitialCaptureActionHandled: () => void;
  readonly onInitialCaptureCancelled: () => void;
  /** Another screen asks for the recipes themselves, or for the meal plan of today. */
  readonly initialWorkspace: "recipes" | "meal-plan" | null;
  readonly onInitialWorkspaceShown: () => void;
  /** Opens another way to add a recipe. Its last argument hears that the recipe is in, or waits for its review. */
  readonly onImportRecipe?: PageActions["importRecipe"] | undefined;
  readonly onScanRecipe?: PageActions["scanRecipe"] | undefined;
  /** A recipe that was saved elsewhere. */
  readonly arrivedRecipe: ArrivedRecipe | null;
  readonly onArrivedRecipeShown: () => void;
  /** What was typed of a recipe before the browser ended. */
  readonly unfinishedRecipe: UnfinishedForm<UnfinishedRecipe> | null;
  readonly onUnfinishedRecipeOpened: () => void;
  readonly viewMode: string;
  readonly sortMode: string;
  readonly showReadinessStatus: boolean;
  readonly showSearch: boolean;
  readonly showAddRecipe: boolean;
  readonly showExclude: boolean;
  readonly showNeedsReview: boolean;
  readonly cardDisplay: RecipeCardDisplay;
  /** For how many the household cooks. */
  readonly sessionServings: number;
  /** What is being cooked. These recipes have the servings that were chosen there. */
  readonly cookSessions: readonly CookSession[];
  readonly unitSystem: UnitSystem;
  readonly onActiveRecipeChange: (id: string) => void;
  readonly onCookRecipe?: PageActions["openCookMode"] | undefined;
  readonly onSaveRecipe: PageActions["saveRecipe"];
  readonly onDeleteRecipe: (id: string) => Promise<RecipeDeleteResult>;
  readonly onAddMissingToShopping?: PageActions["addMissingToShopping"] | undefined;
  readonly onAddMissingToPantry?: PageActions["addMissingToPantry"] | undefined;
  readonly costing?: Costing | undefined;
  readonly householdDay?: string | undefined;
  readonly onOpenKitchenManager?: PageActions["openKitchenManager"] | undefined;
  readonly onDeleteMissingIngredient?: PageActions["deleteMissingIngredient"] | undefined;
  readonly onAddOccasionMissingToShopping?: PageActions["addOccasionMissingToShopping"] | undefined;
  readonly onSetPlanningIngredientUsed?: PageActions["setPlanningIngredientUsed"] | undefined;
  readonly onOpenPantryIngredient?: ((name: string) => void) | undefined;
}

/** A recipe from another screen: it is opened, unless it is only its photos or a link. */
export interface ArrivedRecipe {
  readonly recipeId: string;
  readonly isPlain?: boolean | undefined;
}

/** What the page keeps of the organiser: whether it is open, and the key of the place that recipes go to. */
export interface OrganizerSelection {
  readonly isOpen: Held<boolean>;
  readonly destinationKey: Held<string>;
}
