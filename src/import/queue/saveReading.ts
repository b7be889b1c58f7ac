import { isFilledText, isText } from "../../base/guards";
import { readRecipeBookStructure } from "../../recipes/books/recipeBookStructure";
import { isEmbeddedImageUrl } from "../../recipes/pictures/displayImage";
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
  signal: AbortSignal,
): Promise<RecipeSaveResult> {
  const draft = job.accountReading?.recipe ?? buildAutomaticRecipeDraft(job, job.result!);
  return withNewMedia(async (file, store) => {
    const picture = findRecipeOfCapture(job) ? undefined : await readPicture(job, draft);
    const displayImageMediaId = picture && (await file("recipe-display", RECIPE_DISPLAY_MEDIA_OPERATIONS, picture));
    return store(() => {
      signal.throwIfAborted();
      const structure = readRecipeBookStructure();
      const book = findEditableRecipeBook(job.bookId);
      if (!book) {
        throw new Error("The selected recipe book is no longer available. Choose another book for this capture.");
      }
      const { known, title } = findPlace(draft, job);
      const recipe = known ?? {
        ...draft,
        title,
        ...(displayImageMediaId && { thumbnailUrl: "", displayImageMediaId }),
      };
      const isThere = known?.recipeBookPlacements?.some(({ bookId }) => bookId === book.id);
      const how = known ? "copy" : "move";
      const placed = isThere ? recipe : placeRecipeInRecipeBook(recipe, { bookId: book.id }, how, structure);
      const importDebug = {
        ...recipe.importDebug,
        automaticRecipeDestinationConfirmedAt: job.destinationConfirmedAt,
        automaticRecipeCaptureIds: [...new Set([...readRecipeAutomaticCaptureIds(recipe), job.id])],
      };
      return saveRecipeToVault({ ...placed, importDebug });
    });
  });
}

/** What the recipe shows: the user's own picture, else its first page. */
async function readPicture(
  { id, imageCount }: AutomaticRecipeJob,
  { thumbnailUrl, displayImageMediaId, importDebug }: SavedRecipe,
): Promise<string | undefined> {
  if (isEmbeddedImageUrl(thumbnailUrl)) return thumbnailUrl;
  const isChosen = thumbnailUrl !== "" || displayImageMediaId || importDebug.recipeDisplayImageCleared;
  return imageCount > 0 && !isChosen ? readFirstPage(id) : undefined;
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
    const isSame =
      hasSameIngredients(duplicate.recipe, draft) && (!job.accountReading || hasSameMethod(duplicate.recipe, draft));
    if (duplicate.reason !== "title" || isSame) return { known: duplicate.recipe, title };
  }
}

function hasSameIngredients(stored: SavedRecipe, draft: SavedRecipe): boolean {
  const describe = ({ ingredients }: SavedRecipe) => JSON.stringify(ingredients.map(describeRow).sort());
  return describe(stored) === describe(normalizeSavedRecipe(draft));
}

/** What the user has corrected in the method isn't dropped for an earlier recipe of the same food. */
function hasSameMethod(stored: SavedRecipe, draft: SavedRecipe): boolean {
  return stored.instructions.join("\n") === normalizeSavedRecipe(draft).instructions.join("\n");
}

function describeRow({ ingredientId, name, quantity, unit }: RecipeIngredient): string {
  return [isFilledText(ingredientId) ? ingredientId : normalizeRecipeTitleForDuplicates(name), quantity, unit].join(
    " ",
  );
}
