import type { PagePart } from "../../shell/pagePart";

/**
 * Purchases of earlier versions. It comes before the pantries, whose upkeep takes what no purchase explains for stock of its
 * own.
 */
export const earlierPart: PagePart = {
  upkeep: [{ stage: "repair", run: async () => (await import("./takeOver")).takeOverEarlierPurchases() }],
  backup: () => import("./backup"),
};
