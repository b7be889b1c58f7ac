import type { Page } from "../../shell/pagePart";
import { resumeForm } from "../../shell/resumeForm";
import { isUnfinishedReview, UNFINISHED_REVIEW } from "../unfinishedReview";

/** A product that was being corrected when its page ended, or left for a sign-in, comes back with the app. */
export default function resumeReview(page: Page): undefined {
  resumeForm(page, UNFINISHED_REVIEW, isUnfinishedReview, (form) => page.actions.resumeProductReview?.(form));
}
