import { isListOf } from "../base/guards";
import { keptElsewhere, type SubjectBackup } from "../storage/subjectBackup";
import { readRecipeCapturesForBackup } from "./queue/backupCaptures";
import { type AutomaticRecipeJob, nameJob } from "./queue/recipeJob";
import { restoreAutomaticRecipeQueue } from "./queue/restoreQueue";
import { isAutomaticRecipeJob } from "./queue/soundJob";

const importBackup: SubjectBackup = {
  elsewhere: [
    keptElsewhere<readonly AutomaticRecipeJob[]>({
      place: "automaticKitchen/recipes",
      isValid: (value) => isListOf(value, isAutomaticRecipeJob),
      invalid:
        "The backup contains invalid saved recipe capture data. Your existing recipes and captures were not changed.",
      read: async () => {
        const { captures, incomplete } = await readRecipeCapturesForBackup();
        return { value: captures, leftOut: incomplete };
      },
      replace: (captures = [], since) => restoreAutomaticRecipeQueue(captures, since),
      photosOf: (captures) =>
        captures.filter(({ imageCount }) => imageCount > 0).map(({ id }) => ({ kind: "recipe-source-media", id })),
      without: (captures, lost) => ({
        value: captures.filter(({ id }) => !lost.has(id)),
        leftOut: captures.filter(({ id }) => lost.has(id)).map(nameJob),
      }),
    }),
  ],
};
export default importBackup;
