import { readSourceRecord } from "../../storage/media/records/sourceMedia";
import { readAutomaticRecipeQueue } from "./queueStore";
import { type AutomaticRecipeJob, nameJob } from "./recipeJob";

interface CapturesForBackup {
  /** Each with all of its photos, whose records have its id. */
  readonly captures: readonly AutomaticRecipeJob[];
  /** The names of those that can't be backed up, since their photos are gone. */
  readonly incomplete: readonly string[];
}

/** What a backup holds of the queue. One damaged capture keeps nothing else from being backed up. */
export async function readRecipeCapturesForBackup(): Promise<CapturesForBackup> {
  const captures: AutomaticRecipeJob[] = [];
  const incomplete: string[] = [];
  for (const job of await readAutomaticRecipeQueue()) {
    const isWhole = job.imageCount === 0 || (await countPhotos(job.id)) === job.imageCount;
    if (isWhole) captures.push(job);
    // The photos of a finished capture went with its recipe.
    else if (job.status === "completed") captures.push({ ...job, imageCount: 0 });
    else incomplete.push(nameJob(job));
  }
  return { captures, incomplete };
}

async function countPhotos(id: string): Promise<number> {
  const record = await readSourceRecord(id);
  return (record?.mediaObjects ?? record?.imageDataUrls ?? []).length;
}
