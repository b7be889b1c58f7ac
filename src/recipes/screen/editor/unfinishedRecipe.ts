import { isFilledText, isListOf, isOneOf, isRecord, isText } from "../../../base/guards";
import { isSameValue } from "../../../base/sameValue";
import type { SavedRecipe } from "../../recipeRecords";
import { finishRecipeDraft, type RecipeDraft } from "./recipeDraft";

export const UNFINISHED_RECIPE = "recipe";

/** What an editor holds when its browser ends. */
export interface UnfinishedRecipe {
  readonly mode: "create" | "edit";
  /** The recipe before its changes, which are then saved as changes of that one. */
  readonly opened: SavedRecipe;
  readonly draft: RecipeDraft;
}

export function isUnfinishedRecipe(value: unknown): value is UnfinishedRecipe {
  return (
    isRecord(value) &&
    isOneOf(value.mode, ["create", "edit"]) &&
    isRecipe(value.opened) &&
    isRecord(value.draft) &&
    isRecipe(value.draft.recipe) &&
    isListOf(value.draft.steps, isStep)
  );
}

/** The browser may have ended just when the new recipe was saved, which has an id of its own from then on. */
export function isSavedAlready({ mode, draft }: UnfinishedRecipe, recipes: readonly SavedRecipe[]): boolean {
  const finished = mode === "create" ? finishRecipeDraft(draft, mode) : undefined;
  if (!finished || "refusal" in finished) return false;
  const pick = ({ title, ingredients, instructions, notes }: SavedRecipe) => [title, ingredients, instructions, notes];
  const typed = pick(finished.recipe);
  return recipes.some((recipe) => recipe.title === finished.recipe.title && isSameValue(pick(recipe), typed));
}

/** A row may have no name yet, which no stored recipe allows. The rest is put right when the recipe is saved. */
function isRecipe(value: unknown): value is SavedRecipe {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    isText(value.title) &&
    isText(value.notes) &&
    isRecord(value.importDebug) &&
    isListOf(value.instructions, isText) &&
    isListOf(value.ingredients, isRecord) &&
    value.ingredients.every(({ name, unit }) => isText(name) && isText(unit))
  );
}

function isStep(value: unknown): value is RecipeDraft["steps"][number] {
  return isRecord(value) && isText(value.text);
}
