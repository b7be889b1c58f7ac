import type { PackageSize } from "../catalogue/catalogueRecords";
import { resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import type { PantryItem } from "../pantry/pantryRecords";
import type { IngredientPriceProfiles } from "../prices/priceProfiles";
import type { PriceLedgerEntry } from "../prices/priceRecords";
import { recommendPackagePurchase } from "./packagePurchase";
import { applyShoppingPurchaseGuidance } from "./purchaseGuidance";
import { findShoppedItem, isSameUnitText } from "./shoppedItem";
import { shoppingItemSources } from "./shoppingNeeds";
import type { ShoppingListItem } from "./shoppingRecords";

interface KnownPurchases {
  readonly pantryItems: readonly PantryItem[];
  readonly profiles: IngredientPriceProfiles;
  readonly ledgerEntries: ReadonlyMap<string, PriceLedgerEntry>;
}

/**
 * The row in the packages of the product that the household bought last, in place of what the catalogue advises. What
 * somebody chose for the row stays. Nothing of it is stored: it goes with the price.
 */
export function applyConfirmedPurchasePackage(
  row: ShoppingListItem,
  { pantryItems, profiles, ledgerEntries }: KnownPurchases,
): ShoppingListItem {
  const item = findShoppedItem(row, pantryItems);
  const paid = item && ledgerEntries.get(profiles.get(item.id)?.priceLedgerEntryId ?? "");
  if (!paid || !isBoughtInPackages(row, item)) return row;
  const { id, packageCount = 0, packageQuantity = 0, packageUnit = "", packageLabel = "" } = paid;
  const isProduct = Boolean(paid.productGroupId || paid.productProfileId || paid.barcode);
  if (!isProduct || !(packageCount > 0) || !(packageQuantity > 0) || packageUnit.trim() === "") return row;
  if (hasCustomShoppingPurchase(row, pantryItems)) return row;
  const size = { id, size: packageQuantity, unit: packageUnit.trim(), label: packageLabel, active: true };
  const [only, ...others] =
    recommendPackagePurchase(row.quantity, row.unit, [size as PackageSize], item.name)?.items ?? [];
  if (!only || others.length > 0) return row;
  return {
    ...row,
    packageCount: only.count,
    packageSize: only.size,
    packageUnit: only.unit,
    packageLabel: only.label,
    buyQuantity: only.count * only.size,
    buyUnit: only.unit,
    isPackageRounded: true,
    purchaseMethod: "fixed-package",
  };
}

function isBoughtInPackages(row: ShoppingListItem, item: PantryItem): boolean {
  const { inventoryClass = "food", purchaseMethod = "fixed-package", planningSources = [] } = row;
  return (
    !row.capture &&
    inventoryClass === "food" &&
    purchaseMethod === "fixed-package" &&
    !row.shoppingPracticalLabel?.trim() &&
    (shoppingItemSources(row).length > 0 || planningSources.length > 0) &&
    row.quantity > 0 &&
    row.unit.trim() !== "" &&
    item.roundShoppingToPackageSize !== false &&
    resolvePurchaseRule(item).method === "fixed-package"
  );
}

/** Whether the row asks for other packages than the guidance by itself would: then somebody chose them. */
function hasCustomShoppingPurchase(row: ShoppingListItem, pantryItems: readonly PantryItem[]): boolean {
  const advised = applyShoppingPurchaseGuidance(row, pantryItems);
  const isSameAmount = (own: number | undefined, usual: number | undefined) =>
    own === undefined || Math.abs(own - (usual ?? Number.NaN)) < 1e-6;
  const isSameUnit = (own: string | undefined, usual = "") => !own || isSameUnitText(own, usual);
  return !(
    isSameAmount(row.packageCount, advised.packageCount) &&
    isSameAmount(row.packageSize, advised.packageSize) &&
    isSameAmount(row.buyQuantity, advised.buyQuantity) &&
    isSameUnit(row.packageUnit, advised.packageUnit) &&
    isSameUnit(row.buyUnit, advised.buyUnit)
  );
}
