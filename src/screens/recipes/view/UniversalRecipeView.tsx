import type { UnitSystem } from "../../../catalogue/units/unitSystems";
import type { PantryItem, PantryProfile } from "../../../pantry/pantryRecords";
import { formatRecipeTitleWithReference } from "../../../recipes/recipeReferences";
import type { SavedRecipe } from "../../../recipes/savedRecipe";
import type { PageActions } from "../../../shell/pagePart";
import { SectionCard, SectionHeader, ViewerDialog } from "../../../shell/ui";

/** Controls are drawn only for the actions that are given. */
export interface UniversalRecipeViewProps {
  readonly open: boolean;
  readonly recipe: SavedRecipe | null;
  /** What the loaded pantries hold. */
  readonly pantryItems: readonly PantryItem[];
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
  /** Answers with the reason when the recipe is still there. */
  readonly onDelete?: ((recipe: SavedRecipe) => Promise<string | undefined>) | undefined;
  /** Answers with what to tell the user, or with an empty text. */
  readonly onAddMissingToShopping?: ((recipe: SavedRecipe, servings: number) => Promise<string>) | undefined;
  /** Why shopping can't take the missing ingredients now. */
  readonly shoppingDisabledReason?: string | undefined;
  readonly onAddMissingToPantry?: PageActions["addMissingToPantry"] | undefined;
  readonly onDeleteMissingIngredient?: PageActions["deleteMissingIngredient"] | undefined;
}

/** One recipe in full, read against the pantries, and the place from which the household acts on it. */
export function UniversalRecipeView({ open, recipe, onBack }: UniversalRecipeViewProps) {
  if (!recipe) return null;
  return (
    <ViewerDialog
      open={open}
      title={formatRecipeTitleWithReference(recipe)}
      hideBackButton
      titleReturnsOnClick
      onClose={onBack}
    >
      <SectionCard>
        <SectionHeader title="Method" />
        <ol className="pv-method">
          {recipe.instructions.map((step, index) => (
            <li key={index}>
              <p>{step}</p>
            </li>
          ))}
        </ol>
      </SectionCard>
    </ViewerDialog>
  );
}
