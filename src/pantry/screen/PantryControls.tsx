import { Archive, Plus, ScanBarcode } from "lucide-react";
import type { ReactNode, Ref } from "react";
import { countOf } from "../../base/text";
import { formatDisplayCategoryLabel } from "../../catalogue/display/categories";
import {
  ActionButtonPrimary,
  ActionButtonSecondary,
  FilterChipRow,
  SearchField,
  type SearchSuggestion,
  SecondaryButton,
} from "../../shell/ui";
import { CategorySelects } from "./CategorySelects";
import type { PantryOrganizer } from "./organizer/usePantryOrganizer";
import type { PantryView } from "./usePantryView";

type PantryControlsProps = {
  ref: Ref<HTMLDivElement>;
  view: PantryView;
  organizer: PantryOrganizer;
  showReadinessStatus: boolean;
  showSearch: boolean;
  showCategoryFilters: boolean;
  /** What the household should use soon. */
  useSoon: ReactNode;
  onPickSuggestion: (suggestion: SearchSuggestion) => void;
  /** Absent where nothing can be scanned. */
  onScan: (() => void) | undefined;
  onAddIngredient: () => void;
  onNewPantry: () => void;
};

/** Search, filters and tools over the list of ingredients. */
export function PantryControls({
  ref,
  view,
  organizer,
  useSoon,
  onPickSuggestion,
  onScan,
  onAddIngredient,
  onNewPantry,
  ...shown
}: PantryControlsProps) {
  const { filters, filter, counts, chips, list } = view;
  const hasFilters = shown.showReadinessStatus && chips.length > 0;
  const dates = !organizer.isOpen && useSoon;
  return (
    <div ref={ref} className="pv-controls">
      <div className="pv-toolbar">
        {shown.showSearch && (
          <SearchField
            placeholder="Search pantry"
            value={filters.searchText}
            onChange={(searchText) => filter({ searchText })}
            found={countOf(list.rows.length, "ingredient")}
            suggestions={list.suggestions.map((row) => ({
              id: row.id,
              label: row.name,
              detail: formatDisplayCategoryLabel(row),
            }))}
            onSuggestionSelect={onPickSuggestion}
          />
        )}
        <SecondaryButton
          aria-pressed={organizer.isOpen}
          aria-expanded={organizer.isOpen}
          onClick={() => organizer.setOpen(!organizer.isOpen)}
        >
          Organize
        </SecondaryButton>
      </div>
      {hasFilters && (
        <FilterChipRow
          before={dates}
          label="Pantry readiness status"
          filters={chips}
          activeId={filters.availability}
          countOf={(id) => counts[id]}
          onChoose={(availability) => filter({ availability })}
        />
      )}
      {!hasFilters && dates}
      {shown.showCategoryFilters && (
        <fieldset className="pv-filters" aria-label="Pantry ingredient filters">
          <CategorySelects rows={view.rows} filters={filters} subCategories={view.subCategories} onChange={filter} />
        </fieldset>
      )}
      {!organizer.isOpen && (
        <fieldset className="pv-tools" aria-label="Pantry view and scan controls">
          {onScan && (
            <ActionButtonPrimary title="Scan product with AI" onClick={onScan}>
              <ScanBarcode />
              Scan
            </ActionButtonPrimary>
          )}
          <ActionButtonSecondary onClick={onAddIngredient}>
            <Plus />
            Add Ingredient Manually
          </ActionButtonSecondary>
          <ActionButtonSecondary onClick={onNewPantry}>
            <Archive />
            New Pantry
          </ActionButtonSecondary>
        </fieldset>
      )}
    </div>
  );
}
