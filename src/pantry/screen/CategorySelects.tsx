import { useMemo } from "react";
import { joinClasses } from "../../shell/ui";
import type { IngredientFilters } from "../ingredientList";
import type { PantryTableRow } from "../itemDisplay";
import { buildPantryCategoryFilterOptions, HOUSEHOLD_ADDED_CATEGORY_FILTER } from "../selection";

type CategorySelectsProps = {
  rows: readonly PantryTableRow[];
  filters: Pick<IngredientFilters, "category" | "subCategory">;
  /** The parts of the chosen category. */
  subCategories: readonly string[];
  /** They stand among the chips that narrow the same list. */
  areChips?: boolean;
  onChange: (part: Partial<Pick<IngredientFilters, "category" | "subCategory">>) => void;
};

/** Narrows a list of ingredients to one category, and to a part of it. */
export function CategorySelects({ rows, filters, subCategories, areChips = false, onChange }: CategorySelectsProps) {
  const { category, subCategory } = filters;
  const categories = useMemo(() => buildPantryCategoryFilterOptions(rows), [rows]);
  const frame = joinClasses("pv-select", areChips && "pv-chip-select");
  const field = areChips ? undefined : "pv-input";
  return (
    <>
      <span className={frame}>
        <select
          className={field}
          aria-label="Category"
          value={category}
          onChange={(event) => onChange({ category: event.target.value, subCategory: "" })}
        >
          {categories.map(({ value, label }) => (
            <option key={value} value={value}>
              {label}
            </option>
          ))}
        </select>
      </span>
      <span className={frame}>
        <select
          className={field}
          aria-label="Subcategory"
          value={subCategory}
          disabled={category === HOUSEHOLD_ADDED_CATEGORY_FILTER}
          onChange={(event) => onChange({ subCategory: event.target.value })}
        >
          <option value="">Subcategory</option>
          {subCategories.map((name) => (
            <option key={name}>{name}</option>
          ))}
        </select>
      </span>
    </>
  );
}
