import { validCalendarDate } from "../base/calendarDate";
import { isFilledText } from "../base/guards";

/** Packages that carry the same dates. */
export interface PackageDateGroup {
  readonly packageCount: number;
  readonly bestBeforeDate?: string;
  readonly expiryDate?: string;
}

/** A group while it is typed in. */
export interface DateGroupEntry {
  readonly id: number;
  readonly count: string;
  readonly bestBeforeDate: DateEntry;
  readonly expiryDate: DateEntry;
}

/** A browser's date field gives a half or impossible date as an empty text, and says so apart. */
export interface DateEntry {
  readonly text: string;
  readonly isUnreadable: boolean;
}

export const NO_DATE: DateEntry = { text: "", isUnreadable: false };
export const MOST_DATE_GROUPS = 50;

export function createDateGroupEntries(
  groups: readonly PackageDateGroup[] | undefined,
  totalPackages: number,
): DateGroupEntry[] {
  const first = groups?.length ? groups : [{ packageCount: totalPackages }];
  return first.map(({ packageCount, bestBeforeDate = "", expiryDate = "" }: PackageDateGroup, id) => ({
    id,
    count: String(packageCount),
    bestBeforeDate: { ...NO_DATE, text: bestBeforeDate },
    expiryDate: { ...NO_DATE, text: expiryDate },
  }));
}

export function haveMatchingCounts(entries: readonly DateGroupEntry[], totalPackages: number): boolean {
  const counts = entries.map(({ count }) => Number(count));
  return (
    counts.length > 0 &&
    counts.every((count) => Number.isSafeInteger(count) && count > 0) &&
    counts.reduce((sum, count) => sum + count, 0) === totalPackages
  );
}

export function haveReadableDates(entries: readonly DateGroupEntry[]): boolean {
  return entries
    .flatMap(({ bestBeforeDate, expiryDate }) => [bestBeforeDate, expiryDate])
    .every(({ text, isUnreadable }) => !isUnreadable && (text === "" || validCalendarDate(text) === text));
}

/** One more group, with a package of the first that can spare one. */
export function addDateGroup(entries: readonly DateGroupEntry[]): DateGroupEntry[] {
  const id = Math.max(-1, ...entries.map((entry) => entry.id)) + 1;
  const giver = entries.find(({ count }) => Number(count) > 1);
  return [
    ...entries.map((entry) => (entry === giver ? { ...entry, count: String(Number(entry.count) - 1) } : entry)),
    { id, count: "1", bestBeforeDate: NO_DATE, expiryDate: NO_DATE },
  ];
}

/** The packages of the group that goes belong to the first that stays. */
export function removeDateGroup(
  entries: readonly DateGroupEntry[],
  id: number,
  totalPackages: number,
): DateGroupEntry[] {
  const removed = entries.find((entry) => entry.id === id);
  const [first, ...others] = entries.filter((entry) => entry !== removed);
  if (!removed || !first) return [...entries];
  const count = others.length === 0 ? totalPackages : Number(first.count) + Number(removed.count);
  return [{ ...first, count: String(count) }, ...others];
}

export function toPackageDateGroups(entries: readonly DateGroupEntry[]): PackageDateGroup[] {
  return entries.map(({ count, bestBeforeDate, expiryDate }) => ({
    packageCount: Number(count),
    ...(isFilledText(bestBeforeDate.text) && { bestBeforeDate: bestBeforeDate.text }),
    ...(isFilledText(expiryDate.text) && { expiryDate: expiryDate.text }),
  }));
}

/** The dates of a package in one line. */
export function formatPackageDatesLabel(dates: Pick<PackageDateGroup, "bestBeforeDate" | "expiryDate">): string {
  const bestBefore = formatPackageDate(dates.bestBeforeDate);
  const expiry = formatPackageDate(dates.expiryDate);
  const parts = [bestBefore && `Best before ${bestBefore}`, expiry && `Use by ${expiry}`].filter(Boolean);
  return parts.join(" · ") || "Not recorded";
}

/** The day as the reader writes it, or an empty text where there is none. */
export function formatPackageDate(date: string | undefined): string {
  const valid = validCalendarDate(date);
  return valid && new Date(`${valid}T12:00:00`).toLocaleDateString(undefined, { dateStyle: "medium" });
}
