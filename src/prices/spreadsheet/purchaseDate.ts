import { formatLocalIsoDate, validCalendarDate } from "../../base/calendarDate";

const MONTHS = [
  "january",
  "february",
  "march",
  "april",
  "may",
  "june",
  "july",
  "august",
  "september",
  "october",
  "november",
  "december",
];

const DAY_MS = 24 * 60 * 60 * 1000;

/** The ways to write a day that mean the same to everybody: the year first, or the month as a word. */
const DAYS: readonly { readonly form: RegExp; readonly order: readonly [year: number, month: number, day: number] }[] =
  [
    { form: /^(\d{4})[^\da-z]+(\d{1,2})[^\da-z]+(\d{1,2})(?!\d)/i, order: [1, 2, 3] },
    { form: /^(\d{1,2})[^\da-z]*([a-z]{3,9})[^\da-z]*(\d{4})(?!\d)/i, order: [3, 2, 1] },
    { form: /^([a-z]{3,9})[^\da-z]*(\d{1,2})[^\da-z]+(\d{4})(?!\d)/i, order: [3, 1, 2] },
  ];
/** What Excel makes of "31 Aug 2026". */
const SHORT_YEAR = /^(\d{1,2}-[a-z]{3}-)(\d\d)$/i;
const TIME = /^(?:[T,]?\s*\d{1,2}:\d{2}(?::\d{2}(?:[.,]\d+)?)?(?:\s*[ap]\.?m\.?)?)?$/i;
const MOMENT = /^\d{4}-\d\d-\d\dT\d\d:\d\d(?::\d\d(?:\.\d+)?)?(?:Z|[+-]\d\d:\d\d)$/i;

/**
 * The moment of a purchase from a spreadsheet's cell; nothing for a day that doesn't exist, is still to come, or could
 * mean two days, as 01/08/2026 does. A day means its noon, whatever time of day a program has put beside it: so every
 * device reads the same, and knows the price again.
 */
export function parsePurchaseDate(cell: string, now: Date): string | undefined {
  // Somebody has typed the apostrophe that keeps spreadsheet programs from changing a day.
  const text = cell
    .trim()
    .replace(/^'/, "")
    .replace(SHORT_YEAR, (_, day, year) => `${day}20${year}`);
  const isMoment = MOMENT.test(text);
  const day = validCalendarDate(isMoment ? text.slice(0, 10) : readDay(text));
  if (day === "" || day > formatLocalIsoDate(new Date(now.getTime() + DAY_MS))) return undefined;
  const moment = new Date(isMoment ? text : `${day}T12:00:00.000Z`);
  return Number.isNaN(moment.getTime()) ? undefined : moment.toISOString();
}

function readDay(text: string): string {
  for (const { form, order } of DAYS) {
    const found = form.exec(text);
    if (!found || !TIME.test(text.slice(found[0].length).trim())) continue;
    const [year, month, day] = order.map((at) => found[at]!);
    return [year, readMonth(month!), day!.padStart(2, "0")].join("-");
  }
  return "";
}

function readMonth(text: string): string {
  const named = MONTHS.findIndex((name) => name.startsWith(text.toLowerCase())) + 1;
  return (named > 0 ? String(named) : text).padStart(2, "0");
}
