import { Trash2 } from "lucide-react";
import { memo, useLayoutEffect, useRef } from "react";
import { typeIngredientName, typeIngredientQuantity, typeIngredientUnit } from "../../recipes/ingredients/typedLines";
import { lacksReadAmount } from "../../recipes/ingredients/unreadAmounts";
import type { RecipeIngredient } from "../../recipes/recipeRecords";
import { TypedField } from "../../recipes/screen/editor/TypedField";
import { UnreadAmount } from "../../recipes/screen/editor/UnreadAmount";
import { IconButton, SecondaryButton, TextWithFractions, TickField } from "../../shell/ui";
import { writeAmount } from "../review/writtenAmount";

type IngredientRowProps = {
  index: number;
  row: RecipeIngredient;
  /** The catalogue's name for it; empty while there is none, and absent for a row without a name. */
  match: string | undefined;
  /** The part of the recipe that begins here. */
  heading: string | undefined;
  hasComponents: boolean;
  onChange: (index: number, row: RecipeIngredient) => void;
  onMatch: (index: number) => void;
  onRemove: (index: number) => void;
};

export const IngredientRow = memo(function IngredientRow(props: IngredientRowProps) {
  const { index, row, match, heading, hasComponents, onChange, onMatch, onRemove } = props;
  // A field may fill others too: every key starts from the row as it was before.
  const before = useRef(row);
  const begin = () => {
    before.current = row;
  };
  const amount = writeAmount(row);
  const needsMatch = match === "";
  const isAsked = needsMatch || lacksReadAmount(row);
  const details = useRef<HTMLDetailsElement>(null);
  const isWaiting = isAsked || row.name === "";
  useLayoutEffect(() => {
    // "egg" is an answer, and whoever types "eggplant" isn't done yet.
    const isTyping = details.current!.contains(document.activeElement);
    if (isWaiting || !isTyping) details.current!.open = isWaiting;
  }, [isWaiting]);
  return (
    <li data-review={isAsked ? "" : undefined}>
      {heading && <h3 className="pv-group-title">{heading}</h3>}
      <details ref={details} className="pv-details">
        <summary>
          <span>
            {amount && (
              <span className="pv-quantity">
                <TextWithFractions text={amount} />
              </span>
            )}{" "}
            {row.name || "New ingredient"}
          </span>
        </summary>
        <div className="pv-details-body">
          <div className="pv-recipe-row-line">
            <TypedField
              name="quantity"
              label="Qty"
              value={String(row.quantity)}
              onFocus={begin}
              onChange={(text) => onChange(index, typeIngredientQuantity(before.current, text))}
            />
            <TypedField
              name="unit"
              label="Unit"
              value={row.unit}
              onFocus={begin}
              onChange={(text) => onChange(index, typeIngredientUnit(before.current, text))}
            />
            <TypedField
              name="ingredient"
              label="Ingredient"
              value={row.name}
              onFocus={begin}
              onChange={(text) => onChange(index, typeIngredientName(before.current, text))}
            />
          </div>
          <UnreadAmount row={row} onChange={(next) => onChange(index, next)} />
          {needsMatch && (
            <SecondaryButton
              className="pv-danger"
              fullWidth
              aria-label={`Choose ingredient match for ${row.name}`}
              onClick={() => onMatch(index)}
            >
              Choose Ingredient Match
            </SecondaryButton>
          )}
          {match && (
            <button
              type="button"
              className="pv-link-button"
              aria-label={`Change ingredient match for ${row.name}`}
              onClick={() => onMatch(index)}
            >
              Matched: {match} — Change
            </button>
          )}
          {hasComponents && (
            <TypedField
              label="Component"
              value={row.component ?? ""}
              onChange={(component) => onChange(index, { ...row, component })}
            />
          )}
          <div className="pv-recipe-row-line">
            <TypedField
              name="notes"
              label="Notes"
              placeholder="Notes"
              value={row.notes}
              onChange={(notes) => onChange(index, { ...row, notes })}
            />
            <TickField
              label="Opt"
              checked={row.optional}
              onChange={(optional) => onChange(index, { ...row, optional })}
            />
            <IconButton
              aria-label={`Remove ${row.name || "ingredient"}`}
              title="Remove"
              onClick={() => onRemove(index)}
            >
              <Trash2 />
            </IconButton>
          </div>
        </div>
      </details>
    </li>
  );
});
