import { isRecord, parseJson } from "../../base/guards";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { keepWindowValue, readWindowValue, requireWindowValue } from "../../storage/windowStore";

/** What the user has changed in a review. The rest is in its draft. */
export type ReviewEdits = Partial<SavedRecipe>;

const KEPT_REVIEW_KEY = "provendi.import-review.v1";

export function findReviewEdits(draft: SavedRecipe, recipe: SavedRecipe): ReviewEdits {
  const names = Object.keys(recipe) as (keyof SavedRecipe)[];
  return Object.fromEntries(names.filter((name) => recipe[name] !== draft[name]).map((name) => [name, recipe[name]]));
}

/**
 * Notes that this window reviews the draft in the form. There it stays, also when the device has an AI account by the
 * next time: AI would begin from the start, and what the user has changed would be lost.
 */
export function markReview(id: string): void {
  keepWindowValue(KEPT_REVIEW_KEY, write(id, {}));
}

/** Keeps the changes, too, while the page is away. Throws when the window has no room for them. */
export function keepReview(id: string, edits: ReviewEdits): void {
  requireWindowValue(KEPT_REVIEW_KEY, write(id, edits));
}

export function readKeptReview(id: string): ReviewEdits | undefined {
  const kept = parseJson(readWindowValue(KEPT_REVIEW_KEY) ?? "");
  return isRecord(kept) && kept.id === id && isRecord(kept.edits) ? kept.edits : undefined;
}

const write = (id: string, edits: ReviewEdits) => JSON.stringify({ id, edits });
