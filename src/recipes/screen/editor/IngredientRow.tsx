import { Trash2 } from "lucide-react";
import { useMemo, useRef } from "react";
import { IconButton, SecondaryButton, TickField } from "../../../shell/ui";
import { confirmRecipeIngredientIdentity } from "../../ingredients/ingredientEdits";
import type { RecipeReviewIssue } from "../../ingredients/reviewIssues";
import { typeIngredientName, typeIngredientQuantity, typeIngredientUnit } from "../../ingredients/typedLines";
import { resolveRecipeIngredientIdentity } from "../../recipeIngredients";
import type { RecipeIngredient } from "../../recipeRecords";
import { CatalogueSearch, CatalogueSuggestions } from "./CatalogueMatches";
import { TypedField } from "./TypedField";
import { UnreadAmount } from "./UnreadAmount";

type IngredientRowProps = {
  row: RecipeIngredient;
  /** Present while nobody can tell which ingredient the row means. */
  issue: RecipeReviewIssue | undefined;
  isSearching: boolean;
  onSearch: (isOpen: boolean) => void;
  onChange: (row: RecipeIngredient) => void;
  /** The row with the ingredient chosen; nothing where the two don't go together. */
  onMatch: (row: RecipeIngredient | undefined) => void;
  onSplit: () => void;
  onRemove: () => void;
};

export function IngredientRow(props: IngredientRowProps) {
  const { row, issue, isSearching, onSearch, onChange, onMatch, onSplit, onRemove } = props;
  const match = (ingredientId: string) => onMatch(confirmRecipeIngredientIdentity(row, ingredientId));
  // A field may fill others too: every key starts from the row as it was before.
  const before = useRef(row);
  const begin = () => {
    before.current = row;
  };
  const search = isSearching && <CatalogueSearch onChoose={match} />;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset's legend would be drawn
    <div
      className="pv-recipe-row"
      role="group"
      aria-label={row.name || "New ingredient"}
      data-review={issue ? "" : undefined}
      tabIndex={issue && -1}
    >
      <div className="pv-recipe-row-line">
        <TypedField
          name="quantity"
          label="Quantity"
          enterKeyHint="next"
          value={String(row.quantity)}
          onFocus={begin}
          onChange={(text) => onChange(typeIngredientQuantity(before.current, text))}
        />
        <TypedField
          name="unit"
          label="Unit"
          enterKeyHint="next"
          value={row.unit}
          onFocus={begin}
          onChange={(text) => onChange(typeIngredientUnit(before.current, text))}
        />
        <TypedField
          name="ingredient"
          label={issue ? "Find ingredient match" : "Ingredient name"}
          enterKeyHint="next"
          value={row.name}
          room={16}
          onFocus={begin}
          onKeyDown={(event) => event.key === "Enter" && begin()}
          onChange={(text) => onChange(typeIngredientName(before.current, text))}
        />
      </div>
      <UnreadAmount row={row} onChange={onChange} />
      {issue ? (
        <div className="pv-recipe-row-review">
          <h4>Needs review</h4>
          <CatalogueSuggestions name={row.name} onChoose={match} />
          <div className="pv-cluster">
            <SecondaryButton className="pv-compact" onClick={() => onSearch(!isSearching)}>
              {isSearching ? "Close ingredient search" : "Choose a different ingredient"}
            </SecondaryButton>
            <SecondaryButton className="pv-compact" onClick={onSplit}>
              Add separate row
            </SecondaryButton>
          </div>
          {search}
          <p className="pv-body-muted">{issue.detail}</p>
        </div>
      ) : (
        <>
          <MatchedLine row={row} isSearching={isSearching} onSearch={onSearch} />
          {search}
        </>
      )}
      <div className="pv-recipe-row-line">
        <TypedField
          name="notes"
          label="Notes"
          placeholder="notes"
          value={row.notes}
          onChange={(notes) => onChange({ ...row, notes })}
        />
        <TickField label="Optional" checked={row.optional} onChange={(optional) => onChange({ ...row, optional })} />
        <IconButton aria-label={`Remove ${row.name || "ingredient"}`} title="Remove" onClick={onRemove}>
          <Trash2 />
        </IconButton>
      </div>
    </div>
  );
}

type MatchedLineProps = Pick<IngredientRowProps, "row" | "isSearching" | "onSearch">;

function MatchedLine({ row, isSearching, onSearch }: MatchedLineProps) {
  const resolution = useMemo(() => resolveRecipeIngredientIdentity(row), [row]);
  if (resolution.status !== "accepted") return null;
  return (
    <p className="pv-recipe-row-match">
      {row.milIdentityConfirmedByUser ? "Match confirmed" : "Matched"}: {resolution.canonicalName}
      {isSearching ? (
        <button type="button" className="pv-link-button" onClick={() => onSearch(false)}>
          Close ingredient search
        </button>
      ) : (
        <button
          type="button"
          className="pv-link-button"
          aria-label={`Change ingredient match for ${row.name}`}
          onClick={() => onSearch(true)}
        >
          Change match
        </button>
      )}
    </p>
  );
}
