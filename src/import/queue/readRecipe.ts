import type { AutomaticRecipeIngredient, AutomaticRecipeRecognition } from "../../ai/reading/recipeReading";
import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";
import { expandIngredientLine } from "../../parsing/compoundLines";
import { createBlankManualRecipe } from "../../recipes/blankRecipe";
import { resolveRecipeIngredientIdentity } from "../../recipes/recipeIngredients";
import type { InstructionGroup, RecipeIngredient, SavedRecipe } from "../../recipes/recipeRecords";
import { type AutomaticRecipeJob, assertNotDirectWrittenDraft, withoutEmbeddedPictures } from "./recipeJob";

const NOTES = "Read and matched automatically by AI. Original evidence retained; values remain editable.";

/** The recipe that an accepted reading makes of a capture, without a place among the books. */
export function buildAutomaticRecipeDraft(job: AutomaticRecipeJob, reading: AutomaticRecipeRecognition): SavedRecipe {
  assertNotDirectWrittenDraft(job.sourceDraft);
  const { answer, accepted, attempts } = reading;
  if (!accepted || !answer.recipeName || reading.ingredients.length === 0) {
    throw new Error("Only an accepted recipe result can be saved automatically.");
  }
  const draft = job.sourceDraft ?? { ...createBlankManualRecipe(new Date(job.createdAt)), tags: [] };
  const text = [
    answer.recipeName,
    ...answer.ingredients.map(({ sourceLine }) => sourceLine),
    ...answer.instructions.map((step) => step.text),
    ...answer.notes,
  ].join("\n");
  const { manualEntry: _, ...importDebug } = draft.importDebug;
  return {
    ...withoutEmbeddedPictures(draft),
    id: job.id,
    title: answer.recipeName,
    sourceType: job.sourceDraft?.sourceType ?? (job.imageCount > 0 ? "book-photo" : "pasted-text"),
    importSourceNotes: NOTES,
    recipeText: text,
    originalImportedText: job.text || text,
    ...(job.imageCount > 0 && { originalRecipeMediaId: job.id }),
    ingredients: reading.ingredients.flatMap((row) =>
      buildRows(row, answer.ingredients[row.lineIndex]?.component ?? ""),
    ),
    instructions: answer.instructions.map((step) => step.text),
    instructionGroups: groupSteps(answer.instructions),
    servings: answer.servings ?? (draft.servings > 0 ? draft.servings : 1),
    yieldNote: answer.yieldText ?? draft.yieldNote,
    timing: {
      ...(answer.prepMinutes !== null && { prepMinutes: answer.prepMinutes }),
      ...(answer.cookMinutes !== null && { cookMinutes: answer.cookMinutes }),
      ...(answer.totalMinutes !== null && { totalMinutes: answer.totalMinutes }),
    },
    timingSource: "imported-text",
    notes: answer.notes.join("\n"),
    category: draft.category || "Imported",
    importDebug: {
      ...importDebug,
      automaticAi: true,
      aiAttempts: attempts,
      automaticRecipeDestinationConfirmedAt: job.destinationConfirmedAt,
      automaticRecipeCaptureIds: [job.id],
    },
  };
}

function buildRows(row: AutomaticRecipeIngredient, component: string): readonly RecipeIngredient[] {
  const { sourceLine, quantity = "", unit = "", originalQuantity = quantity, originalUnit = unit } = row;
  const ingredient = findConnectedMilIngredientById(row.ingredientId ?? "");
  if (!ingredient) throw new Error("An ingredient's catalogue identity is missing.");
  const source = { originalText: sourceLine, sourceIngredientLine: sourceLine, ...(component && { component }) };
  const several = row.chosenByUser ? [] : readSeveral(sourceLine);
  if (several.length > 1) return several.map((part) => ({ ...part, ...source }));
  const { ingredientId, ingredientName } = ingredient;
  const isPresence = row.requirementMode === "presence";
  return [
    {
      ...source,
      name: ingredientName,
      canonicalName: ingredientName,
      ingredientId,
      quantity: isPresence ? "" : quantity,
      unit: isPresence ? "" : unit,
      requirementMode: row.requirementMode ?? "quantity",
      originalQuantity,
      originalUnit,
      notes: sourceLine,
      optional: /\boptional\b/i.test(sourceLine),
      normalizationStatus: "normalized",
      ...(row.chosenByUser && {
        userEditedIdentity: true,
        milIdentityConfirmedByUser: true,
        userEditedQuantity: true,
      }),
    },
  ];
}

/** «Salt and pepper» are two ingredients, of which a reader can name only one. */
function readSeveral(line: string): readonly RecipeIngredient[] {
  const resolved = expandIngredientLine(line).map(resolveRecipeIngredientIdentity);
  return resolved.every(({ status }) => status === "accepted") ? resolved.map(({ ingredient }) => ingredient) : [];
}

/** A section begins wherever the heading above the steps changes. */
function groupSteps(steps: readonly { readonly component: string }[]): InstructionGroup[] {
  return steps.flatMap(({ component }, startIndex) =>
    component && component !== steps[startIndex - 1]?.component ? [{ name: component, startIndex }] : [],
  );
}
