import { readRecipeOccasions } from "../../plans/recipeOccasions";
import { readDataEpoch } from "../../storage/dataEpoch";
import { removeRecipeDisplayMedia } from "../../storage/media/records/displayMedia";
import { removeRecipeSourceMedia } from "../../storage/media/records/sourceMedia";
import { withStoredData } from "../../storage/withStoredData";
import { listUsedMedia, removeUnusedMedia } from "../pictures/recipeMedia";
import type { SavedRecipe } from "../recipeRecords";
import { getNextRecipeReference } from "./recipeReferences";
import { changeRecipeVault } from "./vaultStore";

export type RecipeDeleteResult =
  | { readonly status: "used-by-occasion"; readonly occasionNames: readonly string[] }
  | { readonly status: "missing" | "deleted" | "changed" };

type RecipeDeletion = RecipeDeleteResult | { readonly status: "failed"; readonly error: unknown };

interface DeleteOptions {
  /** The caller's last look at the recipe as it stands by now. One that it refuses is answered with "changed". */
  readonly mayDelete?: (recipe: SavedRecipe) => boolean;
  readonly removeSourceMedia?: (id: string) => Promise<unknown>;
  readonly removeDisplayMedia?: (id: string) => Promise<unknown>;
}

/** Deletes a recipe that no meal plan needs, with its pictures. Where the photos of its page can't go, it stays. */
export async function deleteSavedRecipe(recipeId: string, options?: DeleteOptions): Promise<RecipeDeleteResult> {
  const result = (await deleteSavedRecipes([recipeId], options)).get(recipeId)!;
  if (result.status === "failed") throw result.error;
  return result;
}

/** The same for many recipes in one write, with what became of each. */
export async function deleteSavedRecipes(
  recipeIds: readonly string[],
  {
    mayDelete = () => true,
    removeSourceMedia = removeRecipeSourceMedia,
    removeDisplayMedia = removeRecipeDisplayMedia,
  }: DeleteOptions = {},
): Promise<ReadonlyMap<string, RecipeDeletion>> {
  const { before, recipes, results, epoch } = await withStoredData(() => {
    const occasionNames = listOccasionNames();
    return changeRecipeVault((stored) => {
      const byId = new Map(stored.map((recipe) => [recipe.id, recipe]));
      const results = new Map<string, RecipeDeletion>(
        recipeIds.map((id) => {
          const names = occasionNames.get(id);
          const recipe = byId.get(id);
          if (names) return [id, { status: "used-by-occasion", occasionNames: names }];
          if (!recipe) return [id, { status: "missing" }];
          return [id, { status: mayDelete(recipe) ? "deleted" : "changed" }];
        }),
      );
      const left = stored.filter(({ id }) => results.get(id)?.status !== "deleted");
      return {
        recipes: left.length === stored.length ? stored : left,
        before: stored,
        results,
        epoch: readDataEpoch(),
      };
    });
  });

  const deleted = before.filter(({ id }) => results.get(id)?.status === "deleted");
  const used = listUsedMedia(recipes);
  const photoIds = new Set(deleted.flatMap(({ originalRecipeMediaId: id }) => (id && !used.has(id) ? id : [])));
  const failures = new Map<string | undefined, unknown>();
  for (const id of photoIds) {
    try {
      await removeSourceMedia(id);
    } catch (error) {
      failures.set(id, error);
    }
  }
  const kept = deleted.filter(({ originalRecipeMediaId }) => failures.has(originalRecipeMediaId));
  for (const { id, originalRecipeMediaId } of kept) {
    results.set(id, { status: "failed", error: failures.get(originalRecipeMediaId) });
  }
  if (kept.length > 0) {
    await withStoredData(() => {
      if (readDataEpoch() === epoch) putBack(kept, before);
    });
  }
  for (const recipe of deleted) {
    if (!kept.includes(recipe)) await removeUnusedMedia(recipe.displayImageMediaId, removeDisplayMedia);
  }
  return results;
}

/** By the id of each recipe that a plan needs, the names of these plans. */
function listOccasionNames(): ReadonlyMap<string, readonly string[]> {
  const names = new Map<string, string[]>();
  for (const { name, items } of readRecipeOccasions()) {
    for (const id of new Set(items.map(({ recipeId }) => recipeId))) names.set(id, [...(names.get(id) ?? []), name]);
  }
  return names;
}

/** Puts recipes back into the list as it is by now. Their numbers may have been given away meanwhile. */
function putBack(kept: readonly SavedRecipe[], before: readonly SavedRecipe[]): void {
  changeRecipeVault((stored) => {
    let recipes = stored;
    for (const recipe of kept) {
      if (recipes.some(({ id }) => id === recipe.id)) continue;
      const isNumberFree = recipes.every(({ recipeRef }) => recipeRef !== recipe.recipeRef);
      const returned = isNumberFree ? recipe : { ...recipe, recipeRef: getNextRecipeReference(recipes) };
      recipes = recipes.toSpliced(before.indexOf(recipe), 0, returned);
    }
    return { recipes };
  });
}
