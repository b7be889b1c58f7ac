import type { StorageReadResult } from "../storage/storedValues";
import { buildPantryProfileViews, selectLoadedPantryItems, viewStockItems } from "./itemViews";
import { getPantryProfileDisplayName, isMasterPantryProfile } from "./pantryNames";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { readPantryState } from "./pantryState";

// Until something is saved, the kitchen has its two built-in pantries: only an unreadable document shows none.

export function readPantryProfiles(): StorageReadResult<readonly PantryProfile[]> {
  const read = readPantryState();
  return { ...read, value: read.status === "malformed" ? [] : buildPantryProfileViews(read.value) };
}

export function readActivePantryId(): StorageReadResult<string> {
  const read = readPantryState();
  return { ...read, value: read.status === "malformed" ? "" : read.value.activePantryId };
}

/** The pantries that food can be put into, each with the name it is shown by. Master isn't one: it shows everything. */
export function listPantryChoices(): readonly (readonly [id: string, name: string])[] {
  return readPantryProfiles()
    .value.filter((pantry) => !isMasterPantryProfile(pantry))
    .map((pantry) => [pantry.id, getPantryProfileDisplayName(pantry)] as const);
}

/** The ingredients of the loaded pantries. */
export function readPantryItems(): StorageReadResult<readonly PantryItem[]> {
  const read = readPantryState();
  return { ...read, value: read.status === "malformed" ? [] : selectLoadedPantryItems(read.value) };
}

/** Every stocked ingredient, whatever pantry holds it. */
export function readCanonicalPantryStockItems(): readonly PantryItem[] {
  const read = readPantryState();
  return read.status === "malformed" ? [] : viewStockItems(read.value);
}
