import { createPrefixedId } from "../base/ids";
import type { SavedRecipe } from "./recipeRecords";

/** The draft of a recipe that is typed in by hand. */
export function createBlankManualRecipe(time = new Date()): SavedRecipe {
  const now = time.toISOString();
  return {
    id: createPrefixedId("recipe-manual"),
    title: "",
    sourceType: "manual",
    sourceUrl: "",
    videoUrl: "",
    thumbnailUrl: "",
    channelName: "",
    recipeText: "",
    originalImportedText: "",
    youtubeDescriptionText: "",
    importSourceNotes: "Added manually in Provendi.",
    importDebug: { manualEntry: true },
    importMode: "manual",
    yieldNote: "",
    servings: 1,
    timingSource: "user",
    ingredients: [{ name: "", quantity: "", unit: "", optional: false, notes: "", userEditedIdentity: true }],
    instructions: [""],
    instructionGroups: [],
    tags: ["manual"],
    category: "",
    userFolder: "Manual Recipes",
    linkedRecipeUrls: [],
    notes: "",
    createdAt: now,
    updatedAt: now,
  };
}
