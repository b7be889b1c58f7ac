import { keepUnchanged } from "../../base/reuse";
import type { RecipeTiming } from "../../parsing/parsedRecords";
import { applyDefaultRecipeBookPlacement } from "../books/holdingBooks";
import { normalizeRecipeBookPlacements } from "../recipeBooks";
import type { RecipeImportDebug, SavedRecipe } from "../recipeRecords";

/** A new recipe's import notes: what its link said, so that a later import can tell what the user has changed since. */
export function noteImported(recipe: SavedRecipe): RecipeImportDebug {
  const { importDebug, servings, timing } = recipe;
  if (!recipe.sourceUrl && !recipe.videoUrl) return importDebug;
  return {
    ...importDebug,
    ...(servings > 0 && !importDebug.userEditedServings ? { importedServings: Math.round(servings) } : {}),
    ...(timing ? { importedTiming: timing } : {}),
  };
}

/**
 * The stored recipe with what another import from its link changes: servings and times that the user left alone, and
 * the book that the import was put in. Nothing when all is as before.
 */
export function refreshFromImport(existing: SavedRecipe, incoming: SavedRecipe): SavedRecipe | undefined {
  const importedServings = canRefreshServings(existing) ? Math.round(incoming.servings) : 0;
  const servings = importedServings > 0 ? importedServings : existing.servings;
  const timing = mergeTimings(existing, incoming.timing);
  const refreshed = keepUnchanged(existing, moveTo(incoming, { ...existing, servings, timing }));
  if (refreshed === existing) return undefined;
  const { importDebug } = existing;
  const isTimedByUser = existing.timingSource === "user" || hasEditedTimes(existing);
  const isTimedAnew = refreshed.timing !== existing.timing && incoming.timingSource;
  return {
    ...refreshed,
    timingSource: isTimedByUser ? "user" : isTimedAnew ? incoming.timingSource : existing.timingSource,
    importDebug: {
      ...importDebug,
      ...(importedServings > 0 ? { importedServings } : {}),
      importedTiming: { ...importDebug.importedTiming, ...incoming.timing },
    },
  };
}

/** Servings are the user's once they differ from what the link said. */
function canRefreshServings({ servings, importDebug }: SavedRecipe): boolean {
  return !importDebug.userEditedServings && (servings <= 0 || servings === importDebug.importedServings);
}

function hasEditedTimes({ importDebug }: SavedRecipe): boolean {
  return Object.values(importDebug.userEditedTimingFields ?? {}).some(Boolean);
}

function mergeTimings(existing: SavedRecipe, incoming: RecipeTiming = {}): RecipeTiming | undefined {
  const { timing = {}, timingSource, importDebug } = existing;
  const isAllByUser = timingSource === "user" && !hasEditedTimes(existing);
  const isByUser = (field: keyof RecipeTiming) =>
    importDebug.userEditedTimingFields?.[field] || (isAllByUser && timing[field]);
  const read = (field: keyof RecipeTiming) => (isByUser(field) ? timing[field] : incoming[field] || timing[field]);
  const prepMinutes = read("prepMinutes");
  const cookMinutes = read("cookMinutes");
  const total = read("totalMinutes");
  const canAddUp = prepMinutes && cookMinutes && !isByUser("totalMinutes");
  const totalMinutes = canAddUp ? Math.max(total ?? 0, prepMinutes + cookMinutes) : total;
  return prepMinutes || cookMinutes || totalMinutes ? { prepMinutes, cookMinutes, totalMinutes } : undefined;
}

/** The recipe where the import was put. One without a place leaves it where it is. */
function moveTo(incoming: SavedRecipe, recipe: SavedRecipe): SavedRecipe {
  const { recipeBookPlacements, recipeBookIds, recipeBookChapterId, userFolder } = incoming;
  if (!recipeBookPlacements?.length && !recipeBookIds?.length) return recipe;
  const moved = { ...recipe, recipeBookPlacements, recipeBookIds, recipeBookChapterId, userFolder };
  return normalizeRecipeBookPlacements(applyDefaultRecipeBookPlacement(moved));
}
