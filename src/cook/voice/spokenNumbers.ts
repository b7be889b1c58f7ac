import { NUMBER_WORDS } from "../../base/numberWords";
import { countOf } from "../../base/text";

/** The value of a number as people say it or as the recogniser writes it: "twenty-one", "21", "2.5". */
export function readSpokenNumber(text: string): number | undefined {
  const words = text.replaceAll("-", " ").trim().split(/\s+/);
  if (words.length === 1 && /^\d+(?:\.\d+)?$/.test(words[0]!)) return Number(words[0]);
  const [first, second, ...others] = words.map((word) => NUMBER_WORDS.get(word));
  if (first === undefined || others.length > 0) return undefined;
  if (words.length === 1) return first;
  return first >= 20 && second !== undefined && second >= 1 && second <= 9 ? first + second : undefined;
}

const HOUR = 3600;
const MINUTE = 60;
const UNITS = new Map([
  ...["hour", "hours", "hr", "hrs"].map((word) => [word, HOUR] as const),
  ...["minute", "minutes", "min", "mins"].map((word) => [word, MINUTE] as const),
  ...["second", "seconds", "sec", "secs"].map((word) => [word, 1] as const),
]);
const FRACTIONS = new Map([
  ["half", 0.5],
  ["quarter", 0.25],
  ["quarters", 0.25],
]);
const FRACTION_SIGNS = new Map([
  ["½", " 1/2"],
  ["¼", " 1/4"],
  ["¾", " 3/4"],
]);

/** Between "timer" and its number. */
const TIMER_LINKS = new Set(["for", "to", "of", "at", "and", "a", "an", "the"]);

/**
 * The seconds that a sentence speaks of: "1 hr 30 min", "an hour and a half", "half a minute". Undefined without any.
 * Nobody says the last unit of "1 minute 30", nor the minutes of "timer five".
 */
export function parseSpokenDuration(text: string): number | undefined {
  const words = text
    .toLowerCase()
    .replace(/[½¼¾]/g, (sign) => FRACTION_SIGNS.get(sign)!)
    .match(/\d+\/\d+|\d+(?:\.\d+)?|[a-z]+/g);
  let total: number | undefined;
  /** What was said of the unit that is still to come. */
  let amount: number | undefined;
  /** The unit just said, which a half may still be added to. */
  let lastUnit: number | undefined;
  let isAfterAnd = false;
  let isAfterTimer = false;
  /** What the amount counts where no unit follows. */
  let impliedUnit: number | undefined;

  const endAmount = () => {
    if (amount !== undefined && impliedUnit) total = (total ?? 0) + amount * impliedUnit;
    amount = undefined;
    impliedUnit = undefined;
  };

  for (const [at, word] of (words ?? []).entries()) {
    const unit = UNITS.get(word);
    const fraction = FRACTIONS.get(word);
    const number = readAmount(word);
    if (unit !== undefined) {
      if (amount !== undefined) total = (total ?? 0) + amount * unit;
      lastUnit = amount === undefined ? undefined : unit;
      amount = undefined;
      impliedUnit = undefined;
    } else if (fraction !== undefined && lastUnit && isAfterAnd && !isBeforeUnit(words!, at)) {
      total = (total ?? 0) + fraction * lastUnit;
    } else if (fraction !== undefined) {
      amount = isAfterAnd && amount !== undefined ? amount + fraction : fraction * (amount ?? 1);
    } else if (number !== undefined) {
      // "Twenty five" is one number, and so is "1 1/2".
      const isMore =
        amount !== undefined && (word.includes("/") || (amount >= 20 && number < 10 && /[a-z]/.test(word)));
      if (isMore) amount! += number;
      else {
        const unitBefore = lastUnit ?? impliedUnit;
        endAmount();
        amount = number;
        impliedUnit = unitBefore ? unitBefore / 60 : isAfterTimer ? MINUTE : undefined;
        lastUnit = undefined;
      }
    } else if (word === "a" || word === "an") {
      if (!isAfterAnd) amount ??= 1;
    } else if (word !== "and" && word !== "of") {
      endAmount();
      lastUnit = undefined;
    }
    isAfterTimer = word === "timer" || (isAfterTimer && TIMER_LINKS.has(word));
    isAfterAnd = word === "and" || (isAfterAnd && (word === "a" || word === "an"));
  }
  endAmount();
  return total === undefined ? undefined : Math.max(1, Math.round(total));
}

function readAmount(word: string): number | undefined {
  const [above, below] = word.split("/").map(Number);
  return below === undefined ? readSpokenNumber(word) : below > 0 ? above! / below : undefined;
}

/** Whether a fraction belongs to a unit of its own: "and half a minute". */
function isBeforeUnit(words: readonly string[], at: number): boolean {
  const next = words.slice(at + 1).find((word) => !["a", "an", "of"].includes(word));
  return next !== undefined && UNITS.has(next);
}

/** A time as people say it: "1 hour 15 minutes". */
export function describeDuration(seconds: number): string {
  const parts = [
    countOf(Math.floor(seconds / HOUR), "hour"),
    countOf(Math.floor((seconds % HOUR) / MINUTE), "minute"),
    countOf(seconds % MINUTE, "second"),
  ];
  return parts.filter((part) => !part.startsWith("0 ")).join(" ");
}
