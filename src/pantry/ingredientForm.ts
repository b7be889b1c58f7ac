import { createPrefixedId } from "../base/ids";
import type { PurchaseMethod, PurchaseRule } from "../catalogue/catalogueRecords";
import { normalizePurchaseRule, resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { filterPackageSizesForUnit } from "../catalogue/purchase/stockUnits";
import { convertRecipeQuantityToPantryStockUnit } from "../catalogue/units/pantryQuantity";
import { guessIngredientSource } from "../products/productGroups";
import { isPantryItemAlwaysInStock } from "./alwaysInStock";
import type { CustomPantryItemInput } from "./customIngredients";
import { resolvePantryItemUnit } from "./itemDisplay";
import { resolveMinimumStock } from "./minimumStock";
import type { PantryItem } from "./pantryRecords";
import {
  findChosenProduct,
  findProductKind,
  findProductRefusal,
  NO_PRODUCT,
  type ProductFields,
  type StockScope,
  sumHeldStock,
} from "./productForm";
import type { IngredientStockSaveRequest, ProductStockSnapshot } from "./stockEditing";

/** Everything the editor of an ingredient lets its user change. */
export interface IngredientForm extends ProductFields {
  readonly minimumStock: number;
  readonly alwaysInStock: boolean;
  readonly packageSizes: readonly PackageLine[];
  readonly purchaseRule: PurchaseRule;
  readonly roundShoppingToPackageSize: boolean;
  readonly notes: string;
  readonly imageUrl: string;
  /** The user has counted what there is: earlier use that found no stock is settled. */
  readonly confirmCounted: boolean;
}

/** One package size while it is edited. */
export interface PackageLine {
  readonly id: string;
  readonly size: number;
  readonly unit: string;
  readonly label: string;
  readonly active: boolean;
}

export function createPackageLine(unit: string, label = ""): PackageLine {
  return { id: createPrefixedId("package"), size: 0, unit, label, active: true };
}

/** The form of an ingredient as it stands, with what the user has typed elsewhere already. */
export function createIngredientForm(
  { ingredient, totalQuantity }: ProductStockSnapshot,
  typed: Partial<IngredientForm> = {},
): IngredientForm {
  return {
    ...NO_PRODUCT,
    scope: "total",
    quantity: totalQuantity,
    minimumStock: resolveMinimumStock(ingredient),
    alwaysInStock: isPantryItemAlwaysInStock(ingredient),
    packageSizes: ingredient.packageSizes?.length
      ? ingredient.packageSizes
      : [createPackageLine(ingredient.defaultPurchaseUnit || resolvePantryItemUnit(ingredient))],
    purchaseRule: resolvePurchaseRule(ingredient),
    roundShoppingToPackageSize: ingredient.roundShoppingToPackageSize ?? true,
    notes: ingredient.notes,
    imageUrl: ingredient.imageUrl ?? "",
    confirmCounted: false,
    ...typed,
  };
}

export function chooseStockScope(form: IngredientForm, scope: StockScope, stock: ProductStockSnapshot): IngredientForm {
  const { ingredient, totalQuantity, unassignedQuantity } = stock;
  const chosen = { ...form, ...NO_PRODUCT, scope, confirmCounted: false };
  if (findProductKind(chosen, stock)) return { ...chosen, ...readProductDetails(chosen, stock) };
  const quantity = scope === "total" ? totalQuantity : unassignedQuantity;
  if (!findProductKind(form, stock)) return { ...chosen, quantity };
  // What was typed of a product is none of the ingredient's.
  const { packageSizes, purchaseRule, roundShoppingToPackageSize, notes } = createIngredientForm(stock);
  return { ...chosen, quantity, packageSizes, purchaseRule, roundShoppingToPackageSize, notes };

  function readProductDetails(of: Pick<ProductFields, "scope">, from: ProductStockSnapshot): Partial<IngredientForm> {
    const product = findChosenProduct(of, from);
    const unit = resolvePantryItemUnit(ingredient);
    return {
      quantity: product?.quantity ?? 0,
      productName: product?.kind === "product" ? product.name : "",
      linkedPackageIds: product?.profileIds ?? [],
      packageSizes: product?.packageSizes.length ? product.packageSizes : [createPackageLine(unit)],
      purchaseRule: normalizePurchaseRule(product?.purchaseRule, ingredient.defaultPurchaseUnit || unit),
      roundShoppingToPackageSize: product?.roundShoppingToPackageSize ?? true,
      notes: product?.notes ?? "",
    };
  }
}

/** Only what is sold in fixed packages can be rounded to them. */
export function choosePurchaseMethod(form: IngredientForm, method: PurchaseMethod): IngredientForm {
  return {
    ...form,
    purchaseRule: { ...form.purchaseRule, method },
    roundShoppingToPackageSize: method === "fixed-package",
  };
}

/** What the ingredient's stock comes to once the form is saved. */
export function totalAfterSave(form: IngredientForm, stock: ProductStockSnapshot): number {
  if (form.scope === "total") return form.quantity;
  const held = findProductKind(form, stock) ? sumHeldStock(form, stock) : stock.unassignedQuantity;
  return stock.totalQuantity - held + form.quantity - form.allocation;
}

/** The save that a form asks for. Throws what its user still has to say. `seen` is the stock as the user saw it when the editor was opened. */
export function toStockSave(form: IngredientForm, seen: ProductStockSnapshot): IngredientStockSaveRequest {
  const { ingredient, ingredientId, totalQuantity, unassignedQuantity, expectedMetadata } = seen;
  const isTotal = form.scope === "total";
  const refusal = findProductRefusal(form, seen);
  if (refusal) throw new Error(refusal);
  const kind = findProductKind(form, seen);
  const product = findChosenProduct(form, seen);
  const productId = product?.productId ?? null;
  const packageSizes = form.packageSizes.filter(({ size, unit }) => size > 0 && unit !== "");
  const purchaseRule = normalizePurchaseRule(form.purchaseRule, ingredient.defaultPurchaseUnit || ingredient.unit);
  const { roundShoppingToPackageSize, notes } = form;
  const ofStock = isTotal ? totalQuantity : unassignedQuantity;
  return {
    ingredientId,
    productId,
    productDraft: kind && {
      kind,
      groupId: product?.groupId,
      productName: form.productName,
      ingredientId,
      ingredientName: ingredient.name,
      ingredientSource: guessIngredientSource(ingredientId),
      profileIds: form.linkedPackageIds,
      packageSizes,
      purchaseRule,
      roundShoppingToPackageSize,
      notes,
    },
    allocationFromUnassigned: form.allocation,
    stockScope: isTotal ? "total" : undefined,
    quantity: form.quantity,
    ingredientUpdate: {
      minimumStock: form.minimumStock,
      alwaysInStock: form.alwaysInStock,
      packageSizes,
      purchaseRule,
      roundShoppingToPackageSize,
      notes,
      imageUrl: form.imageUrl,
    },
    expectedStock: {
      totalQuantity,
      unassignedQuantity,
      productId,
      quantity: kind ? (product?.quantity ?? 0) : ofStock,
    },
    expectedMetadata,
    resolveUnassignedShortfall: !isTotal && form.confirmCounted,
  };
}

/** What was typed of an ingredient before it turned out to be one of the catalogue's, in that ingredient's own unit. */
export function readTypedStock(input: CustomPantryItemInput, item: PantryItem): Partial<IngredientForm> {
  const convert = (recipeQuantity = 0) => {
    const { convertedQuantity } = convertRecipeQuantityToPantryStockUnit({
      recipeQuantity,
      recipeUnit: input.unit,
      pantryStockUnit: item.unit,
      ingredientId: item.id,
      ingredientName: item.name,
    });
    return convertedQuantity && Math.round(convertedQuantity);
  };
  const quantity = convert(input.quantity);
  const minimumStock = convert(input.minimumStock);
  const sizes = filterPackageSizesForUnit(input.packageSizes, item.unit);
  return {
    ...(quantity && { quantity }),
    ...(minimumStock && { minimumStock }),
    ...(input.alwaysInStock && { alwaysInStock: true }),
    ...(sizes && { packageSizes: [...(item.packageSizes ?? []), ...sizes] }),
    ...(input.notes && { notes: input.notes }),
  };
}
