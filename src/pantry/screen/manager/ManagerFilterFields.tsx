import { useMemo } from "react";
import { countOf } from "../../../base/text";
import { listDisplaySubcategories } from "../../../catalogue/display/categories";
import { FilterChip, SearchBox } from "../../../shell/ui";
import type { PantryTableRow } from "../../itemDisplay";
import type { ManagerFilters } from "../../managedIngredients";
import { HOUSEHOLD_ADDED_CATEGORY_FILTER } from "../../selection";
import { CategorySelects } from "../CategorySelects";

type ManagerFilterFieldsProps = {
  rows: readonly PantryTableRow[];
  filters: ManagerFilters;
  searchText: string;
  foundCount: number;
  /** What ticked ingredients are called here; absent where none can be ticked. */
  tickedLabel: string | undefined;
  onFilter: (part: Partial<ManagerFilters>) => void;
  onSearch: (text: string) => void;
};

/** The search and the filters over the ingredients. */
export function ManagerFilterFields(props: ManagerFilterFieldsProps) {
  const { rows, filters, searchText, foundCount, tickedLabel, onFilter, onSearch } = props;
  const { view, category } = filters;
  const isOwn = category === HOUSEHOLD_ADDED_CATEGORY_FILTER;
  const subCategories = useMemo(() => (isOwn ? [] : listDisplaySubcategories(rows, category)), [rows, category, isOwn]);
  const views = [
    { id: "all", label: "All", hint: "View all ingredients", tone: "success" },
    ...(tickedLabel
      ? [{ id: "ticked", label: tickedLabel, hint: "View checked ingredients only", tone: "success" } as const]
      : []),
    { id: "low", label: "Low Stock", hint: "View low stock ingredients only", tone: "warning" },
  ] as const;
  return (
    <div className="pv-controls">
      <SearchBox
        placeholder="Search ingredients or pantries"
        value={searchText}
        found={countOf(foundCount, "ingredient")}
        onChange={onSearch}
      />
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways */}
      <div className="pv-chip-row" role="group" aria-label="View ingredients">
        {views.map(({ id, label, hint, tone }) => (
          <FilterChip
            key={id}
            tone={tone}
            active={view === id}
            aria-pressed={view === id}
            aria-label={hint}
            onClick={() => onFilter({ view: id })}
          >
            {label}
          </FilterChip>
        ))}
        <CategorySelects
          areChips
          rows={rows}
          filters={filters}
          subCategories={subCategories}
          onChange={(part) => onFilter(part.category === undefined ? part : { ...part, view: "all" })}
        />
      </div>
    </div>
  );
}
