import { sumOf } from "../../base/numbers";
import { toPlainWords } from "../../base/text";
import { isLikelyMisspelling } from "../../catalogue/identity/typoIndex";
import { scoreHelpSearchItem } from "./scoreItem";
import { HELP_SEARCH_INDEX, type HelpSearchItem } from "./searchIndex";
import { HELP_SEARCH_SYNONYMS } from "./synonyms";

/** Nobody reads further, and a phone would draw for too long. */
const MOST_ANSWERS = 50;
/** What answers much less of the question than the best entry isn't listed. */
const NEAR_THE_BEST = 0.3;
/** From this score on, no title has all that was asked. */
const HALF_NAMED = 20;
/** A question of many words with many wordings each would be asked in thousands of ways. */
const MOST_WORDINGS = 24;

/** Words of a question that say nothing of what it is about. */
const SMALL_WORDS = new Set(
  (
    "a about all already also am an and any are at be been being can cant could d did do does doesnt dont for from " +
    "had has have he her his how i if im in is isnt it its just ll m me mean means much my no of old on or our " +
    "please s say says she should so some t that the their them then there these they this to too up ve very want " +
    "was we were what when where which while who why will with wont would you your"
  ).split(" "),
);

/**
 * Words that stand in questions about anything, with those who ask and when. They decide only between answers that are
 * equally good otherwise.
 */
const FAINT_WORDS = new Set(
  (
    "anything app back come everything find get give go got help keep know last let like look made make month need new now off one out " +
    "put see set show someone something stuff take tell thing today tonight try use way work yesterday " +
    "boyfriend children dad daughter flatmate girlfriend housemate husband kids mom mum roommate spouse wife"
  )
    .split(" ")
    .map(baseOf),
);
const FAINT = 0.3;
/** What a word counts where the guide has only a longer one that begins with it, as while somebody still types. */
const BEGUN = 0.4;
/** What two words count that stand side by side in the question and in the answer, and what they do if one is small. */
const SIDE_BY_SIDE = 0.5;
const BESIDE_SMALL = 0.15;

/** Who doesn't ask for it isn't offered to lose everything before other answers. */
const ERASES = /^erase\b/i;
const UNASKED = 0.2;
const ASKS_TO_ERASE =
  /\b(eras|delet|wip(e|ing)|reset|clear|remov|sell|sold|giv\w+ away|anew|start again|start over|from scratch|factory)/;

/** A word or saying that was typed, in all ways in which the guide may have it. */
interface Term {
  readonly wordings: readonly string[];
  /** The same, as texts have them that are only made plain, and as those of bare words. */
  readonly begun: readonly string[];
  readonly whole: readonly string[];
  readonly isSmall: boolean;
  readonly isFaint: boolean;
}

/** A text in which " wo" finds what begins with "wo", and the same in bare words, in which " word " finds "words". */
interface Place {
  readonly plain: string;
  readonly bare: string;
}

/**
 * The entries that answer what somebody typed, the best first: those whose titles name it, then the others. Rare words
 * tell more than common ones, and a word tells more where an entry's title or description has it as well. People want
 * to do something, so steps count twice.
 */
export const searchHelp = createHelpSearch(HELP_SEARCH_INDEX);

export function createHelpSearch(index: readonly HelpSearchItem[]): (typed: string) => readonly HelpSearchItem[] {
  const entries = index.map((item) => ({
    item,
    places: [item.searchText, item.description, item.title].map(makePlace),
    isGuide: item.section === "Step by step" || item.section === "Learn this first",
  }));
  type Entry = (typeof entries)[number];
  const vocabulary = countWords(entries.map(({ places: [text] }) => text!.plain));

  return (typed) => {
    const question = correctSpelling(toPlainWords(typed), vocabulary);
    const all = readTerms(question);
    const telling = all.filter(({ isSmall }) => !isSmall);
    const terms = telling.length > 0 ? telling : all;
    const naming = terms.some(({ isFaint }) => !isFaint) ? terms.filter(({ isFaint }) => !isFaint) : terms;
    const queries = listQueries(all, naming);

    const weights = new Map<Entry, number>();
    const weigh = (share: number, worthIn: (place: Place) => number) => {
      const found = entries
        .map((entry) => ({ entry, worth: sumOf(entry.places.map(worthIn)) }))
        .filter(({ worth }) => worth > 0);
      const rarity = Math.log(1 + entries.length / found.length);
      for (const { entry, worth } of found) {
        weights.set(entry, (weights.get(entry) ?? 0) + share * rarity * worth * (entry.isGuide ? 2 : 1));
      }
    };
    for (const term of terms) weigh(term.isFaint ? FAINT : 1, (place) => worthOf(term, place));
    for (const { share, words } of listPairs(question)) weigh(share, ({ bare }) => (bare.includes(words) ? 1 : 0));

    const asksToErase = ASKS_TO_ERASE.test(question);
    const isUnasked = ({ item }: Entry) => !asksToErase && ERASES.test(item.title);
    for (const [entry, weight] of weights) if (isUnasked(entry)) weights.set(entry, weight * UNASKED);

    const worthListing = Math.max(0, ...weights.values()) * NEAR_THE_BEST;
    return [...weights]
      .filter(([, weight]) => weight > worthListing)
      .map(([entry, weight]) => {
        const scores = queries.map(({ query, words }) => scoreHelpSearchItem(entry.item, query, words));
        return { item: entry.item, weight, score: isUnasked(entry) ? HALF_NAMED : Math.min(HALF_NAMED, ...scores) };
      })
      .sort((a, b) => a.score - b.score || b.weight - a.weight)
      .slice(0, MOST_ANSWERS)
      .map(({ item }) => item);
  };
}

function makePlace(text: string): Place {
  const plain = toPlainWords(text);
  return { plain: ` ${plain}`, bare: toBareWords(plain) };
}

function toBareWords(plain: string): string {
  return ` ${plain.split(" ").map(baseOf).join(" ")} `;
}

function worthOf({ whole, begun }: Term, { plain, bare }: Place): number {
  if (whole.some((wording) => bare.includes(wording))) return 1;
  return begun.some((wording) => plain.includes(wording)) ? BEGUN : 0;
}

/** Neighbours in the question, unless both are small. What is left of "won't" says nothing of its neighbour. */
function listPairs(question: string): readonly { readonly share: number; readonly words: string }[] {
  const words = question.split(" ").filter(Boolean);
  return words.slice(1).flatMap((word, at) => {
    const pair = [words[at]!, word];
    const small = pair.filter((one) => SMALL_WORDS.has(one)).length;
    if (small === 2 || pair.some((one) => one.length === 1)) return [];
    return { share: small ? BESIDE_SMALL : SIDE_BY_SIDE, words: toBareWords(pair.join(" ")) };
  });
}

/** How often each word is in the texts, or in the table of sayings. */
function countWords(texts: readonly string[]): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const word of [...texts, ...HELP_SEARCH_SYNONYMS.keys()].join(" ").split(" ")) {
    counts.set(word, (counts.get(word) ?? 0) + 1);
  }
  return counts;
}

/** What was typed, with the guide's own word in place of one that is only misspelled: "shoping", "recipie". */
function correctSpelling(typed: string, vocabulary: ReadonlyMap<string, number>): string {
  const known = [...vocabulary.keys()];
  const correct = (written: string) => {
    const isKnown = [written, baseOf(written)].some((start) => known.some((word) => word.startsWith(start)));
    if (isKnown || written.length < 5) return written;
    const alike = known.filter((word) => word[0] === written[0] && isSlip(written, word));
    return alike.sort((a, b) => vocabulary.get(b)! - vocabulary.get(a)!)[0] ?? written;
  };
  return typed.split(" ").map(correct).join(" ");
}

/** Short words are too alike: print is no point. */
function isSlip(written: string, word: string): boolean {
  const isLong = word.length > 5 || (word.length === 5 && written.length !== 5);
  return isLong && isLikelyMisspelling(written, word);
}

const LONGEST_SAYING = Math.max(...[...HELP_SEARCH_SYNONYMS.keys()].map((key) => key.split(" ").length));

/** The sayings in bare words, so that "bottles" and "throwing out" are among them. */
const BARE_SAYINGS = new Map([...HELP_SEARCH_SYNONYMS].map(([saying, wordings]) => [toBareWords(saying), wordings]));

function findSaying(term: string): readonly string[] | undefined {
  return HELP_SEARCH_SYNONYMS.get(term) ?? (SMALL_WORDS.has(term) ? undefined : BARE_SAYINGS.get(toBareWords(term)));
}

/** Sayings of the table come before the words that they are made of. */
function readTerms(typed: string): readonly Term[] {
  const words = typed.split(" ").filter(Boolean);
  const terms: Term[] = [];
  for (let at = 0; at < words.length; ) {
    let length = Math.min(LONGEST_SAYING, words.length - at);
    while (length > 1 && !findSaying(words.slice(at, at + length).join(" "))) length -= 1;
    const term = words.slice(at, at + length).join(" ");
    const wordings = findSaying(term) ?? [...new Set([term, baseOf(term)])];
    terms.push({
      wordings,
      begun: wordings.map((wording) => ` ${toPlainWords(wording)}`),
      whole: wordings.map((wording) => toBareWords(toPlainWords(wording))),
      isSmall: SMALL_WORDS.has(term),
      isFaint: FAINT_WORDS.has(baseOf(term)) || /^\d+$/.test(term),
    });
    at += length;
  }
  return terms;
}

/** What the forms of a word have in common: "recipes" and "recipe", "making" and "make", "planned" and "plan". */
function baseOf(word: string): string {
  const base = word
    .replace(/([gmnprt])\1(?:ing|ed)$/, "$1")
    .replace(/(?<=.{3})ies$/, "y")
    .replace(/(?:(?<=ch|sh|[sxzo])es|(?<=[^su])s|ing|ed)$/, "")
    .replace(/(?<=.{2})e$/, "");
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
          words: counts ? [...words, wording] : words,
        })),
      )
      .slice(0, MOST_WORDINGS);
  }
  return queries;
}
