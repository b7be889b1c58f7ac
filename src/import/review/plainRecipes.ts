import { createPrefixedId } from "../../base/ids";
import { PHOTO_ONLY_RECIPES_BOOK_ID, VIDEO_ONLY_RECIPES_BOOK_ID } from "../../recipes/books/builtInRecipeBooks";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { RecipeSaveResult } from "../../recipes/vault/vaultSaves";

/** What one recipe of photos takes. */
export const MOST_PHOTOS = 12;

/** A recipe that is only its photos. */
export function createPhotoOnlyRecipeDraft(name: string, time = new Date()): SavedRecipe {
  return {
    ...createPlainRecipe("photo-only", name, time),
    sourceType: "book-photo",
    importSourceNotes: "Saved as original recipe photos without OCR or recipe analysis.",
    importDebug: { manualPhotoOnly: true },
    importMode: "manual",
    category: "Photo Only Recipes",
    userFolder: "Photo Only Recipes",
    recipeBookPlacements: [{ bookId: PHOTO_ONLY_RECIPES_BOOK_ID }],
  };
}

/** A recipe that is only the link to its video. */
export function createVideoOnlyRecipeDraft(name: string, link: string, time = new Date()): SavedRecipe {
  return {
    ...createPlainRecipe("video-only", name, time),
    sourceType: "youtube",
    sourceUrl: link.trim(),
    videoUrl: link.trim(),
    importSourceNotes: "Saved as a named video link without recipe analysis.",
    importDebug: { manualVideoOnly: true },
    importMode: "videoOnly",
    category: "Video Only Recipes",
    userFolder: "Video Only Recipes",
    recipeBookPlacements: [{ bookId: VIDEO_ONLY_RECIPES_BOOK_ID }],
  };
}

function createPlainRecipe(tag: string, name: string, time: Date) {
  return {
    id: createPrefixedId(`recipe-${tag}`),
    title: name.trim(),
    sourceUrl: "",
    videoUrl: "",
    thumbnailUrl: "",
    channelName: "",
    recipeText: "",
    originalImportedText: "",
    youtubeDescriptionText: "",
    yieldNote: "",
    servings: 1,
    timingSource: "user" as const,
    ingredients: [],
    instructions: [],
    instructionGroups: [],
    tags: [tag],
    linkedRecipeUrls: [],
    notes: "",
    createdAt: time.toISOString(),
    updatedAt: time.toISOString(),
  };
}

/** Which recipe stands in the way of one that was to be saved; the empty text where none does. */
export function duplicateRecipeMessage({ status, recipe }: RecipeSaveResult): string {
  if (status !== "duplicate") return "";
  return `A recipe named “${recipe.title}” or using this same link already exists.`;
}
