import { X } from "lucide-react";
import { IconButton } from "../../../shell/ui";

/** The outcome of an action on the recipe. */
export interface Notice {
  readonly message: string;
  readonly tone: "success" | "danger";
}

/** Stays in sight while the recipe is scrolled. */
export function RecipeActionFeedback({ notice, onDismiss }: { notice: Notice | undefined; onDismiss: () => void }) {
  if (!notice) return null;
  return (
    <div className={`pv-notice pv-recipe-feedback pv-tone-${notice.tone}`}>
      <div role={notice.tone === "danger" ? "alert" : "status"}>{notice.message}</div>
      <IconButton aria-label="Dismiss recipe action message" title="Dismiss" onClick={onDismiss}>
        <X />
      </IconButton>
    </div>
  );
}
