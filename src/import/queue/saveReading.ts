import type { AutomaticRecipeRecognition } from "../../ai/reading/recipeReading";
import { isFilledText, isText } from "../../base/guards";
import { readRecipeBookStructure } from "../../recipes/books/recipeBookStructure";
import { RECIPE_DISPLAY_MEDIA_OPERATIONS, withNewMedia } from "../../recipes/pictures/recipeMedia";
import { findRecipeBook, isOpenRecipeBook, placeRecipeInRecipeBook } from "../../recipes/recipeBooks";
import type { RecipeBook, RecipeIngredient, SavedRecipe } from "../../recipes/recipeRecords";
import { normalizeSavedRecipe } from "../../recipes/savedRecipe";
import { findDuplicateSavedRecipe, normalizeRecipeTitleForDuplicates } from "../../recipes/vault/duplicateRecipes";
import { type RecipeSaveResult, saveRecipeToVault } from "../../recipes/vault/vaultSaves";
import { readRecipeVault } from "../../recipes/vault/vaultStore";
import { readRecipeSourceMedia } from "../../storage/media/records/sourceMedia";
import { buildAutomaticRecipeDraft } from "./readRecipe";
import type { AutomaticRecipeJob } from "./recipeJob";

/** The book, if recipes may be put into it now. */
export function findEditableRecipeBook(id: string | undefined): RecipeBook | undefined {
  const book = findRecipeBook(id ?? "", readRecipeBookStructure());
  return book && isOpenRecipeBook(book) ? book : undefined;
}

export function readRecipeAutomaticCaptureIds({ importDebug }: SavedRecipe): readonly string[] {
  const ids = importDebug.automaticRecipeCaptureIds;
  return Array.isArray(ids) ? ids.filter(isText) : [];
}

/** The recipe that this capture was saved as, or that shows its photos. */
export function findRecipeOfCapture({ id, savedRecipeId }: Pick<AutomaticRecipeJob, "id" | "savedRecipeId">) {
  return readRecipeVault().value.find(
    (recipe) =>
      recipe.id === savedRecipeId ||
      recipe.originalRecipeMediaId === id ||
      readRecipeAutomaticCaptureIds(recipe).includes(id),
  );
}

/**
 * Saves what was read into the chosen book. The same recipe read twice stays one, which then stands in both books; a
 * different one of the same name is kept beside it.
 */
export async function saveAutomaticRecipeToVault(
  job: AutomaticRecipeJob,
  reading: AutomaticRecipeRecognition,
  signal: AbortSignal,
): Promise<RecipeSaveResult> {
  const draft = buildAutomaticRecipeDraft(job, reading);
  return withNewMedia(async (file, store) => {
    const picture = job.imageCount > 0 && !findRecipeOfCapture(job) ? await readFirstPage(job.id) : undefined;
    const displayImageMediaId = picture && (await file("recipe-display", RECIPE_DISPLAY_MEDIA_OPERATIONS, picture));
    return store(() => {
      signal.throwIfAborted();
      const structure = readRecipeBookStructure();
      const book = findEditableRecipeBook(job.bookId);
      if (!book) {
        throw new Error("The selected recipe book is no longer available. Choose another book for this capture.");
      }
      const { known, title } = findPlace(draft, job);
      if (!known) {
        const recipe = { ...draft, title, ...(displayImageMediaId && { displayImageMediaId }) };
        return saveRecipeToVault(placeRecipeInRecipeBook(recipe, { bookId: book.id }, "move", structure));
      }
      const isThere = known.recipeBookPlacements?.some(({ bookId }) => bookId === book.id);
      const placed = isThere ? known : placeRecipeInRecipeBook(known, { bookId: book.id }, "copy", structure);
      const { automaticRecipeDestinationConfirmedAt } = draft.importDebug;
      const automaticRecipeCaptureIds = [...new Set([...readRecipeAutomaticCaptureIds(known), job.id])];
      const notes = { automaticRecipeDestinationConfirmedAt, automaticRecipeCaptureIds };
      return saveRecipeToVault({ ...placed, importDebug: { ...known.importDebug, ...notes } });
    });
  });
}

async function readFirstPage(id: string): Promise<string> {
  const [page] = (await readRecipeSourceMedia(id))?.imageDataUrls ?? [];
  if (page) return page;
  throw new Error("The original recipe photo could not be loaded. Your recipe is kept. Select Save to try again.");
}

/** The stored recipe that says the same already, or the name under which this one is new. */
function findPlace(
  draft: SavedRecipe,
  job: AutomaticRecipeJob,
): { readonly known?: SavedRecipe; readonly title: string } {
  const saved = findRecipeOfCapture(job);
  if (saved) return { known: saved, title: saved.title };
  const recipes = readRecipeVault().value;
  for (let count = 1; ; count += 1) {
    const title = count === 1 ? draft.title : `${draft.title} (${count})`;
    const duplicate = findDuplicateSavedRecipe({ ...draft, title }, recipes);
    if (!duplicate) return { title };
    if (duplicate.reason !== "title" || hasSameIngredients(duplicate.recipe, draft)) {
      return { known: duplicate.recipe, title };
    }
  }
}

function hasSameIngredients(stored: SavedRecipe, draft: SavedRecipe): boolean {
  const describe = ({ ingredients }: SavedRecipe) => JSON.stringify(ingredients.map(describeRow).sort());
  return describe(stored) === describe(normalizeSavedRecipe(draft));
}

function describeRow({ ingredientId, name, quantity, unit }: RecipeIngredient): string {
  return [isFilledText(ingredientId) ? ingredientId : normalizeRecipeTitleForDuplicates(name), quantity, unit].join(
    " ",
  );
}
