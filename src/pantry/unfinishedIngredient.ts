import { isBoolean, isListOf, isOneOf, isOptional, isRecord, isText } from "../base/guards";
import { isSameValue } from "../base/sameValue";
import type { UnfinishedPrice } from "../prices/screen/ProductCostPricingSection";
import type { UnfinishedForm } from "../storage/unfinishedForms";
import type { IngredientForm, OwnIngredientForm } from "./ingredientForm";
import { findProductKind } from "./productForm";
import type { ProductStockSnapshot } from "./stockEditing";

export const FORM_CAME_BACK = "This was not saved when Provendi was closed. Here it is as you left it.";

export const UNFINISHED_INGREDIENT = "ingredient";

/** What the editor of an ingredient holds when its browser ends. */
export interface UnfinishedIngredient {
  readonly ingredientId: string;
  /** All stock of it as the user saw it. */
  readonly totalQuantity: number;
  /** What differs from the stored ingredient. */
  readonly typed: Partial<IngredientForm>;
  /** What stood in those fields when the editor was opened. Earlier releases didn't keep it. */
  readonly before?: Partial<IngredientForm>;
  readonly price?: UnfinishedPrice;
}

export function describeUnfinished(
  form: IngredientForm,
  opened: IngredientForm,
  { ingredientId, totalQuantity }: ProductStockSnapshot,
  price: UnfinishedPrice,
): UnfinishedIngredient {
  const isTyped = (name: string) =>
    !isSameValue(form[name as keyof IngredientForm], opened[name as keyof IngredientForm]);
  const pick = (from: IngredientForm) => Object.fromEntries(Object.entries(from).filter(([name]) => isTyped(name)));
  return { ingredientId, totalQuantity, typed: pick(form), before: pick(opened), ...(price.typed && { price }) };
}

/** What was typed, unless it is of a product that is gone: nothing of that is the ingredient's. */
export function readUnfinished({ typed }: UnfinishedIngredient, seen: ProductStockSnapshot): Partial<IngredientForm> {
  const { scope } = typed;
  return scope?.startsWith("product:") && !findProductKind({ scope }, seen) ? {} : typed;
}

export function isUnfinishedIngredient(value: unknown): value is UnfinishedIngredient {
  return (
    isRecord(value) &&
    isText(value.ingredientId) &&
    isNumber(value.totalQuantity) &&
    areFieldsSound(value.typed) &&
    (value.before === undefined || areFieldsSound(value.before)) &&
    isOptional(value.price, isPrice)
  );
}

function isPrice(value: unknown): value is UnfinishedPrice {
  if (!isRecord(value) || !isText(value.error) || !isOptional(value.draft, isRecord)) return false;
  const { typed } = value;
  if (!isRecord(typed) || !isRecord(typed.fields) || !isRecord(typed.chosen)) return false;
  const { price, quantity, unit, date } = typed.fields;
  return [price, quantity, unit, date].every(isText) && Object.values(typed.chosen).every(isText);
}

function areFieldsSound(fields: unknown): boolean {
  const guards = new Map(Object.entries(INGREDIENT_FIELDS));
  return isRecord(fields) && Object.entries(fields).every(([name, field]) => guards.get(name)?.(field));
}

export const UNFINISHED_OWN_INGREDIENT = "own-ingredient";

export function isUnfinishedOwnIngredient(value: unknown): value is OwnIngredientForm {
  return isRecord(value) && Object.entries(OWN_FIELDS).every(([name, isSound]) => isSound(value[name]));
}

/** The forms that were open when the browser ended. */
export interface UnfinishedIngredients {
  readonly ingredient?: UnfinishedForm<UnfinishedIngredient>;
  readonly ownIngredient?: UnfinishedForm<OwnIngredientForm>;
}

type Guards<Form> = { readonly [Name in keyof Form]-?: (value: unknown) => boolean };

/** A field that was emptied holds no number. */
const isNumber = (value: unknown) => typeof value === "number";
const isTextList = (value: unknown) => isListOf(value, isText);
const isLineList = (value: unknown) =>
  isListOf(value, isRecord) && value.every(({ id, size, unit }) => isText(id) && isNumber(size) && isText(unit));

const SHARED_FIELDS = {
  quantity: isNumber,
  minimumStock: isNumber,
  alwaysInStock: isBoolean,
  roundShoppingToPackageSize: isBoolean,
  notes: isText,
  imageUrl: isText,
  quantityText: isText,
  minimumText: isText,
};

const INGREDIENT_FIELDS: Guards<IngredientForm> = {
  ...SHARED_FIELDS,
  scope: isText,
  productName: isText,
  linkedPackageIds: isTextList,
  allocation: isNumber,
  addsNewStock: isBoolean,
  packageSizes: isLineList,
  purchaseRule: isRecord,
  confirmCounted: isBoolean,
  pantryIds: isTextList,
  addedDates: (value) =>
    isRecord(value) && isOptional(value.bestBeforeDate, isText) && isOptional(value.expiryDate, isText),
};

const OWN_FIELDS: Guards<OwnIngredientForm> = {
  ...SHARED_FIELDS,
  minimumStock: (value) => value === undefined || isNumber(value),
  name: isText,
  category: isText,
  subCategory: isText,
  targetPantryProfileIds: isTextList,
  unit: (value) => isOneOf(value, ["g", "ml"]),
  storageLocation: isText,
  lines: isLineList,
};
