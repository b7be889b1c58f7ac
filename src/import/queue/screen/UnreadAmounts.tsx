import { typeIngredientQuantity, typeIngredientUnit } from "../../../recipes/ingredients/typedLines";
import { lacksReadAmount, withoutAmount } from "../../../recipes/ingredients/unreadAmounts";
import type { RecipeIngredient } from "../../../recipes/recipeRecords";
import { TypedField } from "../../../recipes/screen/editor/TypedField";
import { TickField } from "../../../shell/ui";

type UnreadAmountsProps = {
  rows: readonly RecipeIngredient[];
  /** What the user has said so far, by the row's place. */
  answers: ReadonlyMap<number, RecipeIngredient>;
  onAnswer: (at: number, row: RecipeIngredient) => void;
};

/** Asks for the amounts that stand on the page and could not be read. */
export function UnreadAmounts({ rows, answers, onAnswer }: UnreadAmountsProps) {
  return rows.map((asked, at) => {
    if (!lacksReadAmount(asked)) return null;
    const row = answers.get(at) ?? asked;
    const needsNone = row.quantity === "" && !lacksReadAmount(row);
    return (
      <fieldset key={at} className="pv-stack">
        <legend className="pv-question">
          <strong>{asked.sourceIngredientLine}</strong>
          This amount could not be read. How much {asked.name} is it?
        </legend>
        {!needsNone && (
          <div className="pv-field-pairs">
            <TypedField
              label="Quantity"
              value={String(row.quantity)}
              onChange={(text) => onAnswer(at, typeIngredientQuantity(row, text))}
            />
            <TypedField
              label="Unit"
              value={row.unit}
              onChange={(text) => onAnswer(at, typeIngredientUnit(row, text))}
            />
          </div>
        )}
        <TickField
          label="No amount needed"
          checked={needsNone}
          onChange={(isChecked) => onAnswer(at, isChecked ? withoutAmount(asked) : asked)}
        />
      </fieldset>
    );
  });
}
