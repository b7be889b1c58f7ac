import { createPrefixedId } from "../../base/ids";
import { readProductCatalogue } from "../../products/productCatalogue";
import { writeIngredientPriceLedger } from "../priceLedger";
import { checkPricingProductIdentity } from "./pricedProduct";
import { type PricingImportPreview, pricingDuplicateKey } from "./pricePreview";

/** Records the prices that a preview shows, all of them or none. Those that came in meanwhile are left out. */
export function applyPricingImportRows({ additions }: Pick<PricingImportPreview, "additions">): {
  readonly imported: number;
  readonly duplicatesSkipped: number;
} {
  const products = readProductCatalogue();
  for (const price of additions) {
    const objection = checkPricingProductIdentity(price, products);
    if (objection) {
      throw new Error(`Product price import stopped: ${objection}. Review the spreadsheet preview again.`);
    }
  }
  const recordedAt = new Date().toISOString();
  const added = writeIngredientPriceLedger((prices) => {
    const known = new Set(prices.map(pricingDuplicateKey));
    return additions
      .filter((price) => !known.has(pricingDuplicateKey(price)))
      .map((price) => ({ ...price, id: createPrefixedId("price"), recordedAt }));
  });
  return { imported: added.length, duplicatesSkipped: additions.length - added.length };
}
