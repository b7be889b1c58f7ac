import { countLeadingUnitTokens } from "./quantity";
import { CUT_PIECE, HOLDER, LENGTH_UNIT, phrase, QUANTITY, UNIT } from "./text/grammar";

/** What a line says apart from what nobody could read. */
export interface UnreadLine {
  readonly lacks: "amount" | "food";
  /** The food without its amount, or the amount without its food. */
  readonly rest: string;
  /** What can be read of the food. */
  readonly remark?: string;
}

const UNREAD = "(?:unreadable|illegible|unclear|not (?:readable|legible)|smudged|blurr(?:ed|y))";
/** «[unreadable]», «(amount illegible)», «[?]», «[...]» */
const BRACKETED = `[*_]*[[({<«] ?(?:(?:amount|quantity|number|unit|text|word)s? )?(?:${UNREAD}(?: [a-z ]{1,30})?|\\?+|\\.{3}|…) ?[\\])}>»][*_]*`;
const MARK = new RegExp(
  `${BRACKETED}|(?<![\\p{L}\\p{N}])(?:unreadable|illegible)(?![\\p{L}\\p{N}])|(?<=\\d)\\?+|^\\?+(?=[ \\d])|_{2,}`,
  "iu",
);
const MAY_BE_UNREAD =
  /[?_…]|\.{3}|readable|legible|unclear|smudged|blurr|^(?:k?g|m[gl]|l|oz|lbs?)\b|^\d{1,2} \d{1,3} ?[a-z]/i;

/** Of these, nobody means one when writing no number: «g butter» has lost it, «cup of sugar» hasn't. */
const LONE_UNIT = /^(?:k?g|m[gl]|l|oz|lbs?)\.? (?:of )?(?=\p{L}{2})/iu;
const DIGITS = /^[\d\s.,/½¼¾⅓⅔⅛-]*$/;
const MEASURE = phrase`^${QUANTITY} ?${UNIT}(?: of)?$`;

/** «1 200 ml stock» is 1.2 litres to some, and to others the first line of a list, or one of 200 ml. */
const OF_TWO_READINGS = phrase`^[1-9] [1-9]\d\d ?(?=(?:g|ml) (?!${HOLDER}|.*${CUT_PIECE}).*[a-z]{2})`;

/** «2 3 eggs» lost a hyphen, or is the second line of a list. A pack or an inch tells what its number counts. */
const TWO_COUNTS = phrase`^\d{1,2} [1-9]\d? (?!${UNIT}|${LENGTH_UNIT}|(?:packs?|pk)\b)(?=[a-z]{3})`;

/**
 * A line whose amount or food could not be read, as readers mark it; undefined for every other. Whatever digits touch
 * the mark are no amount: «1[?]0 g butter» may be anything from 100 to 190.
 */
export function readUnreadLine(line: string): UnreadLine | undefined {
  if (!MAY_BE_UNREAD.test(line)) return undefined;
  const text = line.replace(/^[\s•*–-]+(?=[^\s*])/, "").trim();
  const unclear = [OF_TWO_READINGS, TWO_COUNTS].find((pattern) => pattern.test(text));
  if (unclear) return { lacks: "amount", rest: text.replace(unclear, "") };
  const mark = MARK.exec(text);
  if (!mark) return LONE_UNIT.test(text) && !/\d/.test(text) ? { lacks: "amount", rest: text } : undefined;
  const before = text.slice(0, mark.index).trim();
  const after = text.slice(mark.index + mark[0].length).trim();
  if (DIGITS.test(before)) {
    const rest = after.replace(/^[\d.,/½¼¾⅓⅔⅛]+ ?/, "");
    return /\p{L}{2}/u.test(rest) ? { lacks: "amount", rest } : { lacks: "food", rest: "" };
  }
  if (MEASURE.test(before)) return { lacks: "food", rest: before, remark: after };
  const isAmountBehind =
    !/\d/.test(before) && countLeadingUnitTokens(after.split(" ")) === (after ? after.split(" ").length : 0);
  return isAmountBehind ? { lacks: "amount", rest: `${after} ${before}`.trim() } : undefined;
}
