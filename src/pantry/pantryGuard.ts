import { isFilledText, isFiniteNumber, isListOf, isOptional, isRecord, isText, type PlainRecord } from "../base/guards";
import type { CategoryPath, PantryProfileRecord, PantryState } from "./pantryRecords";

/** Whether a stored document can be read: its two lists, whatever lies in them. All else is put right when it is read. */
export function isPantryDocument(value: unknown): value is PantryState {
  return isRecord(value) && value.schemaVersion === 3 && Array.isArray(value.stock) && Array.isArray(value.profiles);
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

export function isCategoryPath(path: unknown): path is CategoryPath {
  return isRecord(path) && isText(path.category) && isText(path.subCategory);
}

const isPathList = (value: unknown): value is CategoryPath[] => isListOf(value, isCategoryPath);
