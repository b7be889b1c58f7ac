import { parseAutomaticAnswerObject, requireExactAnswerKeys } from "./answerForms";
import { type AutomaticRecognitionOptions, runIndependentReaders, voteIndependentAnswers } from "./independentReaders";
import {
  type AnsweredIdentity,
  getIngredientCataloguePrompt,
  resolveAnsweredIngredientIdentity,
} from "./ingredientAnswers";

const LONGEST_DESCRIPTION = 8000;
const INSTRUCTIONS = [
  "Interpret the supplied product/recipe description.",
  'Return exactly {"ingredientId": string|null} and no other fields.',
  "Do not guess when two genuinely different ingredients remain possible.",
].join(" ");

/** The food of the catalogue that a product's name means, where readers agree on one. */
export async function recognizeIngredientIdentity(
  description: string,
  options: AutomaticRecognitionOptions = {},
): Promise<AnsweredIdentity | undefined> {
  const text = description.trim();
  if (text === "" || text.length > LONGEST_DESCRIPTION) throw new Error("Provide a product or ingredient description.");
  const { answers, threshold } = await runIndependentReaders(
    {
      photos: [],
      text,
      prompt: `${getIngredientCataloguePrompt()}\n${INSTRUCTIONS}`,
      parse: (rawAnswer) => {
        const answer = parseAutomaticAnswerObject(rawAnswer);
        requireExactAnswerKeys(answer, ["ingredientId"]);
        return { food: resolveAnsweredIngredientIdentity(answer.ingredientId, text) };
      },
    },
    options,
  );
  return voteIndependentAnswers(answers, ({ food }) => food?.ingredientId ?? "?", threshold)?.food;
}
