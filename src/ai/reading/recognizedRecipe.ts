import type { ReaderAttempt } from "./independentReaders";
import type { RecipeReadingAnswer } from "./recipeAnswer";

/** One recipe as AI has read it, with what the user should look at. */
export interface AutomaticRecipeRecognition {
  readonly answer: RecipeReadingAnswer;
  /** One for each ingredient line of the answer, in its order. */
  readonly ingredients: readonly AutomaticRecipeIngredient[];
  /** Nothing is left to ask. */
  readonly accepted: boolean;
  /** What is unclear about the recipe as a whole. */
  readonly reasons: readonly string[];
  readonly attempts: readonly ReaderAttempt[];
}

export interface AutomaticRecipeIngredient {
  readonly lineIndex: number;
  readonly sourceLine: string;
  readonly ingredientId?: string;
  readonly ingredientName?: string;
  /** What the recipe needs, in g, ml or a count. */
  readonly quantity?: number;
  readonly unit?: string;
  readonly originalQuantity?: number;
  readonly originalUnit?: string;
  /** The recipe only asks that there is some, such as "to taste". */
  readonly requirementMode?: "presence";
  /** The user has answered for it: nobody reads it again. */
  readonly chosenByUser?: true;
  readonly accepted: boolean;
  readonly reasons: readonly string[];
}

export interface ParsedRecipeAnswer {
  readonly answer: RecipeReadingAnswer;
  readonly ingredients: readonly AutomaticRecipeIngredient[];
}
