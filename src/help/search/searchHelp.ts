import { toPlainWords } from "../../base/text";
import { scoreHelpSearchItem } from "./scoreItem";
import { HELP_SEARCH_INDEX, type HelpSearchItem } from "./searchIndex";
import { HELP_SEARCH_SYNONYMS } from "./synonyms";

/** Nobody reads further, and a phone would draw for too long. */
const MOST_ANSWERS = 50;
/** A question of many words with many wordings each would be asked in thousands of ways. */
const MOST_WORDINGS = 24;

/** Words of a question that say nothing of what it is about. */
const SMALL_WORDS = new Set(
  (
    "a am an and are at be can could d did do does for get has have how i if in is it ll m me mean means my of on or our please s " +
    "should so t that the then there this to ve want was we what when where which who why will with would you your"
  ).split(" "),
);

/** A word or saying that was typed, in all ways in which the guide may have it. */
interface Term {
  readonly wordings: readonly string[];
  /** The same, as `findable` texts have them. */
  readonly findable: readonly string[];
  readonly isSmall: boolean;
}

/** The entries that answer what somebody typed, the best first. */
export const searchHelp = createHelpSearch(HELP_SEARCH_INDEX);

export function createHelpSearch(index: readonly HelpSearchItem[]): (typed: string) => readonly HelpSearchItem[] {
  const entries = index.map((item) => ({
    item,
    text: findable(item.searchText),
    description: findable(item.description),
  }));

  return (typed) => {
    const all = readTerms(toPlainWords(typed));
    if (all.length === 0) return [];
    const telling = all.filter(({ isSmall }) => !isSmall);
    const terms = telling.length > 0 ? telling : all;
    const queries = listQueries(all, terms);

    const found = entries.map((entry) => ({ ...entry, count: countTerms(entry.text, terms) }));
    const most = Math.max(1, ...found.map(({ count }) => count));
    return found
      .filter(({ count }) => count === most)
      .map(({ item, description }) => ({
        item,
        score: Math.min(...queries.map(({ query, words }) => scoreHelpSearchItem(item, query, words))),
        described: countTerms(description, terms),
      }))
      .sort((a, b) => a.score - b.score || b.described - a.described)
      .slice(0, MOST_ANSWERS)
      .map(({ item }) => item);
  };
}

/** A text in which " wo" finds each word that begins with "wo". */
function findable(text: string): string {
  return ` ${toPlainWords(text)}`;
}

function countTerms(text: string, terms: readonly Term[]): number {
  return terms.filter((term) => term.findable.some((wording) => text.includes(wording))).length;
}

const LONGEST_SAYING = Math.max(...[...HELP_SEARCH_SYNONYMS.keys()].map((key) => key.split(" ").length));

/** Sayings of the table come before the words that they are made of. */
function readTerms(typed: string): readonly Term[] {
  const words = typed.split(" ").filter(Boolean);
  const terms: Term[] = [];
  for (let at = 0; at < words.length; ) {
    let length = Math.min(LONGEST_SAYING, words.length - at);
    while (length > 1 && !HELP_SEARCH_SYNONYMS.has(words.slice(at, at + length).join(" "))) length -= 1;
    const term = words.slice(at, at + length).join(" ");
    const wordings = listWordings(term);
    terms.push({ wordings, findable: wordings.map(findable), isSmall: SMALL_WORDS.has(term) });
    at += length;
  }
  return terms;
}

function listWordings(term: string): readonly string[] {
  const base = baseOf(term);
  return HELP_SEARCH_SYNONYMS.get(term) ?? HELP_SEARCH_SYNONYMS.get(base) ?? [...new Set([term, base])];
}

/** What "recipes" and "recipe", "adding" and "add", "planned" and "plan" begin with. */
function baseOf(word: string): string {
  const base = word
    .replace(/([gmnprt])\1(?:ing|ed)$/, "$1")
    .replace(/(?:(?<=.{5})ies|(?<=ch|sh|[sxzo])es|(?<=[^su])s|ing|ed)$/, "");
  return base.length > 2 && /[aeiouy]/.test(base) ? base : word;
}

/** The whole question in each of its wordings, with the words that count. */
function listQueries(all: readonly Term[], terms: readonly Term[]) {
  let queries: readonly { query: string; words: readonly string[] }[] = [{ query: "", words: [] }];
  for (const term of all) {
    const counts = terms.includes(term);
    queries = queries
      .flatMap(({ query, words }) =>
        term.wordings.map((wording) => ({
          query: query ? `${query} ${wording}` : wording,
          words: counts ? [...words, ...wording.split(" ")] : words,
        })),
      )
      .slice(0, MOST_WORDINGS);
  }
  return queries;
}
