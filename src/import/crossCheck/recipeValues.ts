import type { Likeness } from "../../ai/reading/alignRows";
import type { RecipeAnswerIngredient, RecipeAnswerStep, RecipeReadingAnswer } from "../../ai/reading/recipeAnswer";
import type { RecipeAnswerComparison, RecipeFieldComparison } from "../../ai/reading/recipeComparison";
import { isSameValue } from "../../base/sameValue";
import { toPlainWords } from "../../base/text";
import { parseIngredientLine } from "../../parsing/ingredientLine";
import type { RecipeTiming } from "../../parsing/parsedRecords";
import { findInstructionGroupForStep, normalizeInstructionGroups } from "../../recipes/method/instructionGroups";
import type { InstructionGroup, RecipeIngredient, SavedRecipe } from "../../recipes/recipeRecords";
import { writeIngredient } from "./evidence";
import { type Placements, placeRow } from "./placeRow";

/** The fields that hold one value each. */
export type ScalarField = Exclude<keyof RecipeReadingAnswer, "ingredients" | "instructions" | "notes">;
export type ScalarValues = Pick<RecipeReadingAnswer, ScalarField>;

/** The recipe's own values in the form of a reader's. What it doesn't say is null. */
export function readScalars({
  title,
  yieldNote,
  servings,
  timing = {},
}: Pick<SavedRecipe, "title" | "yieldNote" | "servings" | "timing">): ScalarValues {
  return {
    recipeName: title.trim() || null,
    yieldText: yieldNote.trim() || null,
    servings: servings || null,
    prepMinutes: timing.prepMinutes || null,
    cookMinutes: timing.cookMinutes || null,
    totalMinutes: timing.totalMinutes || null,
  };
}

export function readNotes({ notes }: SavedRecipe): string[] {
  return notes
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);
}

export function readSteps({ instructions, instructionGroups }: SavedRecipe): RecipeAnswerStep[] {
  return instructions.map((text, at) => {
    const group = findInstructionGroupForStep(instructionGroups, instructions.length, at);
    return { component: group?.name ?? "", text };
  });
}

/** The recipe in the form of a reader's answer. */
export function readOwnAnswer(recipe: SavedRecipe): RecipeReadingAnswer {
  return {
    ...readScalars(recipe),
    ingredients: recipe.ingredients.map((row) => ({
      component: row.component ?? "",
      sourceLine: writeIngredient(row),
    })),
    instructions: readSteps(recipe),
    notes: readNotes(recipe),
  };
}

/** One value that the user has chosen, from the original or from a reader. `at` is its line in the comparison. */
export type ChosenValue =
  | { readonly [Field in ScalarField]: { readonly field: Field; readonly value: ScalarValues[Field] } }[ScalarField]
  | { readonly field: "ingredients"; readonly at: number; readonly value: RecipeIngredient | RecipeAnswerIngredient }
  | { readonly field: "instructions"; readonly at: number; readonly value: RecipeAnswerStep }
  | { readonly field: "notes"; readonly at: number; readonly value: string };

/** Which line of the comparison each row belongs to. */
export interface ListPlacements {
  readonly ingredients: Placements<RecipeIngredient>;
  readonly instructions: Placements<string>;
  readonly notes: Placements<string>;
}

/** Where the rows stand before anything was chosen. */
export function findPlacements(original: SavedRecipe, comparison: RecipeAnswerComparison): ListPlacements {
  const place = <Row>(lines: readonly RecipeFieldComparison<unknown>[], rows: readonly Row[]): Placements<Row> =>
    new Map(lines.flatMap(({ own }, line) => (own ? [[line, { row: rows[own.at]!, isImported: true }]] : [])));
  return {
    ingredients: place(comparison.ingredients, original.ingredients),
    instructions: place(comparison.instructions, original.instructions),
    notes: place(comparison.notes, readNotes(original)),
  };
}

interface Applied {
  readonly recipe: SavedRecipe;
  readonly placements: ListPlacements;
}

/** The recipe with a chosen value in its place; everything else stays. */
export function applyCrossCheckValue(
  recipe: SavedRecipe,
  placements: ListPlacements,
  chosen: ChosenValue,
  time = new Date(),
): Applied {
  switch (chosen.field) {
    case "ingredients": {
      const row = "sourceLine" in chosen.value ? buildIngredient(chosen.value) : chosen.value;
      const placing = placeRow(recipe.ingredients, chosen.at, row, placements.ingredients, INGREDIENT_LIKENESS);
      return {
        recipe: { ...recipe, ingredients: placing.rows, importDebug: noteReview(recipe, time) },
        placements: { ...placements, ingredients: placing.placements },
      };
    }
    case "instructions":
      return applyCrossCheckStep(recipe, placements, chosen.at, chosen.value, time);
    case "notes": {
      const placing = placeRow(readNotes(recipe), chosen.at, chosen.value, placements.notes, TEXT_LIKENESS);
      return {
        recipe: { ...recipe, notes: placing.rows.join("\n") },
        placements: { ...placements, notes: placing.placements },
      };
    }
    default:
      return { recipe: applyCrossCheckScalar(recipe, chosen, time), placements };
  }
}

function applyCrossCheckScalar(
  recipe: SavedRecipe,
  chosen: Extract<ChosenValue, { field: ScalarField }>,
  time: Date,
): SavedRecipe {
  switch (chosen.field) {
    case "recipeName":
      return { ...recipe, title: chosen.value ?? "" };
    case "yieldText":
      return { ...recipe, yieldNote: chosen.value ?? "" };
    case "servings": {
      const importDebug = { ...recipe.importDebug, userEditedServings: true };
      return { ...recipe, servings: chosen.value ?? 0, importDebug };
    }
    default: {
      const { [chosen.field]: _, ...others }: RecipeTiming = recipe.timing ?? {};
      const timing = { ...others, ...(chosen.value !== null && { [chosen.field]: chosen.value }) };
      return { ...recipe, timing, timingSource: "user", importDebug: noteReview(recipe, time) };
    }
  }
}

function applyCrossCheckStep(
  recipe: SavedRecipe,
  placements: ListPlacements,
  at: number,
  { component, text }: RecipeAnswerStep,
  time: Date,
): Applied {
  const placing = placeRow(recipe.instructions, at, text, placements.instructions, TEXT_LIKENESS);
  const { position, inserted, rows } = placing;
  const moved = recipe.instructionGroups
    .map((group) => (inserted && group.startIndex >= position ? { ...group, startIndex: group.startIndex + 1 } : group))
    .filter(({ startIndex }) => startIndex !== position);
  const groups = component ? [...moved, { name: component, startIndex: position }] : moved;
  const instructionGroups = normalizeInstructionGroups(groups, rows.length).filter(beginsSection);
  return {
    recipe: { ...recipe, instructions: rows, instructionGroups, importDebug: noteReview(recipe, time) },
    placements: { ...placements, instructions: placing.placements },
  };
}

/** Readers name the section at each of its steps; it has one heading all the same. */
function beginsSection({ name }: InstructionGroup, at: number, groups: readonly InstructionGroup[]): boolean {
  return groups[at - 1]?.name !== name;
}

function buildIngredient({ component, sourceLine }: RecipeAnswerIngredient): RecipeIngredient {
  return {
    ...parseIngredientLine(sourceLine),
    ...(component && { component }),
    originalText: sourceLine,
    sourceIngredientLine: sourceLine,
    userEditedIdentity: true,
    userEditedQuantity: true,
  };
}

/** What the user has corrected in a row leaves it the same. */
const INGREDIENT_LIKENESS: Likeness<RecipeIngredient> = {
  isSame: isSameValue,
  isAlike: (a, b) => toPlainWords(a.name) === toPlainWords(b.name),
};
const TEXT_LIKENESS: Likeness<string> = { isSame: Object.is, isAlike: () => false };

function noteReview({ importDebug }: SavedRecipe, time: Date) {
  return { ...importDebug, aiRecipeReview: { provider: "openrouter", appliedAt: time.toISOString() } };
}
