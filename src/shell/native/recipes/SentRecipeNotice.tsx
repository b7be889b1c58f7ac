import { BookOpen } from "lucide-react";
import { Notice, SecondaryButton } from "../../ui";
import type { ImportQueueNotice } from "./sentRecipes";

/** Says why a recipe that was sent here doesn't open yet. */
export default function SentRecipeNotice({ text, onReviewNext }: ImportQueueNotice) {
  return (
    <Notice tone="info">
      <BookOpen />
      <p>{text}</p>
      {onReviewNext && (
        <SecondaryButton className="pv-compact" onClick={onReviewNext}>
          Review next recipe
        </SecondaryButton>
      )}
    </Notice>
  );
}
