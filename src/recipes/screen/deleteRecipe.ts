import type { SavedRecipe } from "../recipeRecords";
import type { RecipeDeleteResult } from "../vault/deleteRecipe";

/** Deletes a recipe, and says what became of it. */
export async function deleteRecipe(
  { id }: SavedRecipe,
  remove: (id: string) => Promise<RecipeDeleteResult>,
): Promise<{ readonly isGone: boolean; readonly message: string }> {
  try {
    const result = await remove(id);
    if (result.status === "used-by-occasion") {
      return {
        isGone: false,
        message: `Remove this recipe from ${result.occasionNames.join(", ")} before deleting it.`,
      };
    }
    const isDeleted = result.status === "deleted";
    return {
      isGone: true,
      message: isDeleted
        ? "Recipe deleted from the recipe library."
        : "Recipe could not be found in the recipe library.",
    };
  } catch (error) {
    console.error("[Provendi] A recipe could not be deleted.", error);
    return { isGone: false, message: "Recipe could not be deleted. Nothing was changed." };
  }
}
