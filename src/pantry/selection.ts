import { compareNames } from "../base/order";
import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import { listDisplayCategories } from "../catalogue/display/categories";
import { isCustomPantryIngredient } from "../catalogue/display/templates";
import { MASTER_PANTRY_ID, MY_PANTRY_ID } from "../storage/keys";
import { isBuiltInIngredient } from "./catalogueItems";
import { mergeCatalogueWithPantryItems } from "./itemDisplay";
import { getPantryProfileDisplayName, isMasterPantryProfile, isPermanentPantryProfile } from "./pantryNames";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { isPantryItemAvailable } from "./stockLevel";

/** A pantry that can be loaded, as screens list it. */
export interface PantryLoadOption {
  readonly id: string;
  readonly name: string;
  readonly canDelete: boolean;
  readonly items: readonly PantryItem[];
}

/** One item for each id, the newest where several are dated. */
function mergePantryItemsByNewest(items: readonly PantryItem[]): PantryItem[] {
  const newest = new Map<string, PantryItem>();
  for (const item of items) {
    const known = newest.get(item.id);
    if (!known || (known.updatedAt && item.updatedAt > known.updatedAt)) newest.set(item.id, item);
  }
  return [...newest.values()];
}

/** The pantries to load: the catalogue's first, then the household's own, then places, then the others by name. */
export function buildPantryLoadOptions(
  profiles: readonly PantryProfile[],
  pantryItems: readonly PantryItem[],
  stockItems: readonly PantryItem[] = pantryItems,
): PantryLoadOption[] {
  if (profiles.length === 0) {
    return [{ id: "current-pantry", name: "Current Pantry", canDelete: false, items: pantryItems }];
  }
  const householdAdded = stockItems.filter(isHouseholdAddedPantryIngredient);
  return profiles
    .map((profile) => ({
      id: profile.id,
      name: getPantryProfileDisplayName(profile),
      canDelete: !isPermanentPantryProfile(profile),
      items: isMasterPantryProfile(profile)
        ? mergePantryItemsByNewest([...profile.items, ...householdAdded])
        : profile.items,
    }))
    .sort((a, b) => rankOption(a) - rankOption(b) || compareNames(a.name, b.name));
}

function rankOption({ id, canDelete }: PantryLoadOption): number {
  if (id === MASTER_PANTRY_ID) return 0;
  if (id === MY_PANTRY_ID) return 1;
  return canDelete ? 3 : 2;
}

export function countPantryLoadOptionItems({ items }: PantryLoadOption): number {
  return new Set(items.filter(isPantryItemAvailable).map(({ id }) => id)).size;
}

function getSelectedPantryLoadOptions(
  options: readonly PantryLoadOption[],
  selectedIds: readonly string[],
): PantryLoadOption[] {
  return options.filter(({ id }) => selectedIds.includes(id));
}

/**
 * The selection without pantries that are gone, else the saved one, else the fallback. An intact selection comes back
 * as the same list, so that nobody saves it again.
 */
export function reconcilePantrySelection(
  selectedIds: readonly string[],
  existingIds: readonly string[],
  savedIds: readonly string[],
  fallbackId: string,
): readonly string[] {
  const keepExisting = (ids: readonly string[]) => [...new Set(ids)].filter((id) => existingIds.includes(id));
  const selected = keepExisting(selectedIds);
  if (selected.length > 0) return selected.length === selectedIds.length ? selectedIds : selected;
  const saved = keepExisting(savedIds);
  return saved.length > 0 ? saved : keepExisting([fallbackId]);
}

/** The ingredients of the selected pantries, each once; the fallback when none is selected. */
export function buildLoadedPantryItems(
  options: readonly PantryLoadOption[],
  selectedIds: readonly string[],
  fallbackItems: readonly PantryItem[],
): readonly PantryItem[] {
  const selected = getSelectedPantryLoadOptions(options, selectedIds);
  if (selected.length === 0) return fallbackItems;
  return selected.length === 1 ? selected[0]!.items : mergePantryItemsByNewest(selected.flatMap(({ items }) => items));
}

function selectedPantriesIncludeMaster(options: readonly PantryLoadOption[], selectedIds: readonly string[]): boolean {
  return getSelectedPantryLoadOptions(options, selectedIds).some(isMasterPantryProfile);
}

/** What a selection shows: with the catalogue's own pantry every ingredient there is, in stock or not. */
export function buildPantryDisplaySourceItems(
  options: readonly PantryLoadOption[],
  selectedIds: readonly string[],
  fallbackItems: readonly PantryItem[],
): readonly PantryItem[] {
  const items = buildLoadedPantryItems(options, selectedIds, fallbackItems);
  return selectedPantriesIncludeMaster(options, selectedIds) ? mergeCatalogueWithPantryItems(items) : items;
}

/** The members of a pantry with their real stock: the pantry decides only whether it holds them, and since when. */
export function applyRealStockToPantryMembershipItems(
  members: readonly PantryItem[],
  stockById: ReadonlyMap<string, PantryItem>,
): PantryItem[] {
  return members.map((member) => {
    const stock = stockById.get(member.id);
    if (!stock) return member;
    return {
      ...stock,
      availableInPantry: member.availableInPantry,
      createdAt: member.createdAt || stock.createdAt,
      updatedAt: member.updatedAt || stock.updatedAt,
    };
  });
}

/** What a pantry's chip offers while ingredients are organised. */
export function getPantryQuickViewMode(
  pantryId: string,
  viewedPantryId: string,
  destinationPantryId: string,
): "remove" | "view" | "add" | "neutral" {
  if (pantryId === viewedPantryId) return pantryId === destinationPantryId ? "remove" : "view";
  return pantryId === destinationPantryId ? "add" : "neutral";
}

/** What an ingredient's card offers while ingredients are organised. */
export function getPantryIngredientOrganizerMode(
  hasDestination: boolean,
  destinationIsViewed: boolean,
  isInDestination: boolean,
): "remove" | "add" | "already-added" | "choose-destination" {
  if (!hasDestination) return "choose-destination";
  if (destinationIsViewed) return isInDestination ? "remove" : "choose-destination";
  return isInDestination ? "already-added" : "add";
}

export function resolvePantrySearchSuggestionsOpen(
  searchText: string,
  suggestionCount: number,
  focused: boolean,
): boolean {
  return focused && suggestionCount > 0 && searchText.trim() !== "";
}

export function isHouseholdAddedPantryIngredient(item: Pick<PantryItem, "id" | "category" | "subCategory">): boolean {
  return !isBuiltInIngredient(resolveConnectedMilIngredientId(item.id)) && isCustomPantryIngredient(item);
}

export interface CategoryFilterOption {
  readonly value: string;
  readonly label: string;
}

/** The filter that shows only what the household added itself, whatever its category. */
export const HOUSEHOLD_ADDED_CATEGORY_FILTER = "__no_mil_items__";

export function buildPantryCategoryFilterOptions(
  rows: readonly Pick<PantryItem, "name" | "category" | "subCategory">[],
): CategoryFilterOption[] {
  return [
    { value: "All", label: "All" },
    { value: HOUSEHOLD_ADDED_CATEGORY_FILTER, label: "Household-added ingredients" },
    ...listDisplayCategories(rows, false).map((name) => ({ value: name, label: name })),
  ];
}
