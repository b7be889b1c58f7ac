import { isBoolean, isFilledText, isFiniteNumber, isListOf, isOneOf, isRecord, isText } from "../../base/guards";
import { isRecipeBook, isRecipeBookChapter } from "../../recipes/books/bookGuards";
import type { RecipeBook, RecipeBookChapter, SavedRecipe } from "../../recipes/recipeRecords";
import { isStoredRecipe } from "../../recipes/vault/recipeGuards";

// What the file demands of its records. It is stricter than the device's own stores, which fill in what is missing.

type Test = (value: unknown) => boolean;
type Members = Readonly<Record<string, Test>>;

const has = (value: unknown, members: Members) =>
  isRecord(value) && Object.entries(members).every(([name, isSound]) => isSound(value[name]));
const isAbsentOr =
  (isSound: Test): Test =>
  (value) =>
    value === undefined || isSound(value);
const isTextList: Test = (value) => isListOf(value, isText);
const isListWith =
  (isSound: Test): Test =>
  (value) =>
    Array.isArray(value) && value.every(isSound);
const isAmount: Test = (value) => isText(value) || isFiniteNumber(value);
const each = (names: string, isSound: Test): Members =>
  Object.fromEntries(names.split(" ").map((name) => [name, isSound]));

export const SOURCE_TYPES = ["youtube", "website", "book-photo", "document", "manual", "pasted-text"] as const;
export const IMPORT_MODES = ["linkedRecipe", "youtubeDescriptionRecipe", "videoOnly", "manual"] as const;

const INGREDIENT: Members = {
  name: isFilledText,
  quantity: isAmount,
  optional: isBoolean,
  ...each("unit notes", isText),
  ...each(
    "ingredientId canonicalName canonicalPantryUnit displayName variantLabel variantSource normalizationStatus requirementMode originalUnit originalText sourceIngredientLine displayUnit component",
    isAbsentOr(isText),
  ),
  ...each("userEditedQuantity userEditedIdentity milIdentityConfirmedByUser", isAbsentOr(isBoolean)),
  ...each("originalQuantity displayQuantity", isAbsentOr(isAmount)),
};

const PLACEMENT: Members = { bookId: isFilledText, chapterId: isAbsentOr(isText) };
const TIMING = each("prepMinutes cookMinutes totalMinutes", isAbsentOr(isFiniteNumber));
const SECTION: Members = { name: isText, startIndex: (value) => Number.isInteger(value) };

export const isRecipeSection: Test = (value) => has(value, SECTION);

const RECIPE: Members = {
  ...each("id title", isFilledText),
  sourceType: (value) => isOneOf(value, SOURCE_TYPES),
  importMode: (value) => isOneOf(value, IMPORT_MODES),
  ...each(
    "sourceUrl videoUrl thumbnailUrl channelName recipeText originalImportedText youtubeDescriptionText importSourceNotes yieldNote category userFolder notes createdAt updatedAt",
    isText,
  ),
  ...each(
    "recipeRef displayImageMediaId originalRecipeImageUrl originalRecipeMediaId timingSource recipeBookChapterId",
    isAbsentOr(isText),
  ),
  importDebug: isRecord,
  servings: isFiniteNumber,
  ingredients: isListWith((row) => has(row, INGREDIENT)),
  ...each("instructions tags linkedRecipeUrls", isTextList),
  ...each("originalRecipeImageUrls recipeBookIds occasionIds", isAbsentOr(isTextList)),
  recipeBookPlacements: isAbsentOr(
    isListWith(
      (place) => has(place, PLACEMENT) && Object.keys(place as object).every((name) => Object.hasOwn(PLACEMENT, name)),
    ),
  ),
  timing: isAbsentOr((value) => has(value, TIMING)),
  instructionGroups: isAbsentOr(isListWith(isRecipeSection)),
};

export function isTransferRecipe(value: unknown): value is SavedRecipe {
  return has(value, RECIPE) && isStoredRecipe(value);
}

export function isTransferRecipeBook(value: unknown): value is RecipeBook {
  return isRecipeBook(value) && [value.id, value.name, value.createdAt, value.updatedAt].every(isFilledText);
}

export function isTransferRecipeBookChapter(value: unknown): value is RecipeBookChapter {
  return isRecipeBookChapter(value) && [value.id, value.recipeBookId, value.name].every(isFilledText);
}
