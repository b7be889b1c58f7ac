import type { PagePart } from "../shell/pagePart";
import { MASTER_RECIPE_BOOK_ID, STORAGE_KEYS } from "../storage/keys";

/** The recipe library: its recipes, and which of its books this device shows. */
export const recipesPart: PagePart = {
  records: [
    {
      empty: { recipes: [] },
      keys: [STORAGE_KEYS.recipes],
      when: "idle",
      load: () => import("./vault/startupRecipes"),
    },
    {
      empty: { loadedRecipeBookIds: [MASTER_RECIPE_BOOK_ID] },
      keys: [STORAGE_KEYS.loadedRecipeBookIds, STORAGE_KEYS.recipeBooks],
      when: "idle",
      load: () => import("./books/loadedBooks"),
    },
  ],
  services: [
    { from: "interactive", load: () => import("./availability/availabilityService") },
    { from: "interactive", load: () => import("./books/openingBooks") },
  ],
  actions: () => ({
    saveRecipe: async (...edit) => (await import("./vault/saveEditedRecipe")).saveEditedRecipe(...edit),
    addMissingToPantry: async (request) => (await import("./missingIngredients")).addMissingToPantry(request),
    deleteMissingIngredient: async (...ingredient) =>
      (await import("./missingIngredients")).deleteMissingIngredient(...ingredient),
  }),
  upkeep: [
    {
      stage: "move",
      run: async () => (await import("./pictures/embeddedPictures")).migrateEmbeddedRecipeDisplayImages(),
    },
    { stage: "repair", run: async () => (await import("./upkeep")).bringRecipesUpToDate() },
    { stage: "repair", run: async () => (await import("./upkeep")).settleLoadedBooks() },
    // Many recipes take minutes, and nothing waits for them.
    { stage: "complete", run: async () => (await import("./upkeep")).beginTimingRefresh() },
  ],
};
