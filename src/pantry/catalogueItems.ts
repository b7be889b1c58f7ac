import { lazy } from "../base/lazy";
import { UNKNOWN_TIME } from "../base/unknownTime";
import { createZeroQuantityConnectedMilPantryCatalog } from "../catalogue/display/templates";
import type { PantryItem } from "./pantryRecords";

/** Every catalogue ingredient as an empty pantry item, made once. The fixed time lets everyone share them. */
export const getCatalogueItems: () => ReadonlyMap<string, PantryItem> = lazy(
  () => new Map(createZeroQuantityConnectedMilPantryCatalog(UNKNOWN_TIME).map((item) => [item.id, item])),
);

export function isBuiltInIngredient(id: string): boolean {
  return getCatalogueItems().has(id);
}
