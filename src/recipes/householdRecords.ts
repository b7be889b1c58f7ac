import { isFilledText, isListOf, isOptional, isRecord, isText } from "../base/guards";
import { STORAGE_KEYS } from "../storage/keys";
import { byText, listedRecord, type SharedStore } from "../sync/service/sharedStore";
import { isRecipeBook, isRecipeBookChapter } from "./books/bookGuards";
import { getExplicitPlacements } from "./books/holdingBooks";
import { withRecipeBookPlacements } from "./recipeBooks";
import type { SavedRecipe } from "./recipeRecords";
import { isStoredRecipe } from "./vault/recipeGuards";
import { ensureUniqueRecipeReferences } from "./vault/recipeReferences";

const byBook = (place: unknown) => (isRecord(place) && isText(place.bookId) ? place.bookId : JSON.stringify(place));

export const recipeStore: SharedStore<readonly unknown[]> = {
  key: STORAGE_KEYS.recipes,
  domain: "recipes",
  untouched: [],
  records: [
    listedRecord({
      recordType: "recipe",
      label: "Recipe",
      isValid: (payload) =>
        isStoredRecipe(payload) &&
        isFilledText(payload.title) &&
        isOptional(payload.instructions, isTextList) &&
        [payload.createdAt, payload.updatedAt].every((time) => isOptional(time, isFilledText)),
      joining: {
        // Steps and ingredients stay whole: their order is what the cook meant.
        lists: {
          tags: byText,
          linkedRecipeUrls: byText,
          occasionIds: byText,
          recipeBookIds: byText,
          recipeBookPlacements: byBook,
        },
        together: [
          ["servings", "ingredients"],
          ["instructions", "instructionGroups"],
          ["timing", "timingSource"],
          ["displayImageMediaId", "thumbnailUrl"],
          ["originalRecipeMediaId", "originalRecipeImageUrl", "originalRecipeImageUrls"],
        ],
        mend: (payload) => agreeOnBooks(payload as SavedRecipe),
      },
    }),
  ],
  // Two devices without a network give the same number to different recipes.
  settle: (recipes) => ensureUniqueRecipeReferences(recipes as readonly SavedRecipe[]).recipes,
};

const isTextList = (value: unknown): value is string[] => isListOf(value, isText);

/** A recipe names its books in three members. */
function agreeOnBooks(recipe: SavedRecipe): SavedRecipe {
  const placements = getExplicitPlacements(recipe);
  return placements.length > 0 ? withRecipeBookPlacements(recipe, placements) : recipe;
}

export const recipeBookStore: SharedStore<readonly unknown[]> = {
  key: STORAGE_KEYS.recipeBooks,
  domain: "recipe-books",
  untouched: [],
  records: [listedRecord({ recordType: "recipe-book", label: "Recipe book", isValid: isRecipeBook })],
};

export const recipeBookChapterStore: SharedStore<readonly unknown[]> = {
  key: STORAGE_KEYS.recipeBookChapters,
  domain: "recipe-books",
  untouched: [],
  records: [
    listedRecord({ recordType: "recipe-book-chapter", label: "Recipe book chapter", isValid: isRecipeBookChapter }),
  ],
};
