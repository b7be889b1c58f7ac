import { memoizeByText } from "../../base/memo";
import { toPlainWords } from "../../base/text";
import { isLikelyMisspelling } from "../../catalogue/identity/typoIndex";

/** Words that say little of what a question is about. */
const SMALL_WORDS: ReadonlySet<string> = new Set(
  (
    "a about all already also am an and any are at be been being can cant could d did do does doesnt dont for from " +
    "had has have he her his how i if im in is isnt it its just ll m me mean means much my no of old on or our " +
    "please re s say says she should so some t that the their them then there these they this to too up ve very want " +
    "was we were what when where which while who why will with wont would you your"
  ).split(" "),
);

export const isSmallWord = (word: string) => SMALL_WORDS.has(word);

const NUMBERS = "zero one two three four five six seven eight nine ten eleven twelve".split(" ");

/** A text as the bare forms of its words, with a space around each: " word " finds "words". */
export function toBareWords(text: string): string {
  return ` ${toPlainWords(text).split(" ").map(baseOf).join(" ")} `;
}

/** What the forms of a word have in common: "recipes" and "recipe", "making" and "make", "planned" and "plan". */
const baseOf = memoizeByText((word) => {
  const base = word
    .replace(/([gmnprt])\1(?:ing|ed)$/, "$1")
    .replace(/(?<=.{3})ies$/, "y")
    .replace(/(?:(?<=ch|sh|[sxzo])es|(?<=[^su])s|ing|ed)$/, "")
    .replace(/(?<=.{2})e$/, "");
  return base.length > 2 && /[aeiouy]/.test(base) ? base : (NUMBERS[Number(word)] ?? word);
}, 10_000);

/** What was typed, with a known word in place of one that is only misspelled: "shoping", "recipie", "recipt". */
export function correctSpelling(typed: string, known: ReadonlyMap<string, number>): string {
  const correct = (written: string) => {
    if (written.length < 5 || known.has(written)) return written;
    const words = [...known.keys()];
    const bare = toBareWords(written).trim();
    if (words.some((word) => word.startsWith(written) || word.startsWith(bare))) return written;
    // People leave letters out, and get the last one right.
    const likeness = (word: string) => (word.at(-1) === written.at(-1) ? 1_000_000 : 0) + known.get(word)!;
    return words
      .filter((word) => word[0] === written[0] && isSlip(written, word))
      .reduce((best, word) => (best === written || likeness(word) > likeness(best) ? word : best), written);
  };
  return typed.split(" ").map(correct).join(" ");
}

/** Short words are too alike: print is no point. */
function isSlip(written: string, word: string): boolean {
  const isLong = word.length > 5 || (word.length === 5 && written.length !== 5);
  return isLong && isLikelyMisspelling(written, word);
}
