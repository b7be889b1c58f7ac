import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import type { PantryStockChangeOptions } from "../stock/stockChangePlan";
import { MY_PANTRY_ID } from "../storage/keys";
import { getCatalogueItems } from "./catalogueItems";
import { viewPantryItem } from "./itemViews";
import { placeNewStock } from "./newStock";
import { isMasterPantryProfile } from "./pantryNames";
import { readActivePantryId, readPantryProfiles } from "./pantryReaders";
import type { PantryItem } from "./pantryRecords";
import { editPantryProfiles, updatePantryState } from "./pantryState";
import { withStock } from "./stateChanges";
import { applyPantryStockUpdate, type PantryStockPatch } from "./stockUpdate";

/** Saves what was changed of an ingredient and returns it as stored; nothing for an unknown id. */
export function savePantryItemStock(ingredientId: string, patch: PantryStockPatch): PantryItem | undefined {
  return changeItem(ingredientId, (item) => applyPantryStockUpdate(item, patch), {
    kind: "manual-set",
    note: "Current stock saved from an ingredient card or Pantry editor.",
  });
}

export function updatePantryItemStock(ingredientId: string, patch: PantryStockPatch): PantryItem[] {
  const item = savePantryItemStock(ingredientId, patch);
  return item ? [item] : [];
}

/** Adds an amount to an ingredient's stock, or takes it. Stock never falls below nothing. */
export function adjustPantryItemStock(
  ingredientId: string,
  amount: number,
  options: PantryStockChangeOptions = {
    kind: "manual-adjustment",
    note: "Stock adjusted from Pantry package controls.",
  },
): PantryItem[] {
  if (amount === 0 || !Number.isFinite(amount)) return [];
  const state = updatePantryState((current) => {
    const item = viewPantryItem(current, ingredientId);
    if (!item) return current;
    const changed = withStock(current, [applyPantryStockUpdate(item, { quantity: item.quantity + amount })]);
    return item.quantity === 0 && amount > 0 ? placeNewStock(changed, [ingredientId]) : changed;
  }, options);
  const adjusted = viewPantryItem(state, ingredientId);
  return adjusted ? [adjusted] : [];
}

/** Changes one ingredient as it stands when it is written, so that stock from elsewhere is never set back. */
function changeItem(
  ingredientId: string,
  change: (item: PantryItem) => PantryItem,
  options: PantryStockChangeOptions,
): PantryItem | undefined {
  const state = updatePantryState((current) => {
    const item = viewPantryItem(current, ingredientId);
    return item ? withStock(current, [change(item)]) : current;
  }, options);
  return viewPantryItem(state, ingredientId) ?? undefined;
}

export interface PantryAvailabilityChange {
  readonly item: PantryItem;
  readonly availableInPantry: boolean;
}

/** Puts ingredients into pantries or takes them out, and returns what was touched, one for each pantry. */
export function updatePantryIngredientAvailabilityBatch(
  changes: readonly PantryAvailabilityChange[],
  targetPantryIds: readonly string[] = [],
): PantryItem[] {
  const wanted = new Map(changes.filter(({ item }) => item.id !== "").map((change) => [change.item.id, change]));
  const targets = new Set(targetPantryIds.length > 0 ? targetPantryIds : [readActivePantryId().value]);
  const updatedAt = new Date().toISOString();
  return editPantryProfiles((profiles) => {
    const touched: PantryItem[] = [];
    const changed = profiles.map((profile) => {
      if (!targets.has(profile.id) || isMasterPantryProfile(profile)) return profile;
      const items = new Map(profile.items.map((item) => [item.id, item]));
      const own = [...wanted.values()].flatMap(({ item, availableInPantry }) => {
        const before = items.get(item.id) ?? (availableInPantry ? { ...item, quantity: 0 } : undefined);
        return before ? { ...before, availableInPantry, updatedAt } : [];
      });
      if (own.length === 0) return profile;
      touched.push(...own);
      for (const item of own) items.set(item.id, item);
      return { ...profile, items: [...items.values()], updatedAt };
    });
    return { answer: touched, profiles: touched.length > 0 ? changed : profiles };
  }).answer;
}

/** Puts one ingredient into the pantries named, else into the active one, else into the household's own. */
export function activateExistingPantryIngredient(
  ingredientId: string,
  targetPantryIds: readonly string[] = [],
  given?: PantryItem,
): { readonly item?: PantryItem; readonly updatedItems: readonly PantryItem[] } {
  const template = getCatalogueItems().get(resolveConnectedMilIngredientId(ingredientId));
  const found = given?.id === ingredientId ? given : template;
  if (!found) return { updatedItems: [] };
  const item = { ...found, quantity: 0, availableInPantry: true, updatedAt: new Date().toISOString() };
  const writable = readPantryProfiles()
    .value.filter((profile) => !isMasterPantryProfile(profile))
    .map(({ id }) => id);
  const asked = targetPantryIds.length > 0 ? targetPantryIds : [readActivePantryId().value];
  const targets = asked.filter((id) => writable.includes(id));
  const updatedItems = updatePantryIngredientAvailabilityBatch(
    [{ item, availableInPantry: true }],
    targets.length > 0 ? targets : [MY_PANTRY_ID],
  );
  return { item, updatedItems };
}
