import type { UserAiFailureInfo } from "../../ai/accounts/accountFailure";
import type { AccountTranscription } from "../../ai/accounts/accountStatus";
import type { RecipeReaderSettings } from "../../ai/connections/recipeReaderChoice";
import type { AutomaticAiFailureInfo } from "../../ai/reading/automaticFailure";
import type { AutomaticRecipeRecognition } from "../../ai/reading/recognizedRecipe";
import { isOneOf } from "../../base/guards";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { isDirectWrittenRecipeDraft } from "../drafts/importDraft";

export const JOB_STATUSES = [
  "queued",
  /** Being read or saved. Found by a later pass, it was interrupted. */
  "processing",
  /** Until `retryAfter`, or until the user asks for it. */
  "waiting",
  "needs-help",
  /** Read, and without a book that the user has confirmed. */
  "awaiting-destination",
  "completed",
] as const;

/** One recipe on its way from its photos or its text into a recipe book. */
export interface AutomaticRecipeJob {
  /** Its photos are stored as the source photos of this id. */
  readonly id: string;
  readonly bookId: string;
  /** What it is read from, where it isn't read from photos. */
  readonly text: string;
  readonly imageCount: number;
  /** Stored without permission to use AI, until the user gives it. Absent counts as allowed. */
  readonly allowAi?: boolean;
  readonly status: (typeof JOB_STATUSES)[number];
  /** What the user reads of its state. */
  readonly message: string;
  /** How often it was begun. */
  readonly attempts: number;
  /** When it is due, in milliseconds since 1970; `NEVER` while only the user can go on. */
  readonly retryAfter: number;
  readonly createdAt: string;
  readonly updatedAt: string;
  /** The one reader that the user has chosen for it. Without a choice, whatever is connected reads it. */
  readonly readBy?: ChosenRecipeReader;
  readonly aiFailure?: AutomaticAiFailureInfo;
  /** Why one of the user's own accounts could not read it. */
  readonly userAiFailure?: UserAiFailureInfo;
  readonly accountReading?: AccountReading;
  /** The import that it came from, without pictures. */
  readonly sourceDraft?: SavedRecipe;
  /** The import's own draft, as long as that has to be deleted. */
  readonly importDraftId?: string;
  /** The book that the user has picked but not confirmed. */
  readonly destinationDraftBookId?: string;
  readonly destinationConfirmedAt?: string;
  readonly result?: AutomaticRecipeRecognition;
  readonly savedRecipeId?: string;
  /** Its reading has come to an end, and the user hasn't seen that yet. */
  readonly isNews?: boolean;
  /** All that is left of a capture that the user has thrown away. */
  readonly discarded?: boolean;
  readonly discardCleanupPending?: boolean;
  readonly discardSourceMediaIds?: readonly string[];
}

export type ChosenRecipeReader = Exclude<RecipeReaderSettings, { reader?: undefined }> | { readonly reader: "poe" };

/** What one of the user's own AI accounts has read. Its text is stored before anything is made of it. */
export interface AccountReading extends AccountTranscription {
  /** The text as the user has corrected it. */
  readonly workingText?: string;
  /** Which of several recipes in the text the user wants; the empty title is for all as one. */
  readonly chosenTitle?: string;
  readonly recipe?: SavedRecipe;
  /** The user has corrected the recipe since it was made of the text. */
  readonly isEdited?: true;
  /** Why the text has to be corrected before it becomes a recipe. */
  readonly refusal?: string;
  /** The accounts that were asked before this one and found no recipe in the photos. */
  readonly triedBefore?: readonly string[];
}

export const NEVER = Number.MAX_SAFE_INTEGER;
export const MOST_PAGES = 12;

/** Recipes that came in writing go through the import's own review. A queue of an earlier version may hold some. */
export function isDirectWrittenRecipeJob({ sourceDraft }: AutomaticRecipeJob): boolean {
  return sourceDraft !== undefined && isDirectWrittenRecipeDraft(sourceDraft);
}

export function assertNotDirectWrittenDraft(draft: SavedRecipe | undefined): void {
  if (!draft || !isDirectWrittenRecipeDraft(draft)) return;
  throw new Error(
    "Open this imported recipe in Review, then choose Edit or Save. Its original ingredients and instructions are kept.",
  );
}

/** Whether somebody else may read the photos: no recipe came of the text that is there, and nobody has worked on it. */
export function hasNoRecipe(reading: AccountReading | undefined): boolean {
  return reading?.refusal !== undefined && reading.workingText === undefined;
}

export function listTriedAccounts(reading: AccountReading | undefined): readonly string[] {
  return reading ? [...(reading.triedBefore ?? []), reading.accountId] : [];
}

/** Whether only its saving is left. A reading by the user's own account is reviewed first, which confirms its book. */
export function isReadyToSave({ result, accountReading, destinationConfirmedAt }: AutomaticRecipeJob): boolean {
  return result?.accepted === true || (accountReading?.recipe !== undefined && destinationConfirmedAt !== undefined);
}

/** Whether the reading failed for want of a connection that works. */
export function needsConnection({ status, aiFailure }: AutomaticRecipeJob): boolean {
  return status === "waiting" && aiFailure?.kind === "auth";
}

/** Whether it waits for one of the user's own accounts to be connected. A chosen reader also needs a new approval. */
export function needsAccount({ status, userAiFailure, readBy }: AutomaticRecipeJob): boolean {
  return status === "waiting" && userAiFailure?.kind === "authentication" && !readBy;
}

/** Whether its reader has nothing left to read with: no credit, or no free requests for hours, which names no time. */
export function needsCredit({ status, aiFailure, userAiFailure, readBy }: AutomaticRecipeJob): boolean {
  const { kind, retryNotBefore } = aiFailure ?? {};
  const isUsedUp = isOneOf(kind, ["payment", "account-limit"]) || (kind === "rate-limit" && !retryNotBefore);
  return status === "waiting" && !readBy && (isUsedUp || userAiFailure?.kind === "billing");
}

/** Whether nothing came of its photos, and nobody here reads them before the user asks for it. */
export function isLeftUnread({ status, retryAfter, result, accountReading }: AutomaticRecipeJob): boolean {
  return status === "waiting" && retryAfter === NEVER && !result && !accountReading;
}

/** What a user mends in Account & Connections. Google's reader has its own messages for it, without a code. */
const ACCOUNT_TROUBLE = ["authentication", "not-eligible", "billing", "unsupported"] as const;

export function leadsToAccounts({ status, userAiFailure, readBy }: AutomaticRecipeJob): boolean {
  return status === "waiting" && (isOneOf(userAiFailure?.kind, ACCOUNT_TROUBLE) || readBy?.reader === "google-drive");
}

/** Whether the import that it came from can be reviewed as it was written, where AI doesn't read it. */
export function canReviewWithoutAi({ status, result, imageCount, sourceDraft }: AutomaticRecipeJob): boolean {
  return status === "waiting" && !result?.accepted && imageCount === 0 && sourceDraft !== undefined;
}

/** The capture whose import the user has reviewed and saved, whatever AI has made of it. */
export function markSavedWithoutAi(job: AutomaticRecipeJob, { id, title }: SavedRecipe): AutomaticRecipeJob {
  const read = { result: undefined, accountReading: undefined, aiFailure: undefined, userAiFailure: undefined };
  return changeJob(job, {
    ...read,
    ...(job.sourceDraft && { sourceDraft: { ...job.sourceDraft, title } }),
    isNews: undefined,
    status: "completed",
    savedRecipeId: id,
    retryAfter: 0,
    message: `“${title}” saved.`,
  });
}

/** What becomes of a capture that is left as it is. `isTaken` says that another device has taken it on. */
export function describeKeeping(job: AutomaticRecipeJob | undefined, isInHousehold: boolean, isTaken = false): string {
  const { status, allowAi, result, retryAfter = NEVER, imageCount = 0 } = job ?? {};
  const isSavedAgain = status === "waiting" && result?.accepted && retryAfter < NEVER;
  if (status === "queued" || status === "processing" || isSavedAgain || isTaken) {
    return "Keep it for later, and it goes on by itself: you find it in Scan history.";
  }
  if (job && allowAi !== false && (needsConnection(job) || needsAccount(job))) {
    const elsewhere = isInHousehold && imageCount > 0 ? ", here or on another device of your household" : "";
    return `Keep it for later, and it goes on once an AI account is connected${elsewhere}. You find it in Scan history.`;
  }
  return "Keep it for later. You find it in Scan history.";
}

/** The earliest time for another reading, in milliseconds since 1970; 0 where nobody has named one. */
export function findRetryTime({ aiFailure, userAiFailure }: AutomaticRecipeJob): number {
  return userAiFailure?.retryAt ?? userAiFailure?.resetAt ?? aiFailure?.retryNotBefore ?? 0;
}

export function nameJob({ result, accountReading, sourceDraft }: AutomaticRecipeJob): string {
  return accountReading?.recipe?.title || result?.answer.recipeName || sourceDraft?.title || "Recipe photograph";
}

/** The job with these changes, as of now. Members that are undefined go. */
export function changeJob(job: AutomaticRecipeJob, changes: Partial<AutomaticRecipeJob>): AutomaticRecipeJob {
  const changed = { ...job, updatedAt: new Date().toISOString(), ...changes };
  return Object.fromEntries(Object.entries(changed).filter(([, member]) => member !== undefined)) as never;
}

/** The recipe without the pictures in it, which are stored on their own. */
export function withoutEmbeddedPictures(draft: SavedRecipe): SavedRecipe {
  const { originalRecipeImageUrl: _first, originalRecipeImageUrls: _all, ...recipe } = draft;
  return { ...recipe, thumbnailUrl: draft.thumbnailUrl.startsWith("data:") ? "" : draft.thumbnailUrl };
}
