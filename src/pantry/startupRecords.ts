import type { LocalRecords } from "../shell/pagePart";
import { buildPantryProfileViews, selectLoadedPantryItems, viewStockItems } from "./itemViews";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { readPantryState } from "./pantryState";

declare module "../shell/pagePart" {
  interface LocalRecords {
    /** The ingredients of the loaded pantries. */
    readonly pantryItems: readonly PantryItem[];
    readonly pantryProfiles: readonly PantryProfile[];
    readonly activePantryId: string;
    /** Every ingredient that the household has stocked, edited or added, whatever pantry holds it. */
    readonly stockedIngredients: readonly PantryItem[];
  }
}

/** The pantries as the page first shows them. Where nothing can be read, these are the two built-in ones. */
export default function readStartupPantryData(): Pick<
  LocalRecords,
  "pantryItems" | "pantryProfiles" | "activePantryId" | "stockedIngredients"
> {
  const { value } = readPantryState();
  return {
    pantryItems: selectLoadedPantryItems(value),
    pantryProfiles: buildPantryProfileViews(value),
    activePantryId: value.activePantryId,
    stockedIngredients: viewStockItems(value),
  };
}
