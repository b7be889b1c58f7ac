import { isBoolean, isFiniteNumber, isOneOf, isRecord, isText } from "../../base/guards";
import type { RecipeBook, RecipeBookChapter } from "../recipeRecords";

const BOOK_KINDS = ["master", "imported", "scanned", "video", "custom"] as const;
const CHAPTER_GROUPS = ["eatingTime", "course", "drinks", "library"] as const;

export function isRecipeBook(value: unknown): value is RecipeBook {
  return (
    isRecord(value) &&
    [value.id, value.name, value.description, value.createdAt, value.updatedAt].every(isText) &&
    isOneOf(value.kind, BOOK_KINDS) &&
    [value.isProtected, value.isEditable].every(isBoolean)
  );
}

export function isRecipeBookChapter(value: unknown): value is RecipeBookChapter {
  return (
    isRecord(value) &&
    [value.id, value.recipeBookId, value.name, value.description].every(isText) &&
    isOneOf(value.group, CHAPTER_GROUPS) &&
    isFiniteNumber(value.sortOrder)
  );
}
