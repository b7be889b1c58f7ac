import type { RecipeReadingAnswer } from "../../ai/reading/recipeAnswer";

/** What a recipe's text consists of besides its title and its facts. */
export type RecipeLists = Pick<RecipeReadingAnswer, "ingredients" | "instructions" | "notes">;

const HEADINGS: readonly (readonly [keyof RecipeLists, RegExp])[] = [
  ["ingredients", /^ingredients?\s*:?$/i],
  ["instructions", /^(?:method|instructions?|directions|steps)\s*:?$/i],
  ["notes", /^(?:(?:recipe )?notes?|tips?)\s*:?$/i],
];

/** The list that a line is the heading of. */
export function findSection(line: string): keyof RecipeLists | undefined {
  return HEADINGS.find(([, heading]) => heading.test(line))?.[0];
}

/** «2. Stir well» without its number. */
export function withoutStepNumber(line: string): string {
  return line.replace(/^\d{1,3}[.)]\s*(?=\p{L})/u, "");
}
