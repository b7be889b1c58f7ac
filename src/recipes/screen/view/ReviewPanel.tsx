import { useDeferredValue, useMemo } from "react";
import { SecondaryButton, SectionCard, SectionHeader, StatusBadge } from "../../../shell/ui";
import { getRecipeReviewIssues } from "../../ingredients/reviewIssues";
import type { SavedRecipe } from "../../recipeRecords";

type ReviewPanelProps = { recipe: SavedRecipe; onReview?: (() => void) | undefined };

/** What keeps the recipe from being compared with the pantry. */
export function ReviewPanel({ recipe, onReview }: ReviewPanelProps) {
  // All its lines are read for this, once the recipe is drawn.
  const drawn = useDeferredValue<SavedRecipe | undefined>(recipe, undefined);
  const issues = useMemo(() => (drawn ? getRecipeReviewIssues(drawn).issues : []), [drawn]);
  if (issues.length === 0) return null;
  const items = issues.length === 1 ? "1 item needs" : `${issues.length} items need`;
  return (
    <SectionCard>
      <SectionHeader
        title="Recipe needs review"
        subtitle={`${items} attention before DIRA can calculate this recipe reliably.`}
        action={<StatusBadge tone="info" label={issues.length} />}
      />
      <ul className="pv-list">
        {issues.map((issue) => (
          <li key={issue.id} className="pv-row">
            <div className="pv-row-text">
              <strong>{issue.title}</strong>
              {issue.kind === "unresolved-identity" && issue.sourceLine !== issue.ingredientName && (
                <small>Recipe line: {issue.sourceLine}</small>
              )}
            </div>
          </li>
        ))}
      </ul>
      {[...new Set(issues.map(({ detail }) => detail))].map((detail) => (
        <p key={detail}>{detail}</p>
      ))}
      <p className="pv-body-muted">
        Correct and save the marked fields. The Review status clears automatically when all required ingredient matches
        are resolved.
      </p>
      {onReview && <SecondaryButton onClick={onReview}>Review now</SecondaryButton>}
    </SectionCard>
  );
}
