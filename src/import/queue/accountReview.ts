import { keepUnchanged } from "../../base/reuse";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { prepareAccountRecipe, readAccountText } from "./accountReading";
import { changeCapture } from "./changeCapture";
import { processAutomaticRecipeJob, requestRecipePass } from "./processQueue";
import { isBeingDiscarded } from "./queueSignals";
import { writeAutomaticRecipeJob } from "./queueStore";
import { type AccountReading, type AutomaticRecipeJob, changeJob, NEVER } from "./recipeJob";
import { findEditableRecipeBook, findRecipeOfCapture } from "./saveReading";

// What the user does with a recipe that one of the own AI accounts has read. Each step is told what stood on the screen,
// since another window may have changed the capture meanwhile.

const MOST_ROWS = 180;

/** Makes the recipe anew of a corrected text, which is kept also when it isn't one yet. Gives the reading from then on. */
export function processAccountRecipeText(id: string, seen: AccountReading, text: string): Promise<AccountReading> {
  return changeCapture(id, async (found) => {
    const job = openForEditing(found, seen);
    const prepared = await prepareAccountRecipe({ ...job, accountReading: { ...seen, workingText: text } });
    await writeAutomaticRecipeJob(prepared);
    return prepared.accountReading!;
  });
}

/** Makes the recipe of one of several in the text. */
export function chooseAccountRecipe(id: string, seen: AccountReading, chosenTitle: string): Promise<void> {
  return changeCapture(id, async (found) => {
    const job = openForEditing(found, seen);
    await writeAutomaticRecipeJob(await prepareAccountRecipe({ ...job, accountReading: { ...seen, chosenTitle } }));
  });
}

/** Keeps what the user has changed in the recipe, which isn't saved yet. Gives the reading as it stands from then on. */
export async function stageAccountRecipeDraft(
  id: string,
  seen: AccountReading,
  recipe: SavedRecipe,
): Promise<AccountReading> {
  const { title, ingredients, instructions } = recipe;
  const isWhole = title && [ingredients, instructions].every(({ length }) => length > 0 && length <= MOST_ROWS);
  if (!isWhole) throw new Error("Keep a recipe name, ingredients and method before saving changes.");
  const accountReading = { ...seen, recipe: { ...recipe, id }, isEdited: true } as const;
  await changeCapture(id, async (found) => {
    const edited = changeJob(openForEditing(found, seen), {
      accountReading,
      status: "needs-help",
      retryAfter: NEVER,
      message: "Changes kept. Check the recipe, then choose Save.",
    });
    await writeAutomaticRecipeJob(edited);
  });
  return accountReading;
}

/** Saves the recipe as it was reviewed, once. What goes wrong with that is told by the capture. */
export async function saveReviewedAccountRecipeCapture(
  id: string,
  seen: AccountReading,
  bookId: string,
): Promise<void> {
  await changeCapture(id, async (found) => {
    if (found?.status === "completed" && isSame(found.accountReading, seen)) return;
    const job = open(found, seen);
    if (!findEditableRecipeBook(bookId)) throw new Error("Choose an available editable recipe book before saving.");
    const confirmed = changeJob(job, {
      bookId,
      destinationDraftBookId: bookId,
      destinationConfirmedAt: new Date().toISOString(),
      status: "queued",
      retryAfter: 0,
    });
    await writeAutomaticRecipeJob(confirmed);
    await processAutomaticRecipeJob(confirmed);
  });
  // The import's own draft is deleted by a pass.
  requestRecipePass();
}

const ALREADY_SAVED =
  "This recipe has already been saved. Your latest changes were not saved. Open the saved recipe to make these changes.";

/** The capture, if it is under review and still as the user has seen it. */
function open(job: AutomaticRecipeJob | undefined, seen: AccountReading): AutomaticRecipeJob {
  if (job && !job.discarded && !job.accountReading) {
    throw new Error("Another reader has read this recipe meanwhile. Close Edit and check it.");
  }
  if (!job?.accountReading || job.discarded || isBeingDiscarded(job.id)) {
    throw new Error("This recipe capture is no longer available.");
  }
  if (job.status === "completed") throw new Error(ALREADY_SAVED);
  if (readAccountText(job.accountReading) !== readAccountText(seen)) {
    throw new Error("The recipe text changed. Close Edit and check it again.");
  }
  if (isSame(job.accountReading, seen)) return job;
  throw new Error("This recipe review changed elsewhere. Close Edit and check the current recipe.");
}

/** A save that was cut off may have left the recipe in its book, where it has to be edited from then on. */
function openForEditing(job: AutomaticRecipeJob | undefined, seen: AccountReading): AutomaticRecipeJob {
  const opened = open(job, seen);
  if (findRecipeOfCapture(opened)) throw new Error(ALREADY_SAVED);
  return opened;
}

function isSame(stored: AccountReading | undefined, seen: AccountReading): boolean {
  return stored !== undefined && keepUnchanged(stored, seen) === stored;
}
