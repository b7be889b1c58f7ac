import { isFilledText } from "../../base/guards";
import { resolveRecipeIngredientIdentities } from "../recipeIngredients";
import type { RecipeIngredient, SavedRecipe } from "../recipeRecords";
import { getRowLine, joinRowText } from "./ingredientRow";

/** What keeps a recipe from being compared with the pantry, in the order of its ingredients. */
export interface RecipeReviewIssues {
  readonly needsReview: boolean;
  readonly issueCount: number;
  readonly issues: readonly RecipeReviewIssue[];
}

export type RecipeReviewIssue = {
  readonly id: string;
  readonly title: string;
  /** The explanation for the user. */
  readonly detail: string;
} & (
  | { readonly kind: "missing-ingredient-list" }
  | {
      readonly kind: "unresolved-identity";
      readonly ingredientIndex: number;
      readonly ingredientName: string;
      /** The line that the row came from. */
      readonly sourceLine: string;
    }
);

const NO_INGREDIENTS: RecipeReviewIssue = {
  id: "missing-ingredient-list",
  kind: "missing-ingredient-list",
  title: "No usable ingredient list",
  detail: "Add the recipe ingredients so Provendi can match them to All ingredients and check what you have in stock.",
};

const NO_CLEAR_MATCH =
  "Provendi could not find a clear match for this required ingredient. Choose the matching item from All ingredients below. If the source line contains several ingredients, add a separate row for each one. Mark it Optional only when the recipe can truly be made without it.";

export function getRecipeReviewIssues({ ingredients }: Pick<SavedRecipe, "ingredients">): RecipeReviewIssues {
  const issues = ingredients.some(isRequired) ? findUnresolvedRows(ingredients) : [NO_INGREDIENTS];
  return { needsReview: issues.length > 0, issueCount: issues.length, issues };
}

function findUnresolvedRows(rows: readonly RecipeIngredient[]): RecipeReviewIssue[] {
  if (rows.every((row) => !isRequired(row) || isMatched(row))) return [];
  return resolveRecipeIngredientIdentities(rows).flatMap(({ status }, ingredientIndex) => {
    const row = rows[ingredientIndex]!;
    if (!isRequired(row) || isMatched(row) || status === "accepted") return [];
    const name = row.name.trim();
    return {
      id: `unresolved-identity-${ingredientIndex}`,
      kind: "unresolved-identity",
      ingredientIndex,
      ingredientName: name,
      sourceLine: getRowLine(row) || joinRowText(row),
      title: name,
      detail: NO_CLEAR_MATCH,
    };
  });
}

function isRequired({ name, optional }: RecipeIngredient): boolean {
  return !optional && isFilledText(name);
}

function isMatched({ normalizationStatus, ingredientId, canonicalName }: RecipeIngredient): boolean {
  return normalizationStatus === "normalized" && isFilledText(ingredientId) && isFilledText(canonicalName);
}
