import { Plus } from "lucide-react";
import { memo, useCallback, useMemo, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { confirmRecipeIngredientIdentity } from "../../recipes/ingredients/ingredientEdits";
import { resolveRecipeIngredientIdentities } from "../../recipes/recipeIngredients";
import type { RecipeIngredient } from "../../recipes/recipeRecords";
import { ConfirmationDialog, SecondaryButton, SectionCard, SectionHeader } from "../../shell/ui";
import type { EditReview } from "../editReview";
import { BLANK_IMPORT_INGREDIENT } from "../review/reviewedRecipe";
import { IngredientRow } from "./IngredientRow";
import { MatchChooser } from "./MatchChooser";

type IngredientsCardProps = {
  rows: readonly RecipeIngredient[];
  edit: EditReview;
  say: (status: string) => void;
};

/** The recipe's ingredients, read like a list. Only a row that waits for an answer stands open. */
export const IngredientsCard = memo(function IngredientsCard({ rows, edit, say }: IngredientsCardProps) {
  const [matched, setMatched] = useState<number>();
  const [removed, setRemoved] = useState<number>();
  const matches = useMemo(
    () =>
      resolveRecipeIngredientIdentities(rows).map((resolution, index) => {
        if (rows[index]?.name.trim() === "") return undefined;
        return resolution.status === "accepted" ? resolution.canonicalName : "";
      }),
    [rows],
  );
  const openCount = matches.filter((name) => name === "").length;
  const hasComponents = rows.some(({ component }) => component);

  const change = useCallback(
    (alter: (rows: readonly RecipeIngredient[]) => readonly RecipeIngredient[]) =>
      edit((recipe) => ({ ...recipe, ingredients: alter(recipe.ingredients) })),
    [edit],
  );
  const changeRow = useCallback(
    (index: number, row: RecipeIngredient) => change((current) => current.with(index, row)),
    [change],
  );

  const list = useRef<HTMLUListElement>(null);
  const add = () => {
    flushSync(() => change((current) => [...current, BLANK_IMPORT_INGREDIENT]));
    list.current?.lastElementChild?.querySelector<HTMLElement>("[name=quantity]")?.focus();
  };

  const match = (index: number, ingredientId: string) => {
    const row = rows[index]!;
    const confirmed = confirmRecipeIngredientIdentity(row, ingredientId);
    if (!confirmed) return say("That ingredient match could not be confirmed. Choose another match.");
    const { quantity, unit, notes } = row;
    changeRow(index, { ...confirmed, quantity, unit, notes });
    say(`${confirmed.canonicalName || confirmed.name} is now matched in All ingredients.`);
    setMatched(undefined);
  };

  return (
    <SectionCard>
      <SectionHeader
        title="Ingredients"
        action={
          <SecondaryButton className="pv-compact" onClick={add}>
            <Plus />
            Add Ingredient
          </SecondaryButton>
        }
      />
      {openCount > 0 && (
        <p className="pv-card-subtitle" role="status">
          <strong className="pv-field-error">
            {openCount} {openCount === 1 ? "ingredient needs" : "ingredients need"} a match from All ingredients.
          </strong>{" "}
          Select each red Choose Ingredient Match button. You can still save now, but the recipe remains marked Review
          until these are resolved.
        </p>
      )}
      {rows.length === 0 && <p className="pv-body-muted">No ingredients were found. Add them here.</p>}
      <ul ref={list} className="pv-check-rows">
        {rows.map((row, index) => (
          <IngredientRow
            key={index}
            index={index}
            row={row}
            match={matches[index]}
            heading={row.component !== rows[index - 1]?.component ? row.component : undefined}
            hasComponents={hasComponents}
            onChange={changeRow}
            onMatch={setMatched}
            onRemove={setRemoved}
          />
        ))}
      </ul>
      {matched !== undefined && rows[matched] && (
        <MatchChooser
          name={rows[matched].name}
          onChoose={(ingredientId) => match(matched, ingredientId)}
          onClose={() => setMatched(undefined)}
        />
      )}
      <ConfirmationDialog
        open={removed !== undefined}
        title="Remove ingredient?"
        message="Are you sure you want to remove this ingredient from the imported recipe draft?"
        confirmLabel="Remove"
        destructive
        onCancel={() => setRemoved(undefined)}
        onConfirm={() => {
          if (removed !== undefined) change((current) => current.toSpliced(removed, 1));
          setRemoved(undefined);
        }}
      />
    </SectionCard>
  );
});
