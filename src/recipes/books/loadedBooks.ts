import type { LocalRecords } from "../../shell/pagePart";
import { MASTER_RECIPE_BOOK_ID, STORAGE_KEYS } from "../../storage/keys";
import { writeStoredValue } from "../../storage/storedValues";
import { readRecipeBookStructure } from "./recipeBookStructure";
import { readStoredBookIds, resolveStartupSelection } from "./startupSelection";

declare module "../../shell/pagePart" {
  interface LocalRecords {
    /** The recipe books that this device shows. */
    readonly loadedRecipeBookIds: readonly string[];
  }
}

export default function readLoadedRecipeBooks(): Pick<LocalRecords, "loadedRecipeBookIds"> {
  return { loadedRecipeBookIds: resolve(readStoredBookIds()) };
}

/** Shows these books on this device from now on; without any that exist, the main one. */
export function saveLoadedRecipeBookIds(ids: readonly string[]): void {
  const next = resolve(ids);
  const { loadedRecipeBookIds } = readLoadedRecipeBooks();
  if (next.join("\n") !== loadedRecipeBookIds.join("\n")) writeStoredValue(STORAGE_KEYS.loadedRecipeBookIds, next);
}

function resolve(ids: readonly string[]): readonly string[] {
  const existing = readRecipeBookStructure().books.map(({ id }) => id);
  return resolveStartupSelection(ids, existing, MASTER_RECIPE_BOOK_ID);
}
