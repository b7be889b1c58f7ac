import { Fragment } from "react";
import { countOf } from "../../../base/text";
import { expandIngredientLine } from "../../../parsing/compoundLines";
import { formatRecipeIngredientLine } from "../../../recipes/ingredients/ingredientLines";
import { findInstructionGroupStartingAt } from "../../../recipes/method/instructionGroups";
import type { RecipeIngredient, SavedRecipe } from "../../../recipes/recipeRecords";

const TIMES = [
  ["Preparation", "prepMinutes"],
  ["Cooking", "cookMinutes"],
  ["Total", "totalMinutes"],
] as const;

/** A recipe as it was read, for comparison with its photo: each line as it is printed, and beside it how it was understood. */
export function ReadRecipe({ recipe }: { recipe: SavedRecipe }) {
  const { servings, yieldNote, timing, ingredients, instructions, instructionGroups, notes } = recipe;
  const yields = yieldNote && `Yield: ${yieldNote}`;
  const facts = [
    servings > 0 ? `Serves ${servings}` : yields || "Servings not printed",
    servings > 0 && yields,
    ...TIMES.map(([label, field]) => timing?.[field] !== undefined && `${label}: ${countOf(timing[field], "minute")}`),
  ];
  const lines: { readonly part: string | undefined; readonly line: string; readonly read: string[] }[] = [];
  for (const row of ingredients) {
    const line = describeRow(row);
    const read = formatRecipeIngredientLine(row, "metric");
    // «Salt and pepper» is one line of two ingredients.
    const last = lines.at(-1);
    if (last?.line === line && last.part === row.component) last.read.push(read);
    else lines.push({ part: row.component, line, read: [read] });
  }
  return (
    <>
      <p className="pv-body-muted">{facts.filter(Boolean).join(" · ")}</p>
      <div className="pv-read-recipe">
        <section>
          <h3>Ingredients</h3>
          <ul>
            {lines.map(({ part, line, read }, at) => (
              <Fragment key={at}>
                {part && part !== lines[at - 1]?.part && <li className="pv-read-part">{part}</li>}
                <li>
                  {line} {read.join() !== line && <small className="pv-body-muted">{read.join(" + ")}</small>}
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
                  {part && <span className="pv-read-part">{part.name}</span>}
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

/** The line as it is printed, unless the user has changed what it says. */
function describeRow(row: RecipeIngredient): string {
  const { sourceIngredientLine: line = "", notes, optional } = row;
  const isChanged = row.userEditedIdentity || row.userEditedQuantity;
  const isPrinted = expandIngredientLine(line).some((read) => read.notes === notes && read.optional === optional);
  return isPrinted && !isChanged ? line : formatRecipeIngredientLine(row, "metric");
}
