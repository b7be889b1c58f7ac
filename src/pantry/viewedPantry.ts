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

/** The ingredients that Pantry opens with: those of the pantry that it shows until its user chooses another. */
export function selectOpeningItems(
  loadedItems: readonly PantryItem[],
  pantries: readonly PantryProfile[],
  loadedIds: readonly string[],
  visibleIds: readonly string[],
): readonly PantryItem[] {
  const pantryIds = pantries.map(({ id }) => id);
  const openingId = resolveViewedPantryId(pantryIds, loadedIds, visibleIds, null);
  // The catalogue's own shows whatever is loaded with it.
  if (openingId === MASTER_PANTRY_ID) return loadedItems;
  return pantries.find(({ id }) => id === openingId)?.items ?? [];
}
