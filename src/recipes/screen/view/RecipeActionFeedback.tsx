import { Notice } from "../../../shell/ui";

export interface RecipeOutcome {
  readonly message: string;
  readonly tone: "success" | "danger";
}

type RecipeActionFeedbackProps = { notice: RecipeOutcome | undefined; onDismiss: () => void };

/** What an action on the recipe came to. It stays in sight while the recipe is scrolled. */
export function RecipeActionFeedback({ notice, onDismiss }: RecipeActionFeedbackProps) {
  if (!notice) return null;
  return (
    <Notice
      tone={notice.tone}
      className="pv-recipe-feedback"
      dismissLabel="Dismiss recipe action message"
      onDismiss={onDismiss}
    >
      <div>{notice.message}</div>
    </Notice>
  );
}
