import { MASTER_PANTRY_ID } from "../storage/keys";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { isPantryItemAvailable } from "./stockLevel";

/** The pantry that is shown: the one chosen last, else the first loaded one, as far as they may be seen. */
export function resolveViewedPantryId(
  optionIds: readonly string[],
  loadedIds: readonly string[],
  visibleIds: readonly string[],
  chosenId: string | null,
): string {
  const isShown = (id: string) => id === MASTER_PANTRY_ID || (loadedIds.includes(id) && visibleIds.includes(id));
  const wanted = [chosenId ?? "", ...loadedIds].find(isShown);
  return wanted ?? optionIds.find((id) => id === MASTER_PANTRY_ID) ?? optionIds[0] ?? "";
}

/** The pantries that hold an ingredient, without the catalogue's own, which holds them all. */
export function listHoldingPantries<Pantry extends Pick<PantryProfile, "id" | "items">>(
  pantries: readonly Pantry[],
  ingredientId: string,
): Pantry[] {
  return pantries.filter(
    (pantry) =>
      pantry.id !== MASTER_PANTRY_ID &&
      pantry.items.some((item) => item.id === ingredientId && isPantryItemAvailable(item)),
  );
}

/**
 * The loaded ingredients that Pantry opens with. The catalogue's own pantry is usually loaded behind the household's,
 * and its thousands that nobody ever had would drown what has run out.
 */
export function selectOpeningItems(
  loadedItems: readonly PantryItem[],
  pantries: readonly PantryProfile[],
  activePantryId: string,
): readonly PantryItem[] {
  if (activePantryId === MASTER_PANTRY_ID) return loadedItems;
  const own = new Set(
    pantries.flatMap(({ id, items }) => (id === MASTER_PANTRY_ID ? [] : items.map((item) => item.id))),
  );
  return loadedItems.filter(({ id }) => own.has(id));
}
