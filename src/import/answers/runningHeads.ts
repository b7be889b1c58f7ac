import { normalizeComparisonText } from "../../ai/reading/answerForms";
import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";
import { findSection } from "./recipeLists";

/** «45 WINTER SOUPS» or «WINTER SOUPS 45» */
const PAGE_LINE = /^(?:\d{1,4}\s+)?(\p{Lu}[\p{Lu} &-]{2,66})(?:\s+\d{1,4})?$/u;
const isPageLine = (line: string) => /\d/.test(line) && PAGE_LINE.test(line);

/**
 * The lines that stand on every page of a book: what comes above the recipe and again within it, and names in capitals
 * with the page's number. `toHeadKey` gives the form in which they are here.
 */
export function findRunningHeads(lines: readonly string[]): ReadonlySet<string> {
  const keys = lines.map(toHeadKey);
  const listStart = lines.findIndex((line) => findSection(line) || (/^\p{N}/u.test(line) && !isPageLine(line)));
  // A heading right above the first amount belongs to the list, and returns in the method.
  const repeated = keys.slice(0, Math.max(0, listStart - 1)).filter((key, at) => {
    const isPart = /^for\b/.test(key) || resolveConnectedMilIngredientIdentity(key) !== undefined;
    return key !== "" && !isPart && keys.includes(key, at + 1);
  });
  // Several of them are a list in capitals: «2 EGGS», «200 G FLOUR».
  const numbered = new Set(lines.filter(isPageLine).map(toHeadKey));
  return new Set([...repeated, ...(numbered.size === 1 ? numbered : [])]);
}

export function toHeadKey(line: string): string {
  return normalizeComparisonText(PAGE_LINE.exec(line)?.[1] ?? line);
}
