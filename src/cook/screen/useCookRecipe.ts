import { useMemo } from "react";
import type { UnitSystem } from "../../catalogue/units/unitSystems";
import { formatRecipeIngredientRows, type RecipeIngredientDisplayRow } from "../../recipes/ingredients/ingredientLines";
import {
  findInstructionGroupForStep,
  findInstructionGroupStartingAt,
  normalizeInstructionGroups,
} from "../../recipes/method/instructionGroups";
import { getMethodStepNumber } from "../../recipes/method/methodSteps";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { RecipeReading } from "../../recipes/screen/view/useReading";
import { scaleQuantityForServings } from "../../recipes/servings";

export interface CookStep {
  readonly number: string;
  readonly marker: string;
  /** Without its printed number. */
  readonly text: string;
  /** The section that it belongs to, and whether it opens it. */
  readonly section: string | undefined;
  readonly startsSection: boolean;
}

const NO_METHOD = ["No written method found. Use the source recipe or video as guidance."];

/** The steps to walk through: at least one. */
export function useCookSteps({ instructions, instructionGroups }: SavedRecipe): readonly CookStep[] {
  return useMemo(() => {
    const steps = instructions.length > 0 ? instructions : NO_METHOD;
    const groups = normalizeInstructionGroups(instructionGroups, steps.length);
    return steps.map((step, index) => {
      const section = findInstructionGroupForStep(groups, steps.length, index);
      const { number, marker, text } = getMethodStepNumber(step, index, section?.startIndex);
      const startsSection = findInstructionGroupStartingAt(groups, steps.length, index) !== undefined;
      return { number, marker, text, section: section?.name, startsSection };
    });
  }, [instructions, instructionGroups]);
}

/** The ingredient lines for the servings chosen, in the recipe's order. */
export function useCookLines(
  { recipe, scaled }: RecipeReading,
  unitSystem: UnitSystem,
): readonly RecipeIngredientDisplayRow[] {
  const { originalServings, desiredServings } = scaled;
  return useMemo(
    () =>
      formatRecipeIngredientRows(recipe.ingredients, unitSystem, ({ quantity }) =>
        scaleQuantityForServings(quantity, originalServings, desiredServings),
      ),
    [recipe, unitSystem, originalServings, desiredServings],
  );
}
