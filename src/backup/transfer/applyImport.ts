import readLoadedRecipeBooks, { saveLoadedRecipeBookIds } from "../../recipes/books/loadedBooks";
import { bookList, chapterList } from "../../recipes/books/recipeBookStructure";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { planRecipeVaultWrite } from "../../recipes/vault/vaultStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { openRecordsBeside } from "../../storage/media/backup/recordsBeside";
import { releaseRecipeMediaVaultLeases } from "../../storage/media/mediaVault";
import { prepareDisplayRecord } from "../../storage/media/records/displayMedia";
import type { RecipeDisplayMedia, RecipeSourceMedia } from "../../storage/media/records/mediaForms";
import type { PreparedRecord } from "../../storage/media/records/recordStore";
import { prepareSourceRecord } from "../../storage/media/records/sourceMedia";
import { writePlanned } from "../../storage/plannedWrite";
import type { StoredList } from "../../storage/storedList";
import { withStoredData } from "../../storage/withStoredData";
import type { RecipeCollectionImportPlan, RecipeCollectionImportSummary } from "./planImport";
import type { HeldPictures } from "./recipeCollection";
import { isSameLibrary, type RecipeLibraryState, readRecipeLibraryState } from "./recipeLibrary";

const KEYS = [STORAGE_KEYS.recipes, STORAGE_KEYS.recipeBooks, STORAGE_KEYS.recipeBookChapters];

/** Adds what was planned, or nothing: the pictures first, which nothing shows yet, and then all records at one stroke. */
export async function applyRecipeCollectionImport(
  plan: RecipeCollectionImportPlan,
): Promise<RecipeCollectionImportSummary> {
  assertUnchanged(plan.current);
  const beside = openRecordsBeside();
  const add = async ({ record, leaseFileNames }: PreparedRecord) => {
    await beside.add([record]);
    await releaseRecipeMediaVaultLeases(leaseFileNames);
  };
  try {
    for (const [recipeId, held] of plan.sourceMedia) {
      await add(await prepareSourceRecord({ ...(await readHeld<RecipeSourceMedia>(held)), recipeId }));
    }
    for (const [mediaId, held] of plan.displayMedia) {
      await add(await prepareDisplayRecord({ ...(await readHeld<RecipeDisplayMedia>(held)), mediaId }));
    }
    await withStoredData(() => addToLibrary(plan));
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
  return plan.summary;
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
