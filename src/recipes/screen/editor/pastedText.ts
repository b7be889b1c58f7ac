/*
 * Merges a pasted text into the draft of a recipe and returns the new draft with a note for the
 * user, or undefined when the text does not qualify. The decision rests on what the supplied
 * reader finds, where the text was pasted and whether the recipe is new. One of three functions
 * then adds a whole recipe, a list of ingredients or a list of steps. Empty rows and steps give
 * way to what was read, while filled ones stay.
 */
import { countOf } from "../../../base/text";
import type { readCopiedRecipe } from "../../../import/drafts/buildDraft";
import { isMadeFood } from "../../../parsing/page/dishName";
import { stripStepMarker } from "../../../parsing/stepMarkers";
import { resolveIngredient } from "../../../parsing/text/catalogueNames";
import { joinSections, keepSteps, type SectionedStep } from "../../method/instructionGroups";
import type { RecipeIngredient } from "../../recipeRecords";
import type { RecipeDraft } from "./recipeDraft";

/** The reader of documents. */
export type ReadRecipe = (text: string) => ReturnType<typeof readCopiedRecipe>;

/** What was copied, with the markup of its page where the browser hands that over. */
export interface CopiedText {
  readonly text: string;
  readonly markup?: string | undefined;
}

/** Where a text was pasted: into a row of the ingredients, into a step, or anywhere else. */
export interface PastePlace {
  readonly field: "ingredient" | "step" | "other";
  /**
   * Position in the list that the field names. For "other" it has no effect, and additions go
   * after the last entry.
   */
  readonly index: number;
}

interface PastedDraft {
  readonly draft: RecipeDraft;
  readonly note: string;
}

/**
 * The draft with what a text of several lines holds: a whole recipe for a new one, else a list of ingredients or steps
 * where that belongs. What was typed already stays. Undefined for any other text.
 */
export function addPastedText(
  draft: RecipeDraft,
  text: string,
  place: PastePlace,
  isNew: boolean,
  read: ReadRecipe,
): PastedDraft | undefined {
  // An existing recipe is not read as a whole, so there a paste only counts in an ingredient row
  // or in an empty step.
  const whole = isNew ? read(text) : undefined;
  // This comes before any look at the place: a complete recipe pasted into a single row still
  // fills the whole form.
  if (whole && whole.ingredients.length > 0 && whole.instructions.length > 0) return addRecipe(draft, whole);
  if (whole && place.field === "other" && whole.ingredients.length > 1 && isNameOfDish(whole.title)) {
    const title = draft.recipe.title.trim() ? draft.recipe.title : whole.title;
    return addIngredients({ ...draft, recipe: { ...draft.recipe, title } }, whole.ingredients, place);
  }
  if (place.field === "ingredient" || (whole && whole.ingredients.length > 0)) {
    // Under its heading, no first line is taken for the recipe's name.
    const { ingredients } = read(`Ingredients\n${text}`);
    // One ingredient is no list, so the caller gets undefined.
    return ingredients.length > 1 ? addIngredients(draft, ingredients, place) : undefined;
  }
  const step = draft.steps[place.index];
  // A step that already has text takes no list, whatever the text holds. Outside the steps, the
  // first reading must have found instructions.
  if (place.field === "step" ? step?.text.trim() === "" : whole && whole.instructions.length > 0) {
    const { instructions, instructionGroups } = read(`Method\n${text}`);
    // Stripping markers maps one step to one step, so the start indexes of the groups still fit
    // when the headings are joined on.
    const steps = joinSections(instructions.map(stripStepMarker), instructionGroups);
    return steps.length > 1 ? addSteps(draft, steps, place) : undefined;
  }
  return undefined;
}

/** «Butter» above other rows is one of them. */
const isNameOfDish = (title: string) => title !== "" && (!resolveIngredient(title) || isMadeFood(title));

function addRecipe({ recipe, steps }: RecipeDraft, read: ReturnType<ReadRecipe>): PastedDraft {
  const { ingredients, instructions, instructionGroups } = read;
  // Cleared times may still be present as undefined and would overwrite the read ones when spread.
  // With them filtered out, typed { prep: undefined, cook: 9 } over read { prep: 5, cook: 20 }
  // gives prep 5 and cook 9.
  const timing = Object.entries(recipe.timing ?? {}).filter(([, minutes]) => minutes !== undefined);
  return {
    draft: {
      recipe: {
        ...recipe,
        title: recipe.title.trim() ? recipe.title : read.title,
        servings: recipe.importDebug.userEditedServings || !read.servings ? recipe.servings : read.servings,
        yieldNote: recipe.yieldNote || read.yieldNote,
        timing: { ...read.timing, ...Object.fromEntries(timing) },
        notes: recipe.notes.trim() ? recipe.notes : read.notes,
        ingredients: [...recipe.ingredients.filter(isFilledRow), ...ingredients],
      },
      steps: [...keepSteps(steps, isFilledStep), ...joinSections(instructions, instructionGroups)],
    },
    note: tell(`${countOf(ingredients.length, "ingredient")} and ${countOf(instructions.length, "step")}`),
  };
}

function addIngredients(draft: RecipeDraft, added: readonly RecipeIngredient[], place: PastePlace): PastedDraft {
  const rows = draft.recipe.ingredients;
  // Without any rows this is -1: no row is found there, and the insertion below starts at 0.
  const at = place.field === "ingredient" ? place.index : rows.length - 1;
  const row = rows[at];
  const isEmpty = row !== undefined && !isFilledRow(row);
  // Rows without a heading take that of the row they join, so they do not split its group.
  const placed = added.map((one) => ({ ...one, component: one.component || row?.component }));
  // An empty row is replaced, a filled one is followed. Two ingredients pasted into the empty
  // middle row of three make four rows.
  const ingredients = rows.toSpliced(isEmpty ? at : at + 1, isEmpty ? 1 : 0, ...placed);
  return {
    draft: { ...draft, recipe: { ...draft.recipe, ingredients } },
    note: tell(countOf(added.length, "ingredient")),
  };
}

function addSteps(draft: RecipeDraft, added: readonly SectionedStep[], place: PastePlace): PastedDraft {
  const { steps } = draft;
  const at = place.field === "step" ? place.index : steps.length - 1;
  const step = steps[at];
  const isEmpty = step !== undefined && !isFilledStep(step);
  // Callers pass at least two steps, which is what the assertions on the first one rely on.
  const [first, ...others] = added;
  // The heading of a replaced empty step would be lost with it, so the first new step takes it
  // over unless it brings its own.
  const placed = [{ ...first!, section: first!.section ?? (isEmpty ? step.section : undefined) }, ...others];
  return {
    draft: { ...draft, steps: steps.toSpliced(isEmpty ? at : at + 1, isEmpty ? 1 : 0, ...placed) },
    note: tell(countOf(added.length, "step")),
  };
}

const tell = (read: string) => `Read ${read}. Check them before you save.`;

/**
 * A heading alone does not make a row filled, but an amount without a name does.
 */
const isFilledRow = ({ quantity, unit, name, notes }: RecipeIngredient) =>
  [quantity, unit, name, notes].some((text) => String(text).trim() !== "");

const isFilledStep = ({ text }: SectionedStep) => text.trim() !== "";
