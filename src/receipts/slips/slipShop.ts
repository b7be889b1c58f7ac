import { readSavedShops } from "../../shopping/savedShops";
import type { ShoppingTrip } from "../../shopping/tripRecords";
import { namesShop } from "../text/slipHeading";

/**
 * Where a slip is from, as the household calls it: "TESCO EXPRESS CORK" is its Tesco. What is printed counts, since the shop
 * that was chosen may be that of last week.
 */
export function findShopOfSlip(printed: string | undefined, chosen: string | undefined): string | undefined {
  if (!printed) return chosen;
  const known = [chosen, ...readSavedShops().value.map(({ name }) => name)];
  return known.find((name) => name && namesShop(printed, name)) ?? printed;
}

/** A purchase as one of this shop. */
export function withShopOfSlip(purchase: ShoppingTrip, shopName: string | undefined): ShoppingTrip {
  const isSame = (name: string | undefined) => name?.trim().toLowerCase() === shopName?.trim().toLowerCase();
  if (!shopName) return purchase;
  if (isSame(purchase.shopName)) return { ...purchase, shopName };
  const { shopId: _other, ...elsewhere } = purchase;
  const saved = readSavedShops().value.find(({ name }) => isSame(name));
  return { ...elsewhere, shopName, ...(saved && { shopId: saved.id }) };
}
