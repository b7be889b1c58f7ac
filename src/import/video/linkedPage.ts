/*
 * Decides whether the recipe read from a linked page is the one that the video shows. The page
 * must have ingredients and steps, must look like a real recipe page, must not be a mere guide,
 * and must share title words with the video. The first check that fails turns the page down.
 */
import { toPlainWords } from "../../base/text";
import { repairImportedText } from "../../base/textRepair";
import type { RecipeIngredient } from "../../recipes/recipeRecords";
import type { RecipePageRecipe } from "../drafts/recipePage";

/** Whether a page that a video links to holds the video's recipe, written down. */
export function acceptLinkedRecipePage(recipe: RecipePageRecipe, videoTitle: string): boolean {
  const { ok, title = "", ingredients = [], instructions = [], diagnostics = {} } = recipe;
  if (!ok || ingredients.length === 0 || instructions.length === 0) return false;
  const isStated =
    diagnostics.structuredRecipeExtracted ||
    diagnostics.recipeCardFound ||
    diagnostics.jumpToRecipeFound ||
    diagnostics.printRecipeFound;
  // Without one of the marks above, the score must reach 55 and there must be two ingredients and
  // two steps. A missing score counts as 0.
  const isConvincing =
    (diagnostics.recipeConfidenceScore ?? 0) >= 55 && ingredients.length >= 2 && instructions.length >= 2;
  if (!isStated && !isConvincing) return false;
  // A page on how to hold a knife may list one onion.
  if (GUIDE_TITLE.test(repairImportedText(title).trim()) && ingredients.filter(isMeasurableIngredient).length < 2) {
    return false;
  }
  return isTitledAlike(title, videoTitle);
}

const GUIDE_TITLE = /^(?:(?:how|guide)\s+to|(?:tutorial|technique)\b)/i;

/**
 * A real unit is enough by itself. With no unit or a placeholder such as «to taste», the amount
 * must be positive and other than 1, so «2» counts and «1» does not.
 */
function isMeasurableIngredient({ unit, quantity }: RecipeIngredient): boolean {
  if (unit.trim() !== "" && !/^(?:unit|as needed|to taste|optional)$/i.test(unit.trim())) return true;
  const amount = typeof quantity === "number" ? quantity : Number.parseFloat(quantity);
  return Number.isFinite(amount) && amount > 0 && amount !== 1;
}

/** A title that says nothing of its own never stands in the way. */
function isTitledAlike(first: string, second: string): boolean {
  const [words, others] = [recipeTitleWordSet(first), recipeTitleWordSet(second)];
  const fewest = Math.min(words.size, others.size);
  if (fewest === 0) return true;
  const shared = [...words].filter((word) => others.has(word)).length;
  // Measured against the shorter title. The words creamy, lentil, soup against lentil, soup share
  // 2 of 2 and match; with five words in the shorter title, two shared give 0.4 and fail, three
  // pass.
  return fewest === 1 ? shared === 1 : shared >= 2 && shared / fewest >= 0.5;
}

function recipeTitleWordSet(title: string): ReadonlySet<string> {
  const plain = repairImportedText(title).normalize("NFKD").replace(/\p{M}/gu, "");
  const words = toPlainWords(plain).split(" ").map(toSingular);
  return new Set(words.filter((word) => word.length >= 3 && !TITLE_MATCH_STOP_WORDS.has(word)));
}

function toSingular(word: string): string {
  // This ending is tested first, or «berries» would lose only «es» and become «berri». The length
  // limit leaves «pies» to the last rule, which gives «pie».
  if (word.length > 4 && word.endsWith("ies")) return `${word.slice(0, -3)}y`;
  if (word.length > 4 && word.endsWith("es")) return word.slice(0, -2);
  return word.length > 3 && word.endsWith("s") ? word.slice(0, -1) : word;
}

const TITLE_MATCH_STOP_WORDS: ReadonlySet<string> = new Set(
  `a an and at best by cook cooking delicious easy for from full how in make making my of on our perfect quick recipe
  recipes simple the to ultimate video with without your`.split(/\s+/),
);
