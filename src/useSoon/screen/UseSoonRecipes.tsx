import { ArrowLeft } from "lucide-react";
import { useMemo, useRef } from "react";
import { isCalendarDateBefore } from "../../base/calendarDate";
import { markExcludedItems } from "../../pantry/excludedItems";
import { recipeIsInRecipeBooks } from "../../recipes/recipeBooks";
import { RecipeListCard } from "../../recipes/screen/RecipeListCard";
import { UniversalRecipeView } from "../../recipes/screen/view/UniversalRecipeView";
import { ModalDialog, Notice, SecondaryButton } from "../../shell/ui";
import { useDrawnCount } from "../../shell/useDrawnCount";
import { subtractExpiredLotStock } from "../../stock/expiredStock";
import type { PackageDateReminder } from "../../stock/packageDateReminders";
import type { UseSoonDialogProps } from "../useSoonProps";
import { useRecipeMatches } from "./useRecipeMatches";
import "./useSoon.css";

type UseSoonRecipesProps = UseSoonDialogProps & { lots: readonly PackageDateReminder[]; onClose: () => void };

/** What to cook with the food that won't keep. */
export default function UseSoonRecipes(props: UseSoonRecipesProps) {
  const { lots, allDateLots, pantryItems, today, servings, state, onStateChange, onClose, onCookRecipe, exclusions } =
    props;
  const recipes = useMemo(
    () => props.recipes.filter((recipe) => recipeIsInRecipeBooks(recipe, props.loadedRecipeBookIds)),
    [props.recipes, props.loadedRecipeBookIds],
  );
  const question = { lots, allDateLots, pantryItems, recipes, today, servings, exclusions };
  const { matches, isComplete } = useRecipeMatches(question, state.recipeId);
  const fresh = useMemo(
    () =>
      markExcludedItems(subtractExpiredLotStock(pantryItems, allDateLots, today), exclusions?.excludedIngredientIds),
    [pantryItems, allDateLots, today, exclusions],
  );
  const end = useRef<HTMLDivElement>(null);
  const drawn = useDrawnCount(end, matches.length);
  const position = matches.findIndex(({ recipe }) => recipe.id === state.recipeId);
  const [opened, previous, next] = [matches[position], matches[position - 1], matches[position + 1]];
  const openRecipe = useOpening(onStateChange);
  return (
    <>
      <ModalDialog
        open
        // The list is found again as it was left.
        suspended={opened !== undefined}
        title="What can I cook?"
        onClose={onClose}
        footer={
          <SecondaryButton fullWidth onClick={() => onStateChange({ open: true, showRecipes: false, recipeId: null })}>
            <ArrowLeft />
            Back to dates
          </SecondaryButton>
        }
      >
        <p className="pv-body-muted">
          Saved recipes using at least one ingredient from these reminders. Ready uses the recorded amounts with
          past-expiry packages excluded.
        </p>
        {!isComplete && <p role="status">Checking saved recipe availability…</p>}
        {isComplete && matches.length === 0 && (
          <p>
            No saved recipes match these ingredients with usable date information. You can review the dates or add more
            recipes.
          </p>
        )}
        <div className="pv-card-grid">
          {matches.slice(0, drawn).map(({ recipe, ingredients }) => (
            <div key={recipe.id} className="pv-use">
              <RecipeListCard recipe={recipe} showServings={false} onOpenRecipe={openRecipe} />
              <p>
                <span>Uses:</span>{" "}
                {ingredients
                  .map(({ name, reviewBestBefore }) => (reviewBestBefore ? `${name} (review best-before)` : name))
                  .join(", ")}
              </p>
            </div>
          ))}
        </div>
        <div ref={end} />
        {allDateLots.some(({ expiryDate }) => isCalendarDateBefore(expiryDate, today)) && (
          <Notice tone="neutral" role="note">
            <div>
              Past-expiry packages are not suggested for use. Recipes requiring ingredients with only past-expiry stock
              are left out. Check the remaining in-date amount.
            </div>
          </Notice>
        )}
      </ModalDialog>
      {opened && (
        <UniversalRecipeView
          open
          recipe={opened.recipe.source}
          pantryItems={fresh}
          exclusions={
            exclusions && {
              ...exclusions,
              onOpen: () => {
                onClose();
                exclusions.onOpen?.(false);
              },
            }
          }
          pantryProfiles={props.pantryProfiles}
          activeServings={servings}
          unitSystem={props.unitSystem}
          canGoPrevious={previous !== undefined}
          canGoNext={next !== undefined}
          onBack={() => onStateChange({ ...state, recipeId: null })}
          onPrevious={() => previous && openRecipe(previous.recipe.id)}
          onNext={() => next && openRecipe(next.recipe.id)}
          onSaveRecipe={props.onSaveRecipe}
          onCook={onCookRecipe && (() => onCookRecipe(opened.recipe.id, { sessionServings: servings }))}
          onAddMissingToShopping={props.onAddMissingToShopping}
          onAddMissingToPantry={props.onAddMissingToPantry}
          onDeleteMissingIngredient={props.onDeleteMissingIngredient}
        />
      )}
    </>
  );
}

/** The same function for as long as the panel is, so that no card is drawn anew. */
function useOpening(onStateChange: UseSoonDialogProps["onStateChange"]) {
  return useMemo(
    () => (recipeId: string) => onStateChange({ open: true, showRecipes: true, recipeId }),
    [onStateChange],
  );
}
