import type { AccountTranscription } from "../../ai/accounts/accountStatus";
import { messageOf } from "../../base/errors";
import { cleanCopiedText } from "../answers/answerWrapper";
import { findSeveralRecipes, type RecipeOfText, takeRecipe } from "../text/severalRecipes";
import { buildAccountRecipeDraft } from "./readRecipe";
import {
  type AccountReading,
  type AutomaticRecipeJob,
  changeJob,
  hasNoRecipe,
  listTriedAccounts,
  NEVER,
} from "./recipeJob";

/** The capture with the text that an account has returned, which nothing has been made of yet. */
export function keepAccountTranscription(
  job: AutomaticRecipeJob,
  { text, provider, accountId, modelId, requestId }: AccountTranscription,
): AutomaticRecipeJob {
  const triedBefore = listTriedAccounts(job.accountReading);
  return changeJob(job, {
    accountReading: {
      ...{ text, provider, accountId, modelId, requestId },
      ...(triedBefore.length > 0 && { triedBefore: [...new Set(triedBefore)] }),
    },
    // What the reading engine has found before no longer counts.
    result: undefined,
    destinationConfirmedAt: undefined,
    message: "Text read. Preparing your recipe…",
  });
}

/** The capture with the recipe that stands in its text, for the user to review, or with what is wrong with the text. */
export async function prepareAccountRecipe(job: AutomaticRecipeJob): Promise<AutomaticRecipeJob> {
  const { recipe: _recipe, refusal: _refusal, isEdited: _isEdited, ...reading } = job.accountReading!;
  const review = (found: Partial<AccountReading>, message: string) =>
    changeJob(job, { accountReading: { ...reading, ...found }, status: "needs-help", retryAfter: NEVER, message });
  const text = readAccountText(reading);
  if (findRecipesToChoose(reading).length > 0) return review({}, "Text read. Choose the recipe that you want.");
  try {
    const recipe = await buildAccountRecipeDraft(
      job,
      reading.chosenTitle ? takeRecipe(cleanCopiedText(text), reading.chosenTitle) : text,
    );
    return review({ recipe }, "Recipe ready. Check it, then choose Edit or Save.");
  } catch (error) {
    const refusal = messageOf(error, "Check the recipe title, ingredients and method, then try again.");
    return review({ refusal }, describeUnreadText({ ...reading, refusal }));
  }
}

export function describeUnreadText(reading: AccountReading): string {
  return hasNoRecipe(reading)
    ? "No recipe was found in this text."
    : "Text read and kept. Choose Edit to check the recipe text before saving.";
}

/** The recipes between which the user still has to choose. */
export function findRecipesToChoose(reading: AccountReading): readonly RecipeOfText[] {
  return reading.chosenTitle === undefined ? findSeveralRecipes(cleanCopiedText(readAccountText(reading))) : [];
}

/** The text that the recipe is made of. */
export function readAccountText({ text, workingText }: AccountReading): string {
  return workingText ?? text;
}
