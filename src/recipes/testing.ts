import type { RecipeIngredient, SavedRecipe } from "./recipeRecords";

/** A recipe for tests, typed in by hand unless they say otherwise. */
export function savedRecipe(fields: Partial<SavedRecipe> = {}): SavedRecipe {
  return {
    id: "recipe-1",
    title: "Pancakes",
    sourceType: "manual",
    sourceUrl: "",
    videoUrl: "",
    thumbnailUrl: "",
    channelName: "",
    recipeText: "",
    originalImportedText: "",
    youtubeDescriptionText: "",
    importSourceNotes: "",
    importDebug: {},
    importMode: "manual",
    yieldNote: "",
    servings: 4,
    ingredients: [],
    instructions: [],
    instructionGroups: [],
    tags: [],
    category: "",
    userFolder: "",
    linkedRecipeUrls: [],
    notes: "",
    createdAt: "2027-01-01T08:00:00.000Z",
    updatedAt: "2027-01-01T08:00:00.000Z",
    ...fields,
  };
}

export function recipeIngredient(fields: Partial<RecipeIngredient> = {}): RecipeIngredient {
  return { name: "Flour", quantity: "", unit: "", optional: false, notes: "", ...fields };
}
