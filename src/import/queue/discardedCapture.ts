import { isFilledText } from "../../base/guards";
import { readRecipeVault } from "../../recipes/vault/vaultStore";
import { removeRecipeSourceMedia } from "../../storage/media/records/sourceMedia";
import { readShownPhotos } from "../../storage/media/records/unusedPictures";
import { recordIdOf } from "../../storage/photoNames";
import { changeCapture } from "./changeCapture";
import { beginDiscard } from "./queueSignals";
import { readAutomaticRecipeJob, readAutomaticRecipeQueue, writeAutomaticRecipeJob } from "./queueStore";
import { type AutomaticRecipeJob, changeJob, isDirectWrittenRecipeJob, NEVER } from "./recipeJob";
import { findEditableRecipeBook, findRecipeOfCapture, readRecipeAutomaticCaptureIds } from "./saveReading";
import { isCaptureId } from "./soundJob";

export interface AutomaticRecipeDiscardResult {
  /** A recipe was made of the capture. It stays, with its photos. */
  readonly saved: boolean;
  /** The book that the recipe was meant for, if recipes may be put into it. */
  readonly bookId: string;
}

/** Throws a capture away with its photos. Whatever reads it at this moment, in any window, ends at once. */
export async function discardAutomaticRecipeCapture(id: string): Promise<AutomaticRecipeDiscardResult> {
  if (!isCaptureId(id)) throw new Error("This recipe scan could not be identified.");
  const before = await readAutomaticRecipeJob(id);
  if (before && isDirectWrittenRecipeJob(before)) return describe(before, before.savedRecipeId !== undefined);
  // Comes first: whoever reads the capture holds its lock for minutes.
  const keep = findRecipeOfCapture({ id, ...before }) ? () => {} : beginDiscard(id);
  try {
    return await changeCapture(id, async (job) => {
      const recipe = findRecipeOfCapture({ id, ...job });
      if (recipe) {
        keep();
        const message = "Saved recipe kept. Unsaved changes discarded.";
        const saved = { status: "completed", savedRecipeId: recipe.id, retryAfter: 0, message } as const;
        if (job && job.status !== "completed") await writeAutomaticRecipeJob(changeJob(job, saved));
        return describe(job, true);
      }
      if (!job?.discarded) await writeAutomaticRecipeJob(createDiscardRecord(id, job));
      const discarded = await readAutomaticRecipeJob(id);
      if (discarded?.discardCleanupPending) await finishAutomaticRecipeDiscard(discarded);
      return describe(job, false);
    });
  } catch (error) {
    const isDiscarded = await readAutomaticRecipeJob(id).then(
      (job) => job?.discarded === true,
      () => true,
    );
    if (!isDiscarded) keep();
    throw error;
  }
}

function describe(job: AutomaticRecipeJob | undefined, saved: boolean): AutomaticRecipeDiscardResult {
  return { saved, bookId: findEditableRecipeBook(job?.destinationDraftBookId ?? job?.bookId)?.id ?? "" };
}

/** What remains of a capture, so that no other window brings it back. */
function createDiscardRecord(id: string, job: AutomaticRecipeJob | undefined): AutomaticRecipeJob {
  const now = new Date().toISOString();
  const { bookId } = describe(job, false);
  const mediaIds = [id, ...(job?.discardSourceMediaIds ?? []), job?.sourceDraft?.originalRecipeMediaId];
  return {
    id,
    bookId,
    ...(bookId && { destinationDraftBookId: bookId }),
    ...(job?.importDraftId && { importDraftId: job.importDraftId }),
    discarded: true,
    discardCleanupPending: true,
    discardSourceMediaIds: [...new Set(mediaIds.filter(isFilledText))].slice(0, 2),
    allowAi: false,
    text: "",
    imageCount: 0,
    status: "waiting",
    message: "Recipe discarded.",
    attempts: 0,
    retryAfter: NEVER,
    createdAt: job?.createdAt ?? now,
    updatedAt: now,
  };
}

/** Removes the photos of a discarded capture, but for those that a recipe or another capture shows. */
export async function finishAutomaticRecipeDiscard(job: AutomaticRecipeJob): Promise<void> {
  const others = (await readAutomaticRecipeQueue()).filter((other) => other.id !== job.id);
  const recipes = readRecipeVault().value;
  const shown = readShownPhotos();
  // While records can't be read, nobody knows what they show. A later pass asks again.
  if (!shown) return;
  for (const mediaId of job.discardSourceMediaIds ?? [job.id]) {
    const isShown =
      shown.has(recordIdOf({ kind: "recipe-source-media", id: mediaId })) ||
      recipes.some((recipe) => readRecipeAutomaticCaptureIds(recipe).includes(mediaId)) ||
      others.some(
        (other) =>
          other.sourceDraft?.originalRecipeMediaId === mediaId || (other.id === mediaId && other.imageCount > 0),
      );
    if (!isShown) await removeRecipeSourceMedia(mediaId);
  }
  await writeAutomaticRecipeJob({ ...job, discardCleanupPending: false });
}
