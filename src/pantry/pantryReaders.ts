import type { StorageReadResult } from "../storage/storedValues";
import { buildPantryProfileViews, selectLoadedPantryItems, viewStockItems } from "./itemViews";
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
