import { isValidPlanDate } from "./planGuards";
import type { RecipeOccasion } from "./planRecords";

const DAY = 86_400_000;

// Plans speak of days, not of moments: all of it is reckoned in one time zone, so that no other can move a day.

/** Every day from the first to the last. */
export function listPlanDays(start: string, end: string): string[] {
  return Array.from({ length: Math.max(0, countPlanDays(start, end)) }, (_, index) => movePlanDay(start, index));
}

/** The day so many days later. */
export function movePlanDay(day: string, by: number): string {
  return new Date(Date.parse(day) + by * DAY).toISOString().slice(0, 10);
}

/** How many days there are from the first to the last, both counted. */
export function countPlanDays(start: string, end: string): number {
  return Math.round((Date.parse(end) - Date.parse(start)) / DAY) + 1;
}

/** Now, or just after a time that lies ahead of this device's clock. */
export function getLaterTime(previous: string, now = Date.now()): string {
  const after = Date.parse(previous) + 1;
  return new Date(Number.isNaN(after) ? now : Math.max(now, after)).toISOString();
}

/** The plan's first and last day, as far as they are set. */
export function getPlanRange({ startDate, date, endDate }: RecipeOccasion) {
  const start = startDate ?? date;
  return { start, end: endDate ?? start };
}

const labels = {
  label: new Intl.DateTimeFormat(undefined, {
    weekday: "short",
    day: "numeric",
    month: "short",
    year: "numeric",
    timeZone: "UTC",
  }),
  long: new Intl.DateTimeFormat(undefined, {
    weekday: "long",
    day: "numeric",
    month: "short",
    year: "numeric",
    timeZone: "UTC",
  }),
  short: new Intl.DateTimeFormat(undefined, { day: "numeric", month: "short", timeZone: "UTC" }),
  weekday: new Intl.DateTimeFormat(undefined, { weekday: "short", timeZone: "UTC" }),
};

const format = (form: keyof typeof labels, date: string) => labels[form].format(Date.parse(`${date}T12:00:00Z`));

/** A day as people read it, such as "Mon, 8 Jun 2026". */
export function formatPlanDateLabel(date: string | undefined): string {
  if (!date) return "Date not set";
  return isValidPlanDate(date) ? format("label", date) : date;
}

/** "Mon, 8 Jun 2026 to Sun, 14 Jun 2026", or the one day there is. */
export function formatPlanDateRange(start: string | undefined, end: string | undefined): string {
  return start && end && start !== end
    ? `${formatPlanDateLabel(start)} to ${formatPlanDateLabel(end)}`
    : formatPlanDateLabel(start || end);
}

/** A day at the head of a timetable's row: "8 Jun", or in full. */
export function formatMealDateLabel(date: string, long = false): string {
  return format(long ? "long" : "short", date);
}

export function formatWeekday(date: string): string {
  return format("weekday", date);
}
