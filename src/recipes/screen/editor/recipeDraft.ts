/*
 * Defines the draft that a recipe is edited in and the changes to it, each returning new values
 * instead of altering the old ones. Opening moves the headings of the method onto its steps, and
 * finishing splits them off again, tidies the texts and returns either a normalized recipe or a
 * refusal with the field it concerns. Ingredient groups are not stored as such: neighbouring rows
 * with the same trimmed heading form one.
 */
import { isFilledText } from "../../../base/guards";
import type { RecipeTiming } from "../../../parsing/parsedRecords";
import { refuseMixedRows } from "../../ingredients/typedLines";
import { joinSections, keepSteps, type SectionedStep, splitSections } from "../../method/instructionGroups";
import type { RecipeIngredient, SavedRecipe } from "../../recipeRecords";
import { normalizeSavedRecipe } from "../../savedRecipe";

/** A recipe while it is edited. Its texts stand as typed. */
export interface RecipeDraft {
  /**
   * Its own instructions and groups stay as they were opened. The steps below replace them when
   * the draft is finished.
   */
  readonly recipe: SavedRecipe;
  /** The method. Steps carry the headings above them, so that one can go without the others losing theirs. */
  readonly steps: readonly SectionedStep[];
}

export function openRecipeDraft(recipe: SavedRecipe): RecipeDraft {
  const { instructions, instructionGroups } = recipe;
  return { recipe, steps: joinSections(instructions.length > 0 ? instructions : [""], instructionGroups) };
}

type FinishedDraft =
  { readonly recipe: SavedRecipe } | { readonly refusal: string; readonly field: "title" | "ingredients" | "steps" };

/** The recipe to save, without rows and steps that say nothing, or what is still missing. */
export function finishRecipeDraft({ recipe, steps }: RecipeDraft, mode: "create" | "edit"): FinishedDraft {
  const title = recipe.title.trim();
  // Looks at all rows, also those without a name that the next line drops.
  const refusal = refuseMixedRows(recipe.ingredients);
  const ingredients = recipe.ingredients.filter(({ name }) => isFilledText(name)).map(tidyGroup);
  // Blank steps go before the split, because the start index of a group counts the steps that are
  // left.
  const method = splitSections(keepSteps(steps, ({ text }) => isFilledText(text)));
  if (title === "") return { refusal: "Enter a recipe name.", field: "title" };
  if (refusal) return { refusal, field: "ingredients" };
  // Only a new recipe needs ingredients and steps; an existing one may be saved without them.
  if (mode === "create" && ingredients.length === 0) {
    return { refusal: "Add at least one ingredient.", field: "ingredients" };
  }
  if (mode === "create" && method.instructions.length === 0) {
    return { refusal: "Add at least one method step.", field: "steps" };
  }
  // Trims without dropping any step, so the group indexes from the split still fit.
  const instructions = method.instructions.map((text) => text.trim());
  return { recipe: normalizeSavedRecipe({ ...recipe, ...method, title, ingredients, instructions }) };
}

function tidyGroup({ component, ...row }: RecipeIngredient): RecipeIngredient {
  // A blank heading is left out altogether instead of being kept as an empty text.
  return isFilledText(component) ? { ...row, component: component.trim() } : row;
}

export function editServings(recipe: SavedRecipe, typed: number): SavedRecipe {
  const importDebug = { ...recipe.importDebug, userEditedServings: true };
  // NaN fails the comparison and gives 1. 0.5 is raised to 1, and 2.5 stays.
  return { ...recipe, servings: typed > 0 ? Math.max(1, typed) : 1, importDebug };
}

/** A time of 0 minutes is no time. */
export function editTime(recipe: SavedRecipe, field: keyof RecipeTiming, typed: number): SavedRecipe {
  const { timing, importDebug } = recipe;
  // 4.6 becomes 5, while 0, negative numbers and NaN clear the time.
  const minutes = Number.isFinite(typed) && typed > 0 ? Math.round(typed) : undefined;
  const userEditedTimingFields = { ...importDebug.userEditedTimingFields, [field]: true as const };
  return {
    ...recipe,
    timing: { ...timing, [field]: minutes },
    timingSource: "user",
    importDebug: { ...importDebug, userEditedTimingFields },
  };
}

export const createEmptyRow = (component?: string): RecipeIngredient => ({
  name: "",
  quantity: "",
  unit: "",
  optional: false,
  notes: "",
  ...(component && { component }),
  userEditedIdentity: true,
});

/** Whether a row has another heading than the one before it. */
export function startsIngredientGroup(rows: readonly RecipeIngredient[], index: number): boolean {
  // The first row starts a group even without a heading.
  return index === 0 || groupOf(rows[index]) !== groupOf(rows[index - 1]);
}

/** Renames the heading above a row, for all rows that it stands over. */
export function renameIngredientGroup(
  rows: readonly RecipeIngredient[],
  index: number,
  component: string,
): readonly RecipeIngredient[] {
  // Searches downwards only, so the index should be the first row of its group. For headings A, A,
  // none, A and index 0 the next group starts at 2, and the last A keeps its name.
  const next = rows.findIndex((row, at) => at > index && groupOf(row) !== groupOf(rows[index]));
  const end = next < 0 ? rows.length : next;
  return rows.map((row, at) => (at >= index && at < end ? { ...row, component } : row));
}

function groupOf(row: RecipeIngredient | undefined): string {
  return row?.component?.trim() ?? "";
}

export function removeStep(steps: readonly SectionedStep[], index: number): readonly SectionedStep[] {
  // Steps are compared as objects, not by text, so another step with the same words stays.
  const removed = steps[index];
  return steps.length > 1 ? keepSteps(steps, (step) => step !== removed) : [{ text: "" }];
}
