import { cleanRecipeOcrText } from "./cleanText";
import { isRecipeStructureLine, isShouted, looksLikeRecipeTitleLine } from "./lineKinds";

/** The line of a recipe text that is most likely its title; the empty text where there is none. */
export function guessRecipeTitle(text: string | null | undefined): string {
  const lines = cleanRecipeOcrText(text).split("\n").filter(Boolean);
  const title =
    lines.find(looksLikeRecipeTitleLine) ??
    lines.find((line) => line.length >= 3 && line.length <= 90 && !isRecipeStructureLine(line));
  return titleCaseShoutedLine(title ?? "");
}

/** «GRANDMA'S CRÈME BRÛLÉE» as «Grandma's Crème Brûlée»; any other line as it is. */
function titleCaseShoutedLine(line: string): string {
  if (!isShouted(line)) return line;
  return line.toLowerCase().replace(/(?<![\p{L}\p{M}\p{N}_]['’]?)\p{L}/gu, (letter) => letter.toUpperCase());
}
