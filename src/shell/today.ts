import { useEffect, useState } from "react";
import { formatLocalIsoDate } from "../base/calendarDate";

/** Timers may end a little early. */
const AFTER_MIDNIGHT_MS = 50;

/** Today's date where the device is, as "YYYY-MM-DD". It follows midnight while it is enabled. */
export function useTodayDateKey(enabled: boolean): string {
  const [today, setToday] = useState(() => formatLocalIsoDate());
  useEffect(() => (enabled ? followToday(setToday) : undefined), [enabled]);
  return today;
}

/** Tells today's date at once, after each midnight, and when the page is looked at again: devices sleep over midnight. */
export function followToday(tell: (today: string) => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const update = () => {
    clearTimeout(timer);
    const now = new Date();
    // By the calendar, since a day may have 23 or 25 hours.
    const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1);
    timer = setTimeout(update, midnight.getTime() - now.getTime() + AFTER_MIDNIGHT_MS);
    tell(formatLocalIsoDate(now));
  };
  const updateWhenSeen = () => {
    if (document.visibilityState !== "hidden") update();
  };
  window.addEventListener("focus", update);
  window.addEventListener("pageshow", update);
  document.addEventListener("visibilitychange", updateWhenSeen);
  update();
  return () => {
    clearTimeout(timer);
    window.removeEventListener("focus", update);
    window.removeEventListener("pageshow", update);
    document.removeEventListener("visibilitychange", updateWhenSeen);
  };
}
