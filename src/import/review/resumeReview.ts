import type { Page } from "../../shell/pagePart";
import { resumeForm } from "../../shell/resumeForm";
import { isUnfinishedReview, UNFINISHED_REVIEW } from "./unfinishedReview";

/** What another application has shared comes first. */
const IS_SHARED = /[?&]shared(?:Capture|Product)=1/;

/** An import that was under review when the browser ended comes back with the app. */
export default function resumeReview(page: Page): undefined {
  if (IS_SHARED.test(location.search)) return;
  resumeForm(page, UNFINISHED_REVIEW, isUnfinishedReview, (form) => page.actions.resumeImportReview?.(form));
}
