import { isBoolean, isFilledText, isFiniteNumber, isListOf, isOptional, isRecord, isText } from "../base/guards";
import { completeFields, type FieldReaders, optional } from "../base/recordFields";
import { readPlanningSources } from "../plans/planGuards";
import type { ShoppingItemSource, ShoppingListItem, TakenPurchase } from "./shoppingRecords";

/** A row as stored. Older ones may lack some of what rows have today. */
export type StoredShoppingItem = Pick<ShoppingListItem, "id" | "name"> & Partial<ShoppingListItem>;

/** Whether a value is a row of a shopping list. An odd member that a row can do without doesn't count. */
export function isShoppingListItem(value: unknown): value is StoredShoppingItem {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    isFilledText(value.name) &&
    isOptional(value.quantity, isFiniteNumber) &&
    isOptional(value.unit, isText) &&
    isOptional(value.checked, isBoolean) &&
    isOptional(value.notes, isText)
  );
}

export function withoutOddMembers(row: StoredShoppingItem): StoredShoppingItem {
  return completeFields(row, OPTIONAL);
}

/** What the members stand for that older rows may lack. */
export const OLDER_ROW = { quantity: 0, unit: "", checked: false, notes: "" };

const OPTIONAL: FieldReaders<ShoppingListItem> = {
  ingredientId: optional(isText),
  linkedRecipeId: optional(isText),
  linkedRecipeTitle: optional(isText),
  linkedRecipeRef: optional(isText),
  sources: optional((value) => isListOf(value, isSource)),
  planningSources: readPlanningSources,
  neededQuantity: optional(isFiniteNumber),
  neededUnit: optional(isText),
  buyQuantity: optional(isFiniteNumber),
  buyUnit: optional(isText),
  packageCount: optional(isFiniteNumber),
  packageLabel: optional(isText),
  packageSize: optional(isFiniteNumber),
  packageUnit: optional(isText),
  shoppingNeededLabel: optional(isText),
  shoppingPracticalLabel: optional(isText),
  capture: optional(isRecord),
  taken: optional(isTaken),
};

function isTaken(taken: unknown): taken is TakenPurchase {
  return (
    isRecord(taken) &&
    isFiniteNumber(taken.quantity) &&
    isText(taken.unit) &&
    isText(taken.label) &&
    isListOf(taken.reasons, isText)
  );
}

function isSource(source: unknown): source is ShoppingItemSource {
  return (
    isRecord(source) &&
    [source.recipeId, source.recipeRef, source.recipeTitle, source.neededUnit].every(isText) &&
    isFiniteNumber(source.neededQuantity) &&
    isOptional(source.occasionName, isText)
  );
}
