import type { LocalRecords } from "../shell/pagePart";
import { readIngredientPriceLedger } from "./priceLedger";

export default function readPriceRecords(): Pick<LocalRecords, "priceHistory" | "pricesUnreadable"> {
  const { value, status } = readIngredientPriceLedger();
  return { priceHistory: value, pricesUnreadable: status === "malformed" };
}
