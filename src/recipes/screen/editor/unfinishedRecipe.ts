import { isFilledText, isListOf, isOneOf, isRecord, isText } from "../../../base/guards";
import type { SavedRecipe } from "../../recipeRecords";
import type { RecipeDraft } from "./recipeDraft";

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
