import { readSettingsRecords } from "../settings/settings";
import type { PantryStockChangeOptions } from "../stock/stockChangePlan";
import { MASTER_PANTRY_ID, MY_PANTRY_ID } from "../storage/keys";
import { readActivePantryId, readPantryItems, readPantryProfiles } from "./pantryReaders";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { commitPantryProfiles } from "./pantryState";

export interface PantryVisibility {
  readonly visiblePantryIds: readonly string[];
  /** Where new stock goes; empty when there is no pantry for it. */
  readonly defaultPantryId: string;
}

interface PantrySettings {
  readonly hiddenPantryIds?: readonly string[];
  readonly defaultStockPantryId?: string;
}

/** Which pantries are shown, and which takes new stock. At least one stays visible, whatever was hidden. */
export function resolvePantryVisibility(
  profiles: readonly Pick<PantryProfile, "id">[],
  { hiddenPantryIds = [], defaultStockPantryId = "" }: PantrySettings,
): PantryVisibility {
  const ids = profiles.map(({ id }) => id).filter((id) => id !== MASTER_PANTRY_ID);
  const shown = ids.filter((id) => !hiddenPantryIds.includes(id));
  const spare = ids.includes(MY_PANTRY_ID) ? [MY_PANTRY_ID] : ids.slice(0, 1);
  const visiblePantryIds = shown.length > 0 ? shown : spare;
  const preferred = [defaultStockPantryId, MY_PANTRY_ID].find((id) => visiblePantryIds.includes(id));
  return { visiblePantryIds, defaultPantryId: preferred ?? visiblePantryIds[0] ?? "" };
}

export function resolveDefaultStockPantryId(profiles: readonly Pick<PantryProfile, "id">[]): string {
  return resolvePantryVisibility(profiles, readSettingsRecords().merged).defaultPantryId;
}

/** Where a change of pantry items is written: the household's pantries, or nowhere while they can't be read. */
export type PantryWriteTarget =
  | {
      readonly kind: "profile";
      readonly profileId: string;
      readonly items: readonly PantryItem[];
      readonly profiles: readonly PantryProfile[];
      readonly activePantryId: string;
    }
  | { readonly kind: "none"; readonly items: readonly [] };

export function resolveFrameworkPantryWriteTarget(): PantryWriteTarget {
  const { value: profiles, status } = readPantryProfiles();
  if (status === "malformed") return { kind: "none", items: [] };
  const activePantryId = readActivePantryId().value;
  return { kind: "profile", profileId: activePantryId, items: readPantryItems().value, profiles, activePantryId };
}

export function writeFrameworkPantryTarget(
  target: PantryWriteTarget,
  items: readonly PantryItem[],
  options?: PantryStockChangeOptions,
): readonly PantryItem[] {
  if (target.kind === "profile") commitPantryProfiles(target.profiles, items, options);
  return items;
}
