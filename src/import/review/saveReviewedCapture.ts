import type { SavedRecipe } from "../../recipes/recipeRecords";
import { changeCapture } from "../queue/changeCapture";
import { requestRecipePass } from "../queue/processQueue";
import { endWorkOn } from "../queue/queueSignals";
import { writeAutomaticRecipeJob } from "../queue/queueStore";
import { markSavedWithoutAi } from "../queue/recipeJob";
import { findRecipeOfCapture, readRecipeAutomaticCaptureIds } from "../queue/saveReading";
import { type ReviewSave, saveReviewedImport } from "./saveReview";

/**
 * Saves what the user has reviewed of an import that AI was to read, and settles its capture. Another window may have had
 * it read meanwhile: of one import comes one recipe, and what somebody has checked is what it says.
 */
export async function saveReviewedCapture(reviewed: SavedRecipe): Promise<ReviewSave> {
  const { id } = reviewed;
  // A reading would hold the capture for minutes.
  endWorkOn(id);
  const saved = await changeCapture(id, async (job) => {
    const known = findRecipeOfCapture({ id, ...job });
    const captureIds = new Set([...(known ? readRecipeAutomaticCaptureIds(known) : []), id]);
    const importDebug = { ...reviewed.importDebug, automaticRecipeCaptureIds: [...captureIds] };
    const result = await saveReviewedImport({ ...reviewed, importDebug }, known?.id);
    if (result.status !== "refused" && job && !job.discarded) {
      await writeAutomaticRecipeJob(markSavedWithoutAi(job, result.recipe));
    }
    return result;
  });
  // The import's own draft is deleted by a pass.
  requestRecipePass();
  return saved;
}
