import { Fragment } from "react";
import { countOf } from "../../../base/text";
import { formatRecipeIngredientLine } from "../../../recipes/ingredients/ingredientLines";
import { findInstructionGroupStartingAt } from "../../../recipes/method/instructionGroups";
import type { RecipeIngredient, SavedRecipe } from "../../../recipes/recipeRecords";

const TIMES = [
  ["Preparation", "prepMinutes"],
  ["Cooking", "cookMinutes"],
  ["Total", "totalMinutes"],
] as const;

/** A recipe as it was read, for comparison with its photo: each line as it is printed, unless the user has changed it. */
export function ReadRecipe({ recipe, isEdited }: { recipe: SavedRecipe; isEdited: boolean }) {
  const { servings, yieldNote, timing, ingredients, instructions, instructionGroups, notes } = recipe;
  const yields = yieldNote && `Yield: ${yieldNote}`;
  const facts = [
    servings > 0 ? `Serves ${servings}` : yields || "Servings not printed",
    servings > 0 && yields,
    ...TIMES.map(([label, field]) => timing?.[field] !== undefined && `${label}: ${countOf(timing[field], "minute")}`),
  ];
  const lines = isEdited ? ingredients : ingredients.filter((row, at) => !isSameLine(row, ingredients[at - 1]));
  return (
    <>
      <p className="pv-body-muted">{facts.filter(Boolean).join(" · ")}</p>
      <div className="pv-read-recipe">
        <section>
          <h3>Ingredients</h3>
          <ul>
            {lines.map((row, at) => (
              <Fragment key={at}>
                {row.component && row.component !== lines[at - 1]?.component && (
                  <li className="pv-part">{row.component}</li>
                )}
                <li>
                  {isEdited || !row.sourceIngredientLine
                    ? formatRecipeIngredientLine(row, "metric")
                    : row.sourceIngredientLine}
                </li>
              </Fragment>
            ))}
          </ul>
        </section>
        <section>
          <h3>Method</h3>
          <ol>
            {instructions.map((step, at) => {
              const part = findInstructionGroupStartingAt(instructionGroups, instructions.length, at);
              return (
                <li key={at}>
                  {part && <span className="pv-part">{part.name}</span>}
                  {step}
                </li>
              );
            })}
          </ol>
        </section>
      </div>
      {notes && (
        <section>
          <h3>Notes</h3>
          <p className="pv-original-text">{notes}</p>
        </section>
      )}
    </>
  );
}

/** «Salt and pepper» is one line of two ingredients. */
function isSameLine({ sourceIngredientLine }: RecipeIngredient, before: RecipeIngredient | undefined): boolean {
  return Boolean(sourceIngredientLine) && sourceIngredientLine === before?.sourceIngredientLine;
}
