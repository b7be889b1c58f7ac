import type { PagePart } from "../../shell/pagePart";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";

/**
 * Purchases of earlier versions. It comes before the pantries, whose upkeep takes what no purchase explains for stock of its
 * own.
 */
export const earlierPart: PagePart = {
  upkeep: [
    { stage: "repair", run: async () => (await import("./takeOver")).takeOverEarlierPurchases() },
    {
      stage: "complete",
      run: async () => {
        const hasPages = getDeviceStore()?.getItem(STORAGE_KEYS.automaticShopping)?.includes("sharedMediaParts");
        if (hasPages) await (await import("./joinPages")).joinPages();
      },
    },
  ],
  backup: () => import("./backup"),
};
