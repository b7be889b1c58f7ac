import { readRecipeReaderChoice } from "../../ai/connections/recipeReaderChoice";
import { ONLY_ONE_READER } from "../../ai/reading/recipeReading";
import { normalizeRecognizedAmount } from "../../ai/reading/recognizedAmount";
import type { AutomaticRecipeIngredient, AutomaticRecipeRecognition } from "../../ai/reading/recognizedRecipe";
import { countOf } from "../../base/text";
import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";
import { canAccountRead } from "./accountReaders";
import { changeCapture } from "./changeCapture";
import { markAutomaticRecipeAwaitingDestination, processAutomaticRecipeJob, requestRecipePass } from "./processQueue";
import { isBeingDiscarded } from "./queueSignals";
import { readAutomaticRecipeJob, readUnfinishedRecipeJobs, writeAutomaticRecipeJob } from "./queueStore";
import {
  type AutomaticRecipeJob,
  assertNotDirectWrittenDraft,
  changeJob,
  findRetryTime,
  hasNoRecipe,
  isDirectWrittenRecipeJob,
  needsAccount,
  needsConnection,
} from "./recipeJob";
import { findEditableRecipeBook } from "./saveReading";

// What the user does with a capture that waits.

/** Has a capture read again, unless the service has asked to wait. Another account needn't. */
export async function retryAutomaticRecipeCapture(id: string): Promise<void> {
  const waiting = await readAutomaticRecipeJob(id);
  const isOtherFree = waiting && findRetryTime(waiting) > Date.now() && (await canAccountRead(waiting));
  const isQueued = await changeCapture(id, async (job) => {
    if (!job || !isOpen(job) || job.status === "processing") return false;
    if (job.accountReading && !hasNoRecipe(job.accountReading)) return false;
    const seconds = Math.ceil((findRetryTime(job) - Date.now()) / 1000);
    if (seconds > 0 && !isOtherFree) {
      throw new Error(`AI service is busy. Retry in ${countOf(seconds, "second")}. Your original is saved.`);
    }
    await requeue(job, { aiFailure: undefined, userAiFailure: undefined, allowAi: true, readBy: renewConsent(job) });
    return true;
  });
  if (isQueued) requestRecipePass();
}

/** An approval ends with its connection. Once the user has approved the next one, that counts. */
function renewConsent({ readBy, attempts }: AutomaticRecipeJob): AutomaticRecipeJob["readBy"] {
  if (readBy?.reader !== "minimax" || attempts === 0) return readBy;
  const choice = readRecipeReaderChoice();
  if (choice.reader === "minimax") return choice;
  throw new Error(
    "Approve your MiniMax recipe connection in Account & Connections, then choose Retry. Your photos are kept.",
  );
}

export interface AutomaticRecipeIngredientChoice {
  readonly ingredientId: string;
  readonly quantity?: number | undefined;
  readonly unit?: string | undefined;
  /** The recipe asks for no amount, as with "to taste". */
  readonly presence?: boolean;
}

/** Settles one ingredient that the reading left open. */
export async function resolveAutomaticRecipeIngredient(
  id: string,
  lineIndex: number,
  choice: AutomaticRecipeIngredientChoice,
): Promise<void> {
  await changeCapture(id, async (job) => {
    assertNotDirectWrittenDraft(job?.sourceDraft);
    const row = job?.result?.ingredients.find((candidate) => candidate.lineIndex === lineIndex);
    const ingredient = findConnectedMilIngredientById(choice.ingredientId);
    if (!job?.result || !row || !ingredient || !isOpen(job) || job.status !== "needs-help") {
      throw new Error("This recipe detail is no longer waiting for a choice.");
    }
    const isPresence = choice.presence || row.requirementMode === "presence";
    const amount = normalizeRecognizedAmount(choice.quantity ?? row.quantity, choice.unit ?? row.unit);
    if (!amount && !isPresence) {
      throw new Error("Add the required amount and unit, or retain a printed 'to taste' requirement.");
    }
    const { ingredientId, ingredientName } = ingredient;
    const settled: AutomaticRecipeIngredient = {
      ...row,
      ingredientId,
      ingredientName,
      ...amount,
      ...(isPresence && { requirementMode: "presence" }),
      chosenByUser: true,
      accepted: true,
      reasons: [],
    };
    const ingredients = job.result.ingredients.map((other) => (other === row ? settled : other));
    await takeReading(job, { ...job.result, ingredients });
  });
  requestRecipePass();
}

/** Takes an ingredient out that one reader alone has found. */
export async function leaveOutRecipeIngredient(id: string, lineIndex: number): Promise<void> {
  await changeCapture(id, async (job) => {
    const row = job?.result?.ingredients.find((candidate) => candidate.lineIndex === lineIndex);
    if (!job?.result || !row?.reasons.includes(ONLY_ONE_READER) || !isOpen(job) || job.status !== "needs-help") {
      throw new Error("This recipe detail is no longer waiting for a choice.");
    }
    const { answer, ingredients } = job.result;
    await takeReading(job, {
      ...job.result,
      answer: { ...answer, ingredients: answer.ingredients.toSpliced(lineIndex, 1) },
      ingredients: ingredients
        .filter((other) => other !== row)
        .map((other) => (other.lineIndex > lineIndex ? { ...other, lineIndex: other.lineIndex - 1 } : other)),
    });
  });
  requestRecipePass();
}

/** Accepts a method, servings and times on which the readers disagreed. */
export async function approveAutomaticRecipeReading(id: string): Promise<void> {
  await changeCapture(id, async (job) => {
    if (!job?.result || !isOpen(job) || job.status !== "needs-help") return;
    await takeReading(job, { ...job.result, reasons: [] });
  });
  requestRecipePass();
}

/** Readings that failed for want of a connection go on once there is one. */
export async function resumeAutomaticRecipesAfterConnection(): Promise<void> {
  const isWaiting = (job: AutomaticRecipeJob) => needsConnection(job) || needsAccount(job);
  for (const { id } of (await readUnfinishedRecipeJobs()).filter(isWaiting)) {
    await changeCapture(id, async (job) => {
      if (!job || !isOpen(job) || job.allowAi === false || !isWaiting(job)) return;
      await requeue(job, { aiFailure: undefined, userAiFailure: undefined, attempts: 0 });
    });
  }
}

/** What has become of a capture is on the screen, or the user doesn't want to be told any more. */
export async function noteRecipeNewsSeen(id: string): Promise<void> {
  await changeCapture(id, async (job) => {
    if (job?.isNews) await writeAutomaticRecipeJob(changeJob(job, { isNews: undefined }));
  });
}

const NO_BOOK = "Choose an available editable recipe book.";

/** Remembers a book without saving into it yet. */
export async function stageAutomaticRecipeCaptureBook(id: string, bookId: string): Promise<void> {
  await changeCapture(id, async (job) => {
    assertNotDirectWrittenDraft(job?.sourceDraft);
    if (job?.status === "completed") return;
    if (job?.accountReading && findEditableRecipeBook(bookId)) {
      return writeAutomaticRecipeJob(changeJob(job, { destinationDraftBookId: bookId }));
    }
    const isReady = job?.status === "awaiting-destination" || job?.status === "waiting";
    if (!job?.result?.accepted || !isReady || !findEditableRecipeBook(bookId)) throw new Error(NO_BOOK);
    await writeAutomaticRecipeJob(markAutomaticRecipeAwaitingDestination({ ...job, destinationDraftBookId: bookId }));
  });
}

/** Confirms the book and saves the recipe into it at once. What goes wrong with that is told by the capture. */
export async function setAutomaticRecipeCaptureBook(id: string, bookId: string): Promise<void> {
  await changeCapture(id, async (job) => {
    assertNotDirectWrittenDraft(job?.sourceDraft);
    if (job?.status === "completed") return;
    if (!job?.result?.accepted || !findEditableRecipeBook(bookId)) throw new Error(NO_BOOK);
    const confirmed = await requeue(job, {
      bookId,
      destinationDraftBookId: bookId,
      destinationConfirmedAt: new Date().toISOString(),
    });
    await processAutomaticRecipeJob(confirmed);
  });
  // The import's own draft is deleted by a pass.
  requestRecipePass();
}

function isOpen(job: AutomaticRecipeJob): boolean {
  return !job.discarded && !isBeingDiscarded(job.id) && job.status !== "completed" && !isDirectWrittenRecipeJob(job);
}

async function takeReading(job: AutomaticRecipeJob, reading: AutomaticRecipeRecognition): Promise<void> {
  const accepted = reading.reasons.length === 0 && reading.ingredients.every((row) => row.accepted);
  const result = { ...reading, accepted };
  if (accepted) await requeue(job, { result });
  else await writeAutomaticRecipeJob(changeJob(job, { result }));
}

async function requeue(job: AutomaticRecipeJob, changes: Partial<AutomaticRecipeJob>): Promise<AutomaticRecipeJob> {
  const queued = changeJob(job, { ...changes, status: "queued", retryAfter: 0 });
  await writeAutomaticRecipeJob(queued);
  return queued;
}
