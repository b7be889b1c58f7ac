import type { PantryItem, PantryProfile } from "../pantry/pantryRecords";
import { isPantryItemAvailable } from "../pantry/stockLevel";
import type { FrameworkSettings } from "../settings/settings";
import { MASTER_PANTRY_ID, MY_PANTRY_ID } from "../storage/keys";

type CostingSettings = Pick<FrameworkSettings, "costingEnabled" | "costingPantryIds">;

/** The pantries whose ingredients are costed: none while costing is off. */
export function listCostingPantryIds(settings: CostingSettings, pantries: readonly PantryProfile[]): readonly string[] {
  if (!settings.costingEnabled) return [];
  const known = keepKnown(settings.costingPantryIds, pantries);
  return known.length > 0 ? known : listDefaultPantryIds(pantries);
}

function keepKnown(ids: readonly string[], pantries: readonly PantryProfile[]): readonly string[] {
  return [...new Set(ids)].filter((id) => pantries.some((pantry) => pantry.id === id));
}

function listDefaultPantryIds(pantries: readonly PantryProfile[]): readonly string[] {
  const pantry =
    pantries.find(({ id }) => id === MY_PANTRY_ID) ?? pantries.find(({ id }) => id !== MASTER_PANTRY_ID) ?? pantries[0];
  return pantry ? [pantry.id] : [];
}

/** The ingredients of these pantries, each once. */
export function listCostingItems(
  pantries: readonly PantryProfile[],
  costingPantryIds: readonly string[],
): PantryItem[] {
  const items = new Map<string, PantryItem>();
  for (const item of pantries.filter(({ id }) => costingPantryIds.includes(id)).flatMap((pantry) => pantry.items)) {
    if (isPantryItemAvailable(item) && !items.has(item.id)) items.set(item.id, item);
  }
  return [...items.values()];
}

// What a change of costing makes of the settings. Switching it off keeps the pantries that were chosen.

export function switchCosting(
  enabled: boolean,
  { costingPantryIds }: CostingSettings,
  pantries: readonly PantryProfile[],
): CostingSettings {
  const known = keepKnown(costingPantryIds, pantries);
  const chosen = enabled && known.length === 0 ? listDefaultPantryIds(pantries) : known;
  return { costingEnabled: enabled && chosen.length > 0, costingPantryIds: [...chosen] };
}

export function chooseCostingPantries(ids: readonly string[], pantries: readonly PantryProfile[]): CostingSettings {
  const chosen = keepKnown(ids, pantries);
  return { costingEnabled: chosen.length > 0, costingPantryIds: [...chosen] };
}

export function includeCostingPantry(
  pantryId: string,
  included: boolean,
  settings: CostingSettings,
  pantries: readonly PantryProfile[],
): CostingSettings {
  const others = listCostingPantryIds(settings, pantries).filter((id) => id !== pantryId);
  return chooseCostingPantries(included ? [...others, pantryId] : others, pantries);
}
