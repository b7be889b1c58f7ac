import { fingerprintCanonicalValue } from "../base/fingerprint";
import { isFilledText, isListOf, isOptional, isRecord, isText } from "../base/guards";
import { canonicalUnitText } from "../catalogue/units/unitRegistry";
import { STORAGE_KEYS } from "../storage/keys";
import { byText, type JoiningRules, listedRecord, type SharedStore } from "../sync/service/sharedStore";
import { isRecipeBook, isRecipeBookChapter } from "./books/bookGuards";
import { getExplicitPlacements } from "./books/holdingBooks";
import { joinSections, type SectionedStep, splitSections } from "./method/instructionGroups";
import { withRecipeBookPlacements } from "./recipeBooks";
import type { RecipeIngredient, SavedRecipe } from "./recipeRecords";
import { isStoredRecipe } from "./vault/recipeGuards";
import { ensureUniqueRecipeReferences } from "./vault/recipeReferences";

const byBook = (place: unknown) => (isRecord(place) && isText(place.bookId) ? place.bookId : JSON.stringify(place));

/** What people see and change of a row. All else follows from that. */
function byFoodAndText(row: unknown): string {
  const { name, quantity, unit, notes, optional, component } = row as RecipeIngredient;
  const texts = [quantity, canonicalUnitText(unit), notes, component].map((text) => String(text ?? "").trim());
  return `${name.trim().toLowerCase()}\n${fingerprintCanonicalValue([...texts, optional])}`;
}

/** How two people's changes of one recipe become one, whether they come from two devices or from two windows. */
export const recipeJoining: JoiningRules = {
  lists: {
    tags: byText,
    linkedRecipeUrls: byText,
    occasionIds: byText,
    recipeBookIds: byText,
    recipeBookPlacements: byBook,
  },
  rows: {
    ingredients: { keyOf: byFoodAndText, together: ["servings"] },
    instructions: {
      keyOf: (step) => fingerprintCanonicalValue(step),
      together: ["instructionGroups"],
      read: ({ instructions, instructionGroups }) => joinSections(instructions as string[], instructionGroups),
      write: (steps) => ({ ...splitSections(steps as readonly SectionedStep[]) }),
    },
  },
  together: [
    ["timing", "timingSource"],
    ["displayImageMediaId", "thumbnailUrl"],
    ["originalRecipeMediaId", "originalRecipeImageUrl", "originalRecipeImageUrls"],
  ],
  mend: (payload) => agreeOnBooks(payload as SavedRecipe),
};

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
      joining: recipeJoining,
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
