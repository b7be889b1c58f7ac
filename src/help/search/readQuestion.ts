import { HELP_SEARCH_SYNONYMS } from "./synonyms";
import { isSmallWord, toBareWords } from "./words";

/** A word or saying that was typed, in all ways in which the guide may have it. */
export interface Term {
  readonly wordings: readonly string[];
  readonly isSmall: boolean;
}

const LONGEST_SAYING = Math.max(...[...HELP_SEARCH_SYNONYMS.keys()].map((key) => key.split(" ").length));

/** The sayings in bare words, so that "throwing out" is among them. */
const BARE_SAYINGS = new Map([...HELP_SEARCH_SYNONYMS].map(([saying, wordings]) => [toBareWords(saying), wordings]));

/** Sayings of the table come before the words that they are made of. */
export function readTerms(words: readonly string[]): readonly Term[] {
  const terms: Term[] = [];
  for (let at = 0; at < words.length; ) {
    let length = Math.min(LONGEST_SAYING, words.length - at);
    while (length > 1 && !findSaying(words.slice(at, at + length).join(" "))) length -= 1;
    const term = words.slice(at, at + length).join(" ");
    terms.push({ wordings: [...new Set([term, ...(findSaying(term) ?? [])])], isSmall: isSmallWord(term) });
    at += length;
  }
  return terms;
}

function findSaying(term: string): readonly string[] | undefined {
  return HELP_SEARCH_SYNONYMS.get(term) ?? (isSmallWord(term) ? undefined : BARE_SAYINGS.get(toBareWords(term)));
}

/** Neighbours in the question, in bare words. Small ones say nothing together, and neither does what is left of "won't". */
export function listPairs(words: readonly string[]): readonly string[] {
  return words
    .slice(1)
    .map((word, at) => [words[at]!, word])
    .filter((pair) => !pair.every(isSmallWord) && pair.every((word) => word.length > 1))
    .map((pair) => toBareWords(pair.join(" ")));
}

/** A question of many words with many wordings each would be asked in thousands of ways. */
const MOST_WORDINGS = 24;

/** The whole question in each of its wordings, with the words that a title has to hold. */
export function listQueries(terms: readonly Term[]) {
  let queries: readonly { readonly query: string; readonly words: readonly string[] }[] = [{ query: "", words: [] }];
  for (const { wordings } of terms) {
    queries = queries
      .flatMap(({ query, words }) =>
        wordings.map((wording) => ({ query: query ? `${query} ${wording}` : wording, words: [...words, wording] })),
      )
      .slice(0, MOST_WORDINGS);
  }
  return queries;
}
