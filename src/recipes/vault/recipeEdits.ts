import { type FormEdits, findClashes, joinEdits } from "../../sync/service/formEdits";
import { recipeJoining } from "../householdRecords";
import type { SavedRecipe } from "../recipeRecords";
import { normalizeSavedRecipe } from "../savedRecipe";

/**
 * The recipe as it stands by now, with what the user changed in an earlier copy of it. What was left alone keeps what
 * others wrote meanwhile.
 */
export function applyRecipeEdits(newest: SavedRecipe, edited: SavedRecipe, madeFrom: SavedRecipe): SavedRecipe {
  return joinEdits(inOneForm({ newest, edited, madeFrom }), recipeJoining);
}

/** What of a recipe the user's copy would take from others: both have changed it, and it can't be joined. */
export function findRecipeClashes(newest: SavedRecipe, edited: SavedRecipe, madeFrom: SavedRecipe): readonly string[] {
  return findClashes(inOneForm({ newest, edited, madeFrom }), recipeJoining);
}

/** What a save merely puts in order is nobody's change. */
function inOneForm({ newest, edited, madeFrom }: FormEdits<SavedRecipe>): FormEdits<SavedRecipe> {
  return { newest: tidyLists(newest), edited: tidyLists(edited), madeFrom: tidyLists(madeFrom) };
}

function tidyLists(recipe: SavedRecipe): SavedRecipe {
  const { ingredients, instructions, instructionGroups } = normalizeSavedRecipe(recipe);
  return { ...recipe, ingredients, instructions, instructionGroups };
}
