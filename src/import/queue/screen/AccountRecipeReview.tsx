import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { refuseMixedRows } from "../../../recipes/ingredients/typedLines";
import type { RecipeIngredient } from "../../../recipes/recipeRecords";
import { Notice, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { WhichRecipe } from "../../screen/WhichRecipe";
import { findRecipesToChoose, readAccountText } from "../accountReading";
import { chooseAccountRecipe, saveReviewedAccountRecipeCapture, stageAccountRecipeDraft } from "../accountReview";
import type { AccountReading, AutomaticRecipeJob } from "../recipeJob";
import { ReadRecipe } from "./ReadRecipe";
import { RecipeBookField, useRecipeBookChoice } from "./RecipeBookField";
import { UnreadAmounts } from "./UnreadAmounts";

type AccountRecipeReviewProps = {
  job: AutomaticRecipeJob;
  reading: AccountReading;
  onEdit: (part: "recipe" | "text") => void;
};

/** Shows what one of the user's own AI accounts has read, to be corrected and saved. */
export function AccountRecipeReview({ job, reading, onEdit }: AccountRecipeReviewProps) {
  const choice = useRecipeBookChoice(job);
  const [error, setError] = useState("");
  const [isSaving, run] = useSaving();
  /** The rows whose amount the user has told, as nobody could read it. */
  const [answers, setAnswers] = useState<ReadonlyMap<number, RecipeIngredient>>(new Map());
  const isLocked = isSaving || job.status === "queued" || job.status === "processing";
  const text = <p className="pv-original-text">{readAccountText(reading)}</p>;
  if (!reading.recipe) {
    const recipes = findRecipesToChoose(reading);
    const choose = (title: string) =>
      run(
        () => chooseAccountRecipe(job.id, reading, title),
        (failure) => setError(messageOf(failure, "The recipe could not be prepared. Its text is kept.")),
      );
    return (
      <>
        {recipes.length > 0 && <WhichRecipe recipes={recipes} disabled={isLocked} onChoose={choose} />}
        {error && <Notice tone="danger">{error}</Notice>}
        <h3>Recipe text</h3>
        {text}
        <PrimaryButton disabled={isLocked} onClick={() => onEdit("text")}>
          Edit
        </PrimaryButton>
      </>
    );
  }

  const ingredients = reading.recipe.ingredients.map((row, at) => answers.get(at) ?? row);
  const recipe = { ...reading.recipe, ingredients };
  const save = () => {
    const refusal = refuseMixedRows(ingredients);
    setError(refusal ?? "");
    if (refusal) return undefined;
    return run(
      async () => {
        const reviewed = answers.size > 0 ? await stageAccountRecipeDraft(job.id, reading, recipe) : reading;
        await saveReviewedAccountRecipeCapture(job.id, reviewed, choice.bookId);
      },
      (failure) => setError(messageOf(failure, "The recipe could not be saved. Your reading is kept.")),
    );
  };
  return (
    <>
      <ReadRecipe recipe={recipe} />
      <UnreadAmounts
        rows={reading.recipe.ingredients}
        answers={answers}
        onAnswer={(at, row) => setAnswers(new Map(answers).set(at, row))}
      />
      <details className="pv-details">
        <summary>Extracted text</summary>
        <div className="pv-details-body">
          {text}
          <SecondaryButton className="pv-compact" disabled={isLocked} onClick={() => onEdit("text")}>
            Edit text
          </SecondaryButton>
        </div>
      </details>
      <RecipeBookField jobId={job.id} choice={choice} disabled={isLocked} />
      {error && <Notice tone="danger">{error}</Notice>}
      <div className="pv-cluster">
        <SecondaryButton disabled={isLocked} onClick={() => onEdit("recipe")}>
          Edit
        </SecondaryButton>
        <PrimaryButton
          disabled={choice.bookId === ""}
          loading={isLocked}
          loadingLabel="Saving your recipe…"
          onClick={save}
        >
          Save
        </PrimaryButton>
      </div>
    </>
  );
}
