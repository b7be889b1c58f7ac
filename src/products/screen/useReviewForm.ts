import { useCallback, useState } from "react";
import { isSameValue } from "../../base/sameValue";
import { findOwnCurrency } from "../../prices/ownCurrency";
import { suggestValues } from "../compare/comparedSources";
import type { ReviewSubject } from "../inbox/reviewSubject";
import { createReviewForm, type ReviewForm } from "../reviewForm";

/** What is typed of a product, beginning with what is known of it. */
export function useReviewForm({ profile, record, values }: ReviewSubject, unfinished: ReviewForm | undefined) {
  const [{ opened, form }, setForms] = useState(() => {
    const known = { ...createReviewForm(profile, record, findOwnCurrency() ?? ""), ...values };
    return { opened: known, form: { ...known, ...unfinished } };
  });
  return {
    form,
    isTyped: !isSameValue(form, opened),
    set: useCallback(
      (changed: Partial<ReviewForm>) => setForms((now) => ({ ...now, form: { ...now.form, ...changed } })),
      [],
    ),
    /** Leaves alone what somebody has touched. */
    suggest: useCallback((read: Partial<ReviewForm>) => setForms((now) => suggestValues(now, read)), []),
  };
}
