import { createProductEntry, type ProductEntry } from "../../products/productEntry";
import { findMissingFact, type ProductFacts } from "../../products/productFacts";

/** What the dialog of a scanned package is about now. */
export type ProductStep =
  /** It is filled out: something is missing that nobody reads any more, or somebody wants to change it. */
  | { readonly kind: "form"; readonly entry: ProductEntry }
  /** Something is missing that its barcode or its photos may tell: they are being read. */
  | { readonly kind: "reading" }
  /** All is known that it takes to put it into the pantry. */
  | { readonly kind: "stock" };

export interface ProductView {
  /** What is typed of it here. It stays until it is saved or cancelled. */
  readonly entry: ProductEntry | undefined;
  readonly isReading: boolean;
}

export function findProductStep(facts: ProductFacts, { entry, isReading }: ProductView): ProductStep {
  if (entry) return { kind: "form", entry };
  if (!findMissingFact(facts)) return { kind: "stock" };
  return isReading ? { kind: "reading" } : { kind: "form", entry: createProductEntry(facts) };
}
