import { collapseSpaces } from "../../base/text";
import { cleanRecipeOcrText } from "./cleanText";
import {
  countLetters,
  isIngredientStart,
  isRecipeStructureLine,
  isShouted,
  looksLikeRecipeTitleLine,
  UNIT_WORD,
} from "./lineKinds";

/** The line of a recipe text that is most likely its title; the empty text where there is none. */
export function guessRecipeTitle(text: string | null | undefined): string {
  const lines = cleanRecipeOcrText(text).split("\n").filter(Boolean);
  if (lines.length > 1 && lines.slice(0, 2).every((line) => NAME_AND_AMOUNT.test(line))) return "";
  const begin = lines.findIndex(
    (line, at) => LIST_HEADING.test(line) || [line, lines[at + 1] ?? ""].every(isRecipeStructureLine),
  );
  const head = begin > 0 ? lines.slice(0, begin) : lines;
  const isName = (line: string) =>
    line.length >= 3 &&
    line.length <= 90 &&
    countLetters(line) > 0 &&
    !isRecipeStructureLine(line) &&
    (line === lines[0] || !isIngredientStart(line));
  // A page names its recipe again above the list, and its website only once.
  const repeated = head.filter((line, at) => looksLikeRecipeTitleLine(line) && lines.indexOf(line, at + 1) > at);
  const title =
    repeated[0] ?? head.find(looksLikeRecipeTitleLine) ?? head.find(isName) ?? lines.find(looksLikeRecipeTitleLine);
  return titleCaseShoutedLine(collapseSpaces(title ?? "").replace(SERVINGS_BEHIND, ""));
}

/** «Peas 500 g», as tables have it */
const NAME_AND_AMOUNT = new RegExp(`^\\p{L}.* \\d[\\d.,/]*(?: ?${UNIT_WORD})?$`, "iu");
const LIST_HEADING = /^ingredients?\b/i;
/** «Butter chicken (serves 4)» */
const SERVINGS_BEHIND = / \((?:serves|makes|for) [^()]*\)$/i;

/** «GRANDMA'S CRÈME BRÛLÉE» as «Grandma's Crème Brûlée»; any other line as it is. */
function titleCaseShoutedLine(line: string): string {
  if (!isShouted(line)) return line;
  return line.toLowerCase().replace(/(?<![\p{L}\p{M}\p{N}_]['’]?)\p{L}/gu, (letter) => letter.toUpperCase());
}
