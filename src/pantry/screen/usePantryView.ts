import { useLayoutEffect, useMemo, useState } from "react";
import { listDisplaySubcategories } from "../../catalogue/display/categories";
import type { ListFilter } from "../../shell/ui";
import { MASTER_PANTRY_ID } from "../../storage/keys";
import { type IngredientFilters, listIngredients, NO_FILTERS, sortIngredientRows } from "../ingredientList";
import { buildPantryTableRows } from "../itemDisplay";
import { buildPantryDisplaySourceItems, buildPantryLoadOptions, HOUSEHOLD_ADDED_CATEGORY_FILTER } from "../selection";
import { countPantryStockLevels, type PantryAvailability } from "../stockLevel";
import { resolveViewedPantryId } from "../viewedPantry";
import { resolvePantryVisibility } from "../writeTarget";
import type { PantryScreenProps } from "./pantryScreenProps";
import { useLoadedPantries } from "./useLoadedPantries";

/** The stock levels by which the list can be narrowed. */
const READINESS_CHIPS: readonly ListFilter<PantryAvailability>[] = [
  { id: "enough", label: "Enough", tone: "success" },
  { id: "low", label: "Low Stock", tone: "warning" },
  { id: "empty", label: "Empty", tone: "danger" },
];

/** What the screen shows: the loaded pantries, the viewed one, and its ingredients as the filters leave them. */
export function usePantryView(props: PantryScreenProps) {
  const { pantryProfiles, pantryItems, stockedIngredients, hiddenPantryIds, defaultStockPantryId } = props;
  const [focusedId, focusPantry] = props.viewSelection.focusedPantry;

  const pantries = useMemo(
    () => buildPantryLoadOptions(pantryProfiles, pantryItems, stockedIngredients),
    [pantryProfiles, pantryItems, stockedIngredients],
  );
  const { visiblePantryIds, defaultPantryId } = useMemo(
    () => resolvePantryVisibility(pantryProfiles, { hiddenPantryIds, defaultStockPantryId }),
    [pantryProfiles, hiddenPantryIds, defaultStockPantryId],
  );
  const pantryIds = useMemo(() => pantries.map(({ id }) => id), [pantries]);
  const loading = useLoadedPantries(pantryIds, props.activePantryId);
  const viewedId = resolveViewedPantryId(pantryIds, loading.loadedIds, visiblePantryIds, focusedId);

  const items = useMemo(
    () => buildPantryDisplaySourceItems(pantries, [viewedId], pantryItems),
    [pantries, viewedId, pantryItems],
  );
  const rows = useMemo(() => sortIngredientRows(buildPantryTableRows(items)), [items]);
  const counts = useMemo(() => countPantryStockLevels(items), [items]);

  const [chosen, setFilters] = useState(NO_FILTERS);
  const { initialAvailabilityFilter: availabilityAsked, initialSearchText: searchAsked } = props;
  useLayoutEffect(() => {
    setFilters((before) => ({ ...before, availability: availabilityAsked }));
  }, [availabilityAsked]);
  useLayoutEffect(() => {
    if (searchAsked !== "") setFilters((before) => ({ ...before, searchText: searchAsked }));
  }, [searchAsked]);

  const isShown = { enough: props.showEnough, low: props.showLowStock, empty: props.showEmpty };
  const chips = READINESS_CHIPS.filter(({ id }) => isShown[id]);
  const category = props.showCategoryFilters ? chosen.category : "All";
  const subCategories = useMemo(
    () => (category === HOUSEHOLD_ADDED_CATEGORY_FILTER ? [] : listDisplaySubcategories(rows, category)),
    [rows, category],
  );
  // Only what the user can see and change counts.
  const searchText = props.showSearch ? chosen.searchText : "";
  const availability = chips.some(({ id }) => id === chosen.availability) ? chosen.availability : "all";
  const subCategory = props.showCategoryFilters && subCategories.includes(chosen.subCategory) ? chosen.subCategory : "";
  const filters = useMemo(
    () => ({ searchText, availability, category, subCategory }),
    [searchText, availability, category, subCategory],
  );
  const list = useMemo(() => listIngredients(rows, filters), [rows, filters]);

  return {
    ...loading,
    /** Every pantry, the catalogue's own first. */
    pantries,
    visiblePantries: pantries.filter(({ id }) => visiblePantryIds.includes(id)),
    defaultPantryId,
    viewedId,
    focusedId,
    focusPantry,
    rows,
    counts,
    chips,
    subCategories,
    filters,
    filter: (part: Partial<IngredientFilters>) => setFilters((before) => ({ ...before, ...part })),
    list,
    /** Shows a pantry and loads it. The catalogue's own is shown without being loaded. */
    viewPantry(id: string) {
      if (id !== MASTER_PANTRY_ID) loading.load(id);
      focusPantry(id);
      setFilters(NO_FILTERS);
    },
  };
}

export type PantryView = ReturnType<typeof usePantryView>;
