import readLoadedRecipeBooks, { saveLoadedRecipeBookIds } from "../../recipes/books/loadedBooks";
import { bookList, chapterList } from "../../recipes/books/recipeBookStructure";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { planRecipeVaultWrite } from "../../recipes/vault/vaultStore";
import { type PhotoKind, STORAGE_KEYS } from "../../storage/keys";
import { openRecordsBeside } from "../../storage/media/backup/recordsBeside";
import { releaseRecipeMediaVaultLeases } from "../../storage/media/mediaVault";
import type { RecipeDisplayMedia, RecipeSourceMedia } from "../../storage/media/records/mediaForms";
import { changePhotoNames, recordIdOf } from "../../storage/photoNames";
import { writePlanned } from "../../storage/plannedWrite";
import type { StoredList } from "../../storage/storedList";
import { withStoredData } from "../../storage/withStoredData";
import { type PhotoState, prepareReadable } from "../lostPhotos";
import type { RecipeCollectionImportPlan } from "./planImport";
import type { HeldPictures } from "./recipeCollection";
import { isSameLibrary, type RecipeLibraryState, readRecipeLibraryState } from "./recipeLibrary";

const KEYS = [STORAGE_KEYS.recipes, STORAGE_KEYS.recipeBooks, STORAGE_KEYS.recipeBookChapters];

/**
 * Adds what was planned, or nothing: the pictures first, which nothing shows yet, and then all records at one stroke. The
 * answer are the names of recipes that do without damaged pictures.
 */
export async function applyRecipeCollectionImport(plan: RecipeCollectionImportPlan): Promise<readonly string[]> {
  assertUnchanged(plan.current);
  const beside = openRecordsBeside();
  const damaged = new Map<string, PhotoState>();
  const leftOut = new Set<string>();
  const add = async (kind: PhotoKind, media: RecipeSourceMedia | RecipeDisplayMedia) => {
    const prepared = await prepareReadable(kind, media, damaged);
    if (!prepared) return;
    await beside.add([prepared.record]);
    await releaseRecipeMediaVaultLeases(prepared.leaseFileNames);
  };
  try {
    for (const [recipeId, held] of plan.sourceMedia) {
      await add("recipe-source-media", { ...(await readHeld<RecipeSourceMedia>(held)), recipeId });
    }
    for (const [mediaId, held] of plan.displayMedia) {
      await add("recipe-display-media", { ...(await readHeld<RecipeDisplayMedia>(held)), mediaId });
    }
    const recipes = changePhotoNames(STORAGE_KEYS.recipes, plan.recipes, (photo) => {
      const state = damaged.get(recordIdOf(photo));
      if (state) leftOut.add(photo.owner);
      return state === "lost" ? undefined : photo.id;
    });
    await withStoredData(() => addToLibrary({ ...plan, recipes }));
  } catch (error) {
    await beside.undo().catch((failure: unknown) => {
      throw new AggregateError(
        [error, failure],
        "Recipe collection import failed and its image rollback also needs attention.",
      );
    });
    throw error;
  }
  await withStoredData(() => showBooksOf(plan.recipes)).catch((error: unknown) => {
    console.warn("[Provendi] Imported recipes were saved, but their books are not shown on this device.", error);
  });
  return [...leftOut];
}

async function readHeld<Media>({ text }: HeldPictures): Promise<Media> {
  return JSON.parse(await text.text()) as Media;
}

function assertUnchanged(planned: RecipeLibraryState): RecipeLibraryState {
  const current = readRecipeLibraryState();
  if (isSameLibrary(current, planned)) return current;
  throw new Error("The recipe library changed after this preview. Review the import again before adding anything.");
}

function addToLibrary({ current, recipes, recipeBooks, recipeBookChapters }: RecipeCollectionImportPlan): void {
  writePlanned(KEYS, () => {
    const stored = assertUnchanged(current);
    const add = <Row>(list: StoredList<Row>, before: readonly Row[], added: readonly Row[]) =>
      added.length > 0 ? [list.planWrite([...before, ...added])] : [];
    return {
      writes: [
        ...(recipes.length > 0 ? [planRecipeVaultWrite([...stored.recipes, ...recipes]).write] : []),
        ...add(bookList, stored.recipeBooks, recipeBooks),
        ...add(chapterList, stored.recipeBookChapters, recipeBookChapters),
      ],
    };
  });
}

/** This device then also shows the books into which the recipes went, so that none seems lost. */
function showBooksOf(recipes: readonly SavedRecipe[]): void {
  const { loadedRecipeBookIds } = readLoadedRecipeBooks();
  saveLoadedRecipeBookIds([...loadedRecipeBookIds, ...recipes.flatMap(({ recipeBookIds = [] }) => recipeBookIds)]);
}
