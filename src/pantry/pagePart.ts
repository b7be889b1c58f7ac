import type { PagePart } from "../shell/pagePart";
import { STORAGE_KEYS } from "../storage/keys";

export const pantryPart: PagePart = {
  records: [
    {
      empty: { pantryItems: [], pantryProfiles: [], activePantryId: "" },
      keys: [STORAGE_KEYS.pantryState, STORAGE_KEYS.pantryStockLedger],
      // The catalogue comes with them, and the first screen takes input without it.
      when: "idle",
      load: () => import("./startupRecords"),
    },
  ],
};
