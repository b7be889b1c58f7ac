/** The text as a day "YYYY-MM-DD" of the years 2000 to 2200, or the empty text where it names no real day. */
export function validCalendarDate(value: unknown): string {
  const text = String(value ?? "").trim();
  if (!/^\d{4}-\d\d-\d\d$/.test(text)) return "";
  const year = Number(text.slice(0, 4));
  const month = Number(text.slice(5, 7));
  const day = Number(text.slice(8));
  if (year < 2000 || year > 2200 || month < 1 || month > 12 || day < 1) return "";
  const daysInMonth = new Date(Date.UTC(year, month, 0)).getUTCDate();
  return day <= daysInMonth ? text : "";
}

/** Whether a date is known and lies before the day. */
export function isCalendarDateBefore(date: string | undefined, day: string): boolean {
  return date !== undefined && date !== "" && date < day;
}

/** A written time in milliseconds, or NaN. A day alone begins where the device is: elsewhere it may still be the day before. */
export function readWrittenTime(text: string): number {
  return Date.parse(/^\d{4}-\d\d-\d\d$/.test(text) ? `${text}T00:00` : text);
}

/** The day "YYYY-MM-DD" of a moment where the device is. */
export function formatLocalIsoDate(moment = new Date()): string {
  const [year, month, day] = [moment.getFullYear(), moment.getMonth() + 1, moment.getDate()].map(String);
  return `${year!.padStart(4, "0")}-${month!.padStart(2, "0")}-${day!.padStart(2, "0")}`;
}
