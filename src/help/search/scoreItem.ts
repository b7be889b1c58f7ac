import type { HelpSearchItem } from "./searchIndex";

/** Whoever searches mostly wants to do something, so steps come before explanations. */
const SECTION_BIAS: ReadonlyMap<string, number> = new Map([
  ["Step by step", -4],
  ["Learn this first", -3],
  ["Flow diagram", 2],
  ["Control", 4],
  ["Chapter", 8],
]);
const OTHER_BIAS = 6;

/** How well an entry's title answers: the lowest goes first. `query` and its words, `terms`, are in lower case. */
export function scoreHelpSearchItem(
  { title, section }: Pick<HelpSearchItem, "title" | "section">,
  query: string,
  terms: readonly string[],
): number {
  return scoreTitle(title.toLowerCase(), query, terms) + (SECTION_BIAS.get(section) ?? OTHER_BIAS);
}

function scoreTitle(title: string, query: string, terms: readonly string[]): number {
  if (title === query) return 0;
  if (title.startsWith(query)) return 4;
  if (terms.every((term) => title.includes(term))) return 10;
  return terms.some((term) => title.includes(term)) ? 24 : 50;
}
