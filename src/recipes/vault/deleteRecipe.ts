import { membersOf } from "../../base/guards";
import { planList, readRecipeOccasions } from "../../plans/recipeOccasions";
import { STORAGE_KEYS } from "../../storage/keys";
import { detachMedia } from "../../storage/media/detachedMedia";
import { listPhotoNames } from "../../storage/photoNames";
import { withStoredData } from "../../storage/withStoredData";
import type { SavedRecipe } from "../recipeRecords";
import { changeRecipeVault } from "./vaultStore";

export type RecipeDeleteResult =
  | { readonly status: "used-by-occasion"; readonly occasionNames: readonly string[] }
  /** The plan that needs it is kept as it is until it can be read. */
  | { readonly status: "used-by-unreadable-plan" }
  | { readonly status: "missing" | "deleted" | "changed" };

interface DeleteOptions {
  /** The caller's last look at the recipe as it stands by now. One that it refuses is answered with "changed". */
  readonly mayDelete?: (recipe: SavedRecipe) => boolean;
}

/** Deletes a recipe that no meal plan needs. Its pictures follow a little later. Throws while the plans can't be read. */
export async function deleteSavedRecipe(recipeId: string): Promise<RecipeDeleteResult> {
  return (await deleteSavedRecipes([recipeId])).get(recipeId)!;
}

/** The same for many recipes in one write, with what became of each. */
export function deleteSavedRecipes(
  recipeIds: readonly string[],
  { mayDelete = () => true }: DeleteOptions = {},
): Promise<ReadonlyMap<string, RecipeDeleteResult>> {
  return withStoredData(() => {
    const plans = planList.read();
    if (plans.status === "malformed") {
      throw new Error("Your meal plans could not be read, and may need this recipe. Nothing was deleted.");
    }
    const occasionNames = listOccasionNames();
    const neededByOdd = new Set(plans.odd.flatMap(listPlannedRecipeIds));
    const { results, deleted } = changeRecipeVault((stored) => {
      const byId = new Map(stored.map((recipe) => [recipe.id, recipe]));
      const results = new Map(
        recipeIds.map((id): [string, RecipeDeleteResult] => {
          const names = occasionNames.get(id);
          const recipe = byId.get(id);
          if (names) return [id, { status: "used-by-occasion", occasionNames: names }];
          if (neededByOdd.has(id)) return [id, { status: "used-by-unreadable-plan" }];
          if (!recipe) return [id, { status: "missing" }];
          return [id, { status: mayDelete(recipe) ? "deleted" : "changed" }];
        }),
      );
      const deleted = stored.filter(({ id }) => results.get(id)?.status === "deleted");
      return {
        recipes: deleted.length > 0 ? stored.filter((recipe) => !deleted.includes(recipe)) : stored,
        results,
        deleted,
      };
    });
    detachMedia(listPhotoNames(STORAGE_KEYS.recipes, deleted));
    return results;
  });
}

/** By the id of each recipe that a plan needs, the names of these plans. */
function listOccasionNames(): ReadonlyMap<string, readonly string[]> {
  const names = new Map<string, string[]>();
  for (const { name, items } of readRecipeOccasions()) {
    for (const id of new Set(items.map(({ recipeId }) => recipeId))) names.set(id, [...(names.get(id) ?? []), name]);
  }
  return names;
}

function listPlannedRecipeIds(plan: unknown): unknown[] {
  const { items } = membersOf(plan);
  return Array.isArray(items) ? items.map((item) => membersOf(item).recipeId) : [];
}
