import { validCalendarDate } from "../../../base/calendarDate";
import { isOneOf, isRecord, isText, membersOf, type PlainRecord } from "../../../base/guards";
import { collapseSpaces } from "../../../base/text";

const KINDS = ["best-before", "use-by", "expiry", "sell-by", "manufactured", "packed", "unknown"] as const;
export type PackageDateKind = (typeof KINDS)[number];
const PRECISIONS = ["day", "month", "unknown"] as const;
const STATUSES = ["readable", "unclear", "none"] as const;
const MOST_ROWS = 12;
const LONGEST_PRINTED = 240;
const LONGEST_TEXT = 1000;

/** One printed date: what its words and digits prove, whatever its reader made of them. */
export interface PackageDateRow {
  readonly kind: PackageDateKind;
  readonly printed: string;
  readonly value: string | null;
  readonly precision: (typeof PRECISIONS)[number];
  readonly reportedValue: unknown;
  /** A whole date that nothing speaks against. */
  readonly actionable: boolean;
  readonly reviewReasons: readonly string[];
}

export interface PackageDateEvidence {
  readonly status: "review" | "readable" | "unclear" | "no-date";
  readonly rows: readonly PackageDateRow[];
  readonly rawText: string;
  /** The proven dates, as YYYY-MM-DD, or empty. */
  readonly bestBeforeDate: string;
  readonly expiryDate: string;
  readonly sellByDate: string;
  readonly manufacturedDate: string;
  readonly packagedDate: string;
  readonly needsReview: boolean;
  readonly reviewReasons: readonly string[];
}

export const PACKAGE_DATE_EVIDENCE_SCHEMA = {
  type: "object",
  additionalProperties: false,
  required: ["status", "dates", "visibleText"],
  properties: {
    status: { type: "string", enum: STATUSES },
    dates: {
      type: "array",
      maxItems: MOST_ROWS,
      items: {
        type: "object",
        additionalProperties: false,
        required: ["kind", "printed", "value", "precision"],
        properties: {
          kind: { type: "string", enum: KINDS },
          printed: { type: "string", maxLength: LONGEST_PRINTED },
          value: {
            type: ["string", "null"],
            description:
              "Only a date whose full components and order are supported by the printed text; YYYY-MM-DD, YYYY-MM, or null.",
          },
          precision: { type: "string", enum: PRECISIONS },
        },
      },
    },
    visibleText: { type: "string", maxLength: LONGEST_TEXT },
  },
} as const;

/** What the printed dates of a package prove. Never throws: what is wrong with them is a reason to look again. */
export function validatePackageDateEvidence(value: unknown): PackageDateEvidence {
  const evidence: PlainRecord = Array.isArray(value) ? { dates: value } : membersOf(value);
  const { status, dates, visibleText } = evidence;
  const listed = Array.isArray(dates) ? dates : [];
  const isReadable = (row: unknown) => isRecord(row) && isText(row.printed) && row.printed.trim() !== "";
  const used = listed.slice(0, MOST_ROWS);
  const general = reasonsOf([
    [hasOthers(evidence, ["status", "dates", "visibleText"]), "unexpected-date-fields"],
    [!Array.isArray(dates), "invalid-date-rows"],
    [listed.length > MOST_ROWS, "too-many-date-rows"],
    [status !== undefined && !isOneOf(status, STATUSES), "invalid-date-status"],
    [visibleText !== undefined && !isText(visibleText), "invalid-date-text"],
    [isText(visibleText) && visibleText.length > LONGEST_TEXT, "date-text-too-long"],
    [!used.every(isReadable), "invalid-date-row"],
    [status === "none" && used.some(isReadable), "date-status-conflicts-with-evidence"],
  ]);
  const rows = markConflicts(used.filter(isReadable).map(readRow)).map((row) => ({
    ...row,
    actionable: row.precision === "day" && row.reviewReasons.length === 0 && general.length === 0,
  }));
  const reviewReasons = [...new Set([...general, ...rows.flatMap((row) => row.reviewReasons)])];
  const text = isText(visibleText) ? visibleText.slice(0, LONGEST_TEXT) : "";
  const dateOf = (...kinds: readonly PackageDateKind[]) => {
    const own = new Set(rows.flatMap((row) => (row.actionable && kinds.includes(row.kind) ? row.value! : [])));
    return own.size === 1 ? [...own][0]! : "";
  };
  const isNone = rows.length === 0 && reviewReasons.length === 0 && (status === "none" || (!status && !text.trim()));
  const isUsable = rows.some(({ actionable }) => actionable);
  return {
    status: isNone
      ? "no-date"
      : reviewReasons.length > 0 && rows.length > 0
        ? "review"
        : isUsable
          ? "readable"
          : "unclear",
    rows,
    rawText:
      text ||
      rows
        .map(({ printed }) => printed)
        .join("; ")
        .slice(0, LONGEST_TEXT),
    bestBeforeDate: dateOf("best-before"),
    expiryDate: dateOf("expiry", "use-by"),
    sellByDate: dateOf("sell-by"),
    manufacturedDate: dateOf("manufactured"),
    packagedDate: dateOf("packed"),
    needsReview: reviewReasons.length > 0,
    reviewReasons,
  };
}

const hasOthers = (value: PlainRecord, names: readonly string[]) =>
  Object.keys(value).some((name) => !names.includes(name));

const reasonsOf = (checks: readonly (readonly [isWrong: boolean, reason: string])[]): readonly string[] =>
  checks.flatMap(([isWrong, reason]) => (isWrong ? reason : []));

type ReadRow = Omit<PackageDateRow, "actionable">;

function readRow(row: PlainRecord): ReadRow {
  const whole = row.printed as string;
  const printed = whole.slice(0, LONGEST_PRINTED);
  const reported = isOneOf(row.kind, KINDS) ? row.kind : "unknown";
  const own = PRINTED_KINDS.find(([, pattern]) => pattern.test(printed.trim()))?.[0];
  const kind = reported === "unknown" ? (own ?? reported) : reported;
  const date = readPrintedDate(printed);
  const { value = null } = row;
  const reviewReasons = reasonsOf([
    [hasOthers(row, ["kind", "printed", "value", "precision"]), "unexpected-date-row-fields"],
    [whole.length > LONGEST_PRINTED, "printed-date-too-long"],
    [!isOneOf(row.kind, KINDS), "invalid-date-kind"],
    [own === undefined && kind !== "unknown", "missing-printed-date-kind"],
    [own !== undefined && toKindGroup(own) !== toKindGroup(kind), "printed-date-kind-conflict"],
    [date.reason !== undefined, date.reason ?? ""],
    [kind === "unknown", "unknown-date-kind"],
    [!isOneOf(row.precision, PRECISIONS), "invalid-date-precision"],
    [value !== null && !(isText(value) && value.length <= 10), "invalid-reported-date"],
    [value !== null && value !== date.value, "unsupported-model-date"],
  ]);
  const precision = date.value === null ? "unknown" : date.value.length > 7 ? "day" : "month";
  return { kind, printed, value: date.value, precision, reportedValue: value, reviewReasons };
}

const toKindGroup = (kind: PackageDateKind) => (kind === "use-by" ? "expiry" : kind);

const GLUED = String.raw`\d{1,2}[-/.]\d{1,2}[-/.]\d{4}`;
/** What the words before a date make of it. The first that fits holds. */
const PRINTED_KINDS: readonly (readonly [PackageDateKind, RegExp])[] = [
  ["best-before", new RegExp(`^B${GLUED}`, "i")],
  ["manufactured", new RegExp(`^M${GLUED}`, "i")],
  ["best-before", /\bbest[\s-]*before\b|\bb\.?\s*b\.?\s*[:\s]|\bbbd\b|^b\s+\d/i],
  ["use-by", /\buse[\s-]*by\b/i],
  ["expiry", /\b(?:expiry|expires|expire|exp)\b/i],
  ["sell-by", /\bsell[\s-]*by\b/i],
  ["manufactured", /\b(?:manufactured|manufacturing|mfg|production|produced)\b|^m\s+\d/i],
  ["packed", /\b(?:packed|packaged|packing)\b/i],
];

interface PrintedDate {
  /** YYYY-MM-DD or YYYY-MM. */
  readonly value: string | null;
  readonly reason?: string;
}

const MONTHS = "jan feb mar apr may jun jul aug sep oct nov dec".split(" ");
const MONTH =
  "(jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)\\.?";
const GAP = "[\\s,./-]*";
const DAY = "(\\d{1,2})(?:st|nd|rd|th)?";
const dates = (pattern: string) => new RegExp(`(?<!\\d)${pattern}(?!\\d)`, "gi");

type Reader = (parts: readonly string[]) => string | undefined;
const write = (year = "", month: string | number = "", day = "") =>
  [year, String(month).padStart(2, "0"), day.padStart(2, "0")].join("-");
const monthOf = (name = "") => MONTHS.indexOf(name.slice(0, 3).toLowerCase()) + 1;

/** Whole dates in all their forms. Nothing is given for one whose day can't be told from its month. */
const WHOLE_DATES: readonly (readonly [RegExp, Reader])[] = [
  [dates("(\\d{4})\\s*([-/.])\\s*(\\d{1,2})\\s*\\2\\s*(\\d{1,2})"), ([year, , month, day]) => write(year, month, day)],
  [
    dates("(\\d{1,2})\\s*([-/.])\\s*(\\d{1,2})\\s*\\2\\s*(\\d{4})"),
    ([first = "", , second = "", year]) => {
      const [a, b] = [Number(first), Number(second)];
      if (a !== b && a >= 1 && a <= 12 && b >= 1 && b <= 12) return undefined;
      return b > 12 && a <= 12 ? write(year, first, second) : write(year, second, first);
    },
  ],
  [dates(`${DAY}${GAP}${MONTH}${GAP}(\\d{4})`), ([day, month, year]) => write(year, monthOf(month), day)],
  [dates(`${MONTH}${GAP}${DAY}${GAP}(\\d{4})`), ([month, day, year]) => write(year, monthOf(month), day)],
  [dates(`(\\d{4})${GAP}${MONTH}${GAP}${DAY}`), ([year, month, day]) => write(year, monthOf(month), day)],
];

const MONTH_DATES: readonly (readonly [RegExp, Reader])[] = [
  [dates("(?<!\\d[-/.])(\\d{4})[-/. ](\\d{1,2})"), ([year, month]) => write(year, month).slice(0, 7)],
  [dates("(?<!\\d[-/.])(\\d{1,2})[-/. ](\\d{4})"), ([month, year]) => write(year, month).slice(0, 7)],
  [dates(`${MONTH}${GAP}(\\d{4})`), ([month, year]) => write(year, monthOf(month)).slice(0, 7)],
  [dates(`(\\d{4})${GAP}${MONTH}`), ([year, month]) => write(year, monthOf(month)).slice(0, 7)],
];

/** The date that the printed text itself proves. */
function readPrintedDate(printed: string): PrintedDate {
  const text = collapseSpaces(printed).replace(new RegExp(`^([MB])(?=${GLUED})`, "i"), "$1 ");
  if (/^(?:(?:lot|batch)(?:\s+no)?|l)\b/i.test(text)) return { value: null, reason: "lot-code-is-not-a-date" };
  const whole = findDates(WHOLE_DATES, text);
  if (whole.includes(undefined)) return { value: null, reason: "ambiguous-day-month-order" };
  if (whole.some((date) => !isInRange(date) || !validCalendarDate(date!))) {
    return { value: null, reason: "invalid-calendar-date" };
  }
  const found =
    whole.length > 0 ? whole : findDates(MONTH_DATES, text).filter((date) => isInRange(date) && isMonth(date!));
  if (found.length > 1) return { value: null, reason: "multiple-dates-in-one-row" };
  const [value] = found;
  if (!value) return { value: null, reason: "incomplete-or-unrecognized-date" };
  return value.length > 7 ? { value } : { value, reason: "month-only-date" };
}

function findDates(forms: readonly (readonly [RegExp, Reader])[], text: string): readonly (string | undefined)[] {
  return [...new Set(forms.flatMap(([form, read]) => [...text.matchAll(form)].map(([, ...parts]) => read(parts))))];
}

const isInRange = (date = "") => date >= "2000" && date < "2201";
const isMonth = (date: string) => Number(date.slice(5)) >= 1 && Number(date.slice(5)) <= 12;

/** Rows that can't both be right are both in doubt. */
function markConflicts(rows: readonly ReadRow[]): readonly ReadRow[] {
  return rows.map((row, at) =>
    rows.some((other, place) => place !== at && isConflict(row, other))
      ? { ...row, reviewReasons: [...row.reviewReasons, "conflicting-date-evidence"] }
      : row,
  );
}

function isConflict(a: ReadRow, b: ReadRow): boolean {
  const [first, second] = [a, b].map(({ printed }) => collapseSpaces(printed).toLowerCase());
  const isSameKind = toKindGroup(a.kind) === toKindGroup(b.kind);
  if (first === second && !isSameKind) return true;
  if (!isSameKind || a.value === null || b.value === null) return false;
  return !a.value.startsWith(b.value) && !b.value.startsWith(a.value);
}
