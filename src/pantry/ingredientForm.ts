import { createPrefixedId } from "../base/ids";
import type { PurchaseMethod, PurchaseRule } from "../catalogue/catalogueRecords";
import { normalizePurchaseRule, resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { filterPackageSizesForUnit } from "../catalogue/purchase/stockUnits";
import { convertRecipeQuantityToPantryStockUnit } from "../catalogue/units/pantryQuantity";
import { isPantryItemAlwaysInStock } from "./alwaysInStock";
import type { CustomPantryItemInput } from "./customIngredients";
import { resolvePantryItemUnit } from "./itemDisplay";
import { resolveMinimumStock } from "./minimumStock";
import type { PantryItem } from "./pantryRecords";
import type { IngredientStockSaveRequest, ProductStockSnapshot } from "./stockEditing";

/** Everything the editor of an ingredient lets its user change. */
export interface IngredientForm {
  readonly scope: StockScope;
  readonly quantity: number;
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

/** All stock of the ingredient, or what belongs to no known product. */
export type StockScope = "total" | "unassigned";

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

export function chooseStockScope(
  form: IngredientForm,
  scope: StockScope,
  { totalQuantity, unassignedQuantity }: ProductStockSnapshot,
): IngredientForm {
  return { ...form, scope, quantity: scope === "total" ? totalQuantity : unassignedQuantity, confirmCounted: false };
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
  return form.scope === "total" ? form.quantity : stock.totalQuantity - stock.unassignedQuantity + form.quantity;
}

/** The save that a form asks for. `seen` is the stock as the user saw it when the editor was opened. */
export function toStockSave(form: IngredientForm, seen: ProductStockSnapshot): IngredientStockSaveRequest {
  const { ingredient, ingredientId, totalQuantity, unassignedQuantity, expectedMetadata } = seen;
  const isTotal = form.scope === "total";
  return {
    ingredientId,
    stockScope: isTotal ? "total" : undefined,
    quantity: form.quantity,
    ingredientUpdate: {
      minimumStock: form.minimumStock,
      alwaysInStock: form.alwaysInStock,
      packageSizes: form.packageSizes.filter(({ size, unit }) => size > 0 && unit !== ""),
      purchaseRule: normalizePurchaseRule(form.purchaseRule, ingredient.defaultPurchaseUnit || ingredient.unit),
      roundShoppingToPackageSize: form.roundShoppingToPackageSize,
      notes: form.notes,
      imageUrl: form.imageUrl,
    },
    expectedStock: {
      totalQuantity,
      unassignedQuantity,
      productId: null,
      quantity: isTotal ? totalQuantity : unassignedQuantity,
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
