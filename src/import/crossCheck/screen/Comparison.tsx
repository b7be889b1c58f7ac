import { memo, type RefObject, useCallback, useMemo, useRef, useState } from "react";
import { compareRecipeReadingAnswers } from "../../../ai/reading/recipeComparison";
import type { SavedRecipe } from "../../../recipes/recipeRecords";
import type { EditReview } from "../../editReview";
import { listComparedFields } from "../comparedFields";
import { applyCrossCheckValue, findPlacements, type ListPlacements, readOwnAnswer } from "../recipeValues";
import type { RecipeCrossCheckResult } from "../runCrossCheck";
import { ComparedFieldCard, type UseChoice } from "./ComparedFieldCard";

type ComparisonProps = {
  original: SavedRecipe;
  results: readonly RecipeCrossCheckResult[];
  latest: RefObject<SavedRecipe>;
  edit: EditReview;
  say: (status: string) => void;
};

/** Every field with its original and what was found. It remembers what has been taken, so each round gets one of its own. */
export const Comparison = memo(function Comparison({ original, results, latest, edit, say }: ComparisonProps) {
  const [used, setUsed] = useState<ReadonlyMap<string, string>>(new Map());
  const comparison = useMemo(() => compareRecipeReadingAnswers(results, readOwnAnswer(original)), [original, results]);
  const fields = useMemo(
    () => (comparison.answerCount > 0 ? listComparedFields(original, comparison) : []),
    [original, comparison],
  );
  const placements = useRef<ListPlacements>(null);

  const use: UseChoice = useCallback(
    ({ label }, { key, chosen }, message) => {
      const applied = applyCrossCheckValue(
        latest.current,
        placements.current ?? findPlacements(original, comparison),
        chosen,
      );
      placements.current = applied.placements;
      edit(() => applied.recipe);
      setUsed((before) => new Map(before).set(label, key));
      say(message);
    },
    [original, comparison, edit, latest, say],
  );

  if (fields.length === 0) return null;
  return (
    <section className="pv-stack">
      <h3>Final field-by-field comparison</h3>
      <p className="pv-body-muted">
        The original import is shown first in red, followed by every usable AI result in black. Formatting-only
        differences are combined for comparison. Choose Use beside each original or AI value you want; nothing is
        applied or saved automatically.
      </p>
      <ul className="pv-compared-list">
        {fields.map((field) => (
          <ComparedFieldCard key={field.label} field={field} usedKey={used.get(field.label)} onUse={use} />
        ))}
      </ul>
    </section>
  );
});
