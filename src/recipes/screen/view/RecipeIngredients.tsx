import { useMemo } from "react";
import type { UnitSystem } from "../../../catalogue/units/unitSystems";
import { type ChipTone, SectionCard, SectionHeader } from "../../../shell/ui";
import type { IngredientAvailability, RecipeAvailabilitySnapshot } from "../../availability/availabilityRecords";
import { formatRecipeIngredientRows, type RecipeIngredientDisplayRow } from "../../ingredients/ingredientLines";
import { formatRecipeServingsLabel } from "../../servings";
import { PantryStockBadge } from "./PantryStockBadge";
import type { RecipeReading } from "./useReading";

type RecipeIngredientsProps = {
  reading: RecipeReading;
  unitSystem: UnitSystem;
  isStockUnknown?: boolean | undefined;
  /** The places of the rows that somebody doesn't eat. */
  excludedRows?: readonly number[];
  onOpenPantryItem: (id: string) => void;
};

/** The ingredients for the servings chosen, each beside what there is of it. */
export function RecipeIngredients({ reading, unitSystem, excludedRows = [], ...props }: RecipeIngredientsProps) {
  const { scaled, snapshot } = reading;
  const rows = useMemo(
    () => formatRecipeIngredientRows(scaled.scaledIngredients, unitSystem, ({ scaledQuantity }) => scaledQuantity),
    [scaled, unitSystem],
  );
  const groups = useMemo(() => groupByComponent(rows), [rows]);
  return (
    <SectionCard>
      <SectionHeader title="Ingredients" action={<span className="pv-body-muted">{describeServings(reading)}</span>} />
      {rows.length === 0 && <p>Recipe ingredients not added yet.</p>}
      {groups.map((group) => (
        <section key={group[0]?.sourceIndex}>
          {group[0]?.startsComponent && <h3 className="pv-group-title">{group[0].component}</h3>}
          <ul className="pv-ingredients">
            {group.map((row) => (
              <li key={row.sourceIndex}>
                <IngredientLine
                  row={row}
                  snapshot={snapshot}
                  isStockUnknown={props.isStockUnknown}
                  isExcluded={excludedRows.includes(row.sourceIndex)}
                  onOpenPantryItem={props.onOpenPantryItem}
                />
              </li>
            ))}
          </ul>
        </section>
      ))}
    </SectionCard>
  );
}

function describeServings({ recipe, scaled }: RecipeReading): string {
  const { hasKnownServings, desiredServings, originalServings } = scaled;
  if (!hasKnownServings) return `${formatRecipeServingsLabel(recipe)} · Quantities as printed`;
  const original = desiredServings === originalServings ? "" : ` / Original: ${originalServings}`;
  return `Servings: ${desiredServings}${original}`;
}

function groupByComponent(rows: readonly RecipeIngredientDisplayRow[]): RecipeIngredientDisplayRow[][] {
  const groups: RecipeIngredientDisplayRow[][] = [];
  for (const [index, row] of rows.entries()) {
    if (index === 0 || row.component !== rows[index - 1]!.component) groups.push([]);
    groups.at(-1)!.push(row);
  }
  return groups;
}

/** What there is to take: "6 gram Garlic", and quieter behind it, "2 cloves". */
export function LineText({ row: { amount, words, count } }: { row: RecipeIngredientDisplayRow }) {
  return (
    <span>
      {amount && <span className="pv-quantity">{amount}</span>} {words}
      {count && <span className="pv-line-count"> · {count}</span>}
    </span>
  );
}

type IngredientLineProps = {
  row: RecipeIngredientDisplayRow;
  snapshot: RecipeAvailabilitySnapshot;
  isStockUnknown?: boolean | undefined;
  /** Somebody doesn't eat it. */
  isExcluded?: boolean;
  onOpenPantryItem: (id: string) => void;
};

/** One line beside what there is of it, which a press opens. */
export function IngredientLine({ row, snapshot, isStockUnknown, isExcluded, onOpenPantryItem }: IngredientLineProps) {
  const items = snapshot.sourceIngredientMatches[row.sourceIndex]?.matchedPantryItems ?? [];
  const needs = snapshot.ingredients.filter(({ sourceIndexes }) => sourceIndexes.includes(row.sourceIndex));
  const [item] = items;
  const line = (
    <>
      <LineText row={row} />
      {isExcluded && <span className="pv-stock-badge pv-tone-danger">Excluded</span>}
      {!isExcluded && !isStockUnknown && !isUncounted(needs) && (
        <PantryStockBadge
          ingredients={items}
          unitSystem={row.unitSystem}
          tone={toneOf(needs)}
          isShort={needs.some(({ status, pantryQuantity }) => status === "partial" && pantryQuantity > 0)}
        />
      )}
    </>
  );
  return item ? (
    <button
      type="button"
      title={`Open matched pantry ingredient: ${item.name}`}
      onClick={() => onOpenPantryItem(item.id)}
    >
      {line}
    </button>
  ) : (
    <span>{line}</span>
  );
}

/** Water from the tap, and what is always in the house: there is enough, and nobody counts it. */
function isUncounted(needs: readonly IngredientAvailability[]): boolean {
  return needs.length > 0 && needs.every(({ status, pantryQuantity }) => status === "available" && pantryQuantity <= 0);
}

function toneOf(needs: readonly IngredientAvailability[]): ChipTone | undefined {
  if (needs.some(({ status, pantryQuantity }) => status === "missing" || (status === "partial" && !pantryQuantity))) {
    return "danger";
  }
  return needs.some(({ status }) => status === "partial" || status === "incompatible-unit") ? "warning" : undefined;
}
