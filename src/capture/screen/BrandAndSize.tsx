import { formatPantryQuantity } from "../../pantry/itemDisplay";
import type { ScanFacts } from "../../products/scans/scanNames";

/** The line below a product's name. */
export function BrandAndSize({ brand, size }: Pick<ScanFacts, "brand" | "size">) {
  const amount = size && formatPantryQuantity(size.quantity, size.unit).text;
  const known = [brand, amount].filter(Boolean);
  return known.length > 0 && <p className="pv-body-muted">{known.join(" · ")}</p>;
}
