import { sumOf } from "../../base/numbers";
import { toPlainWords } from "../../base/text";
import { HELP_QUESTIONS } from "./questions";
import { listPairs, listQueries, readTerms } from "./readQuestion";
import { scoreHelpSearchItem } from "./scoreItem";
import { HELP_SEARCH_INDEX, type HelpSearchItem } from "./searchIndex";
import { HELP_SEARCH_SYNONYMS } from "./synonyms";
import { correctSpelling, toBareWords } from "./words";

/** Nobody reads further, and a phone would draw for too long. */
const MOST_ANSWERS = 50;
/** What answers much less of the question than the best entry isn't listed. */
const NEAR_THE_BEST = 0.2;
/** From this score on, no title has all that was asked. */
const HALF_NAMED = 20;

/** How much a word tells of an entry by where it stands. */
const WORTH = { title: 3, description: 2, question: 1.5, text: 0.5 };
/** A word that an entry says so often tells half of what it could. */
const HALF_TOLD = 4;
/** People want to do something: steps help them more than the name of a field. */
const GUIDE = 3;
/** What small words count beside the others, and two words more that stand side by side in question and answer. */
const SMALL = 0.35;
const SIDE_BY_SIDE = 0.3;
/** What a word counts where the guide has only a longer one that begins with it, as while somebody still types. */
const BEGUN = 0.4;

/** Who doesn't ask for it isn't offered to lose everything before other answers. Who has lost it doesn't ask for it. */
const ERASES = /^erase\b/i;
const UNASKED = 0.2;
const ASKS_TO_ERASE = [
  /^(erase|wipe|reset|uninstall)\b/,
  /\b(erase|delete|wipe|reset|clear|remove|get rid of) .*\b(all|everything|app|account|data|device|phone|tablet|computer)\b/,
  /\b(sell|selling|sold|give|giving) .*\b(device|phone|tablet|laptop|computer)\b/,
  /\b(begin anew|start (over|anew|again)|from scratch|factory|clean slate)\b/,
];

/** A text of an entry, in bare words. */
interface Place {
  readonly words: string;
  readonly worth: number;
}

interface Entry {
  readonly item: HelpSearchItem;
  readonly places: readonly Place[];
  readonly isGuide: boolean;
}

/** Entries that have a word, and how much it tells of each. */
type Found = ReadonlyMap<Entry, number>;

/**
 * The entries that answer what somebody typed, the best first: those whose titles name it, then the others. Rare words
 * tell more than common ones, and a word tells more where an entry's title has it, or what people ask for it.
 */
export const searchHelp = createHelpSearch(HELP_SEARCH_INDEX, HELP_QUESTIONS);

export function createHelpSearch(
  index: readonly HelpSearchItem[],
  questions: ReadonlyMap<string, string> = new Map(),
): (typed: string) => readonly HelpSearchItem[] {
  const entries = index.map((item) => makeEntry(item, questions.get(item.title)?.trim().split(/[;\n]/) ?? []));
  const guideCount = entries.filter(({ isGuide }) => isGuide).length;
  const known = countWords([
    ...index.map(({ searchText }) => searchText),
    ...questions.values(),
    ...HELP_SEARCH_SYNONYMS.keys(),
  ]);
  const { find, findBegun } = createWordIndex(entries, [...known.keys()]);

  return (typed) => {
    const words = correctSpelling(toPlainWords(typed), known).split(" ").filter(Boolean);
    const all = readTerms(words);
    const hasOnlySmall = all.every(({ isSmall }) => isSmall);

    const weights = new Map<Entry, number>();
    const weigh = (share: number, found: Found) => {
      const guides = [...found.keys()].filter(({ isGuide }) => isGuide).length;
      const rarity = Math.log(1 + guideCount / (guides + 0.5));
      for (const [entry, worth] of found) {
        const told = (worth / (worth + HALF_TOLD)) * (entry.isGuide ? GUIDE : 1);
        weights.set(entry, (weights.get(entry) ?? 0) + share * rarity * told);
      }
    };
    for (const term of all) {
      const found = joinFound(term.wordings.map((wording) => find(toBareWords(wording))));
      const isBegun = term === all.at(-1) || found.size === 0;
      weigh(
        term.isSmall && !hasOnlySmall ? SMALL : 1,
        isBegun ? joinFound([found, findBegun(term.wordings[0]!)]) : found,
      );
    }
    for (const pair of listPairs(words)) weigh(SIDE_BY_SIDE, find(pair));

    const asksToErase = ASKS_TO_ERASE.some((way) => way.test(words.join(" ")));
    const isUnasked = ({ item }: Entry) => !asksToErase && ERASES.test(item.title);
    for (const [entry, weight] of weights) if (isUnasked(entry)) weights.set(entry, weight * UNASKED);

    const queries = listQueries(all);
    const worthListing = Math.max(0, ...weights.values()) * NEAR_THE_BEST;
    return [...weights]
      .map(([entry, weight]) => {
        const scores = queries.map(({ query, words: named }) => scoreHelpSearchItem(entry.item, query, named));
        return { item: entry.item, weight, score: isUnasked(entry) ? HALF_NAMED : Math.min(HALF_NAMED, ...scores) };
      })
      .filter(({ score, weight }) => score < HALF_NAMED || weight > worthListing)
      .sort((a, b) => a.score - b.score || b.weight - a.weight)
      .slice(0, MOST_ANSWERS)
      .map(({ item }) => item);
  };
}

function makeEntry(item: HelpSearchItem, questions: readonly string[]): Entry {
  const { title, description, searchText, section } = item;
  const places = [
    { words: toBareWords(title), worth: WORTH.title },
    { words: toBareWords(description), worth: WORTH.description },
    { words: toBareWords(searchText), worth: WORTH.text },
    ...questions.map((question) => ({ words: toBareWords(question), worth: WORTH.question })),
  ];
  return { item, places, isGuide: /^(Step by step|Learn this first)$/.test(section) || questions.length > 0 };
}

/** How often each word is written. */
function countWords(texts: readonly string[]): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const word of toPlainWords(texts.join(" ")).split(" ")) counts.set(word, (counts.get(word) ?? 0) + 1);
  return counts;
}

/** Made once, so that a key press looks at the entries with its words and at no others. */
function createWordIndex(entries: readonly Entry[], known: readonly string[]) {
  const byWord = new Map<string, Map<Entry, number>>();
  for (const entry of entries) {
    for (const { words, worth } of entry.places) {
      for (const word of new Set(words.trim().split(" "))) {
        const found = byWord.get(word) ?? new Map<Entry, number>();
        byWord.set(word, found.set(entry, (found.get(entry) ?? 0) + worth));
      }
    }
  }
  const findWord = (word: string): Found => byWord.get(word) ?? new Map();

  /** Where bare words stand side by side. */
  function find(bare: string): Found {
    const [first, ...others] = bare
      .trim()
      .split(" ")
      .map(findWord)
      .sort((a, b) => a.size - b.size);
    if (others.length === 0) return first!;
    const having = [...first!.keys()].filter((entry) => others.every((found) => found.has(entry)));
    const worthOf = ({ places }: Entry) =>
      sumOf(places.filter(({ words }) => words.includes(bare)).map(({ worth }) => worth));
    return new Map(having.map((entry) => [entry, worthOf(entry)] as const).filter(([, worth]) => worth > 0));
  }

  /** Where a longer word begins with this one. */
  function findBegun(start: string): Found {
    const bare = new Set(known.filter((word) => word.startsWith(start)).map((word) => toBareWords(word).trim()));
    const found = joinFound([...bare].map(findWord));
    return new Map([...found].map(([entry, worth]) => [entry, worth * BEGUN]));
  }

  return { find, findBegun };
}

/** Each entry with the most that one of them says. */
function joinFound(all: readonly Found[]): Found {
  const joined = new Map<Entry, number>();
  for (const found of all) {
    for (const [entry, worth] of found) joined.set(entry, Math.max(worth, joined.get(entry) ?? 0));
  }
  return joined;
}
