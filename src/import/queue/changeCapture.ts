import { assertDataEpochCurrent, readDataEpoch } from "../../storage/dataEpoch";
import { withRecipeCaptureLock, withRecipeCommitLock } from "../../storage/locks";
import { readAutomaticRecipeJob } from "./queueStore";
import type { AutomaticRecipeJob } from "./recipeJob";

/**
 * Changes one capture as it stands now, while nobody reads it and no backup, restore or erasure is under way. Fails when
 * the device's data was erased since it was asked for.
 */
export function changeCapture<T>(id: string, change: (job: AutomaticRecipeJob | undefined) => Promise<T>): Promise<T> {
  const epoch = readDataEpoch();
  return withRecipeCaptureLock(id, () =>
    withRecipeCommitLock(async () => {
      assertDataEpochCurrent(epoch);
      const job = await readAutomaticRecipeJob(id);
      assertDataEpochCurrent(epoch);
      return change(job);
    }),
  );
}
