import type { KeptValue } from "../../../shell/kept";
import type { UnfinishedForm } from "../../../storage/unfinishedForms";
import type { SlipReview } from "./unfinishedReview";

/** What a slip is reviewed for: a saved trip, the purchase that begins with it, or what was left when its page ended. */
export type ReviewAim =
  | { readonly kind: "trip"; readonly tripId: string }
  | { readonly kind: "purchase" }
  | { readonly kind: "resumed"; readonly form: UnfinishedForm<SlipReview> };

export const reviewAim: KeptValue<ReviewAim | null> = { initial: null };
