import { compareCodeUnits } from "../base/order";
import { planDeviceProfileWrites } from "../device/deviceProfile";
import { readProductCatalogue } from "../products/productCatalogue";
import {
  groupIngredientProducts,
  guessIngredientSource,
  listSavedPackages,
  type ProductGroup,
  type ProductSkuRow,
} from "../products/productGroups";
import { roundStockQuantity } from "../stock/lots";
import { formatPantryQuantity } from "./itemDisplay";
import type { PantryItem } from "./pantryRecords";
import type { ProductStockLot } from "./stockPackages";

/** One product of an ingredient with what there is of it. */
export interface ProductStockEntry extends ProductGroup {
  /** What the ledger calls the product. */
  readonly productId: string;
  readonly quantity: number;
}

export interface IngredientProducts {
  readonly products: readonly ProductStockEntry[];
  /** All saved packages of the ingredient, whatever their product. */
  readonly savedPackages: readonly ProductSkuRow[];
  /** Why products can't be shown or changed. The ingredient's own stock can. */
  readonly productsError?: string;
}

export function readIngredientProducts(item: PantryItem, lots: readonly ProductStockLot[]): IngredientProducts {
  try {
    const { value: records, odd, status } = readProductCatalogue();
    if (status === "malformed") return NOT_READ;
    const groups = groupIngredientProducts(records, item.id);
    const known = new Set(groups.map(({ groupId }) => groupId));
    const stocked = new Set(lots.flatMap(({ productId }) => productId ?? []));
    const awaited = [...stocked].filter((id) => !known.has(id)).map((id) => createAwaitedProduct(item, id));
    const all = [...groups, ...awaited];
    // Details that can't be read don't arrive, nor does anything where there is no household: nobody has to wait for them.
    const isLost = () => odd.length > 0 || !planDeviceProfileWrites().profile.linkedHouseholdId;
    if (all.some(({ pendingDefinition }) => pendingDefinition) && isLost()) return NOT_READ;
    return {
      products: all.map((group) => ({
        ...group,
        productId: group.groupId,
        quantity: sumLots(lots, ({ productId }) => productId === group.groupId),
      })),
      savedPackages: listSavedPackages(records, item.id),
    };
  } catch {
    return NOT_READ;
  }
}

/** A saved package as people tell it from others: "Golden Fields · 500 g bag". */
export function describeSavedPackage({ label, packageQuantity, packageUnit = "", packageLabel = "" }: ProductSkuRow) {
  const size = packageQuantity ? formatPantryQuantity(packageQuantity, packageUnit).text : "";
  return [label, `${size} ${packageLabel}`.trim()].filter(Boolean).join(" · ");
}

export function sumLots(lots: readonly ProductStockLot[], isCounted: (lot: ProductStockLot) => boolean): number {
  return roundStockQuantity(lots.filter(isCounted).reduce((sum, { quantity }) => sum + quantity, 0));
}

/** What a save of a product depends on, whatever the order in which its records have come. Stock is no part of it. */
export function listProductDetails({ products }: IngredientProducts) {
  return products
    .filter(({ name, pendingDefinition }) => !pendingDefinition || name !== AWAITED)
    .toSorted((a, b) => compareCodeUnits(a.groupId, b.groupId))
    .map(({ quantity: _quantity, ...details }) => ({
      ...details,
      profileIds: details.profileIds.toSorted(compareCodeUnits),
      skus: details.skus.toSorted((a, b) => compareCodeUnits(a.id, b.id)),
    }));
}

const NOT_READ: IngredientProducts = {
  products: [],
  savedPackages: [],
  productsError:
    "Saved products could not be read, so brands can't be changed here. Total and unassigned stock still can.",
};
const AWAITED = "Product details syncing";

function createAwaitedProduct({ id, name }: PantryItem, groupId: string): ProductGroup {
  return {
    groupId,
    ingredientId: id,
    ingredientName: name,
    ingredientSource: guessIngredientSource(id),
    name: AWAITED,
    kind: "product",
    packageSizes: [],
    notes: "",
    profileIds: [],
    skus: [],
    pendingDefinition: true,
  };
}
