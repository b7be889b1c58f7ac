import {
  areDistinct,
  isFilledText,
  isFiniteNumber,
  isListOf,
  isOptional,
  isRecord,
  isText,
  type PlainRecord,
} from "../base/guards";
import type { CategoryPath, PantryProfileRecord, PantryState } from "./pantryRecords";

/** Whether a stored document can be read. What it lacks beyond that is put right when it is read. */
export function isPantryState(value: unknown): value is PantryState {
  return (
    isRecord(value) &&
    value.schemaVersion === 3 &&
    isListOf(value.stock, isStoredStockItem) &&
    isListOf(value.profiles, isPantryProfileRecord) &&
    areDistinct(value.profiles.map(({ id }) => id)) &&
    isFilledText(value.activePantryId) &&
    isListOf(value.loadedPantryIds, isFilledText) &&
    isOptional(value.retiredBuiltInPantryProfileIds, isTextList) &&
    isText(value.updatedAt)
  );
}

export function isStoredStockItem(value: unknown): value is PlainRecord {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    isFilledText(value.unit) &&
    (isFiniteNumber(value.quantity) || (isFilledText(value.quantity) && Number.isFinite(Number(value.quantity)))) &&
    (value.packageSizes === undefined || Array.isArray(value.packageSizes)) &&
    (value.purchaseRule === undefined || value.purchaseRule === null || isRecord(value.purchaseRule))
  );
}

export function isPantryProfileRecord(value: unknown): value is PantryProfileRecord {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    isFilledText(value.name) &&
    isTextList(value.ingredientIds) &&
    isOptional(value.customCategoryPaths, isPathList) &&
    isOptional(value.createdAt, isText) &&
    isOptional(value.updatedAt, isText) &&
    (value.createdAtWasInferred === undefined || value.createdAtWasInferred === true)
  );
}

function isTextList(value: unknown): value is string[] {
  return isListOf(value, isFilledText);
}

function isPathList(value: unknown): value is CategoryPath[] {
  return isListOf(
    value,
    (path): path is CategoryPath => isRecord(path) && isText(path.category) && isText(path.subCategory),
  );
}
