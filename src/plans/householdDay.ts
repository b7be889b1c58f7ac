import { formatLocalIsoDate } from "../base/calendarDate";
import type { Page } from "../shell/pagePart";
import { readServerTime } from "../shell/updates/serverTime";

/**
 * The day on which planned meals are over for all devices of a household: the server's, since one device's clock may be ten
 * days ahead. Nobody knows it until the server has answered.
 */
export function readHouseholdDay(page: Page): string | undefined {
  const isShared = page.device.getState().linkedHouseholdId !== undefined;
  const now = isShared ? readServerTime(page) : new Date();
  return now && formatLocalIsoDate(now);
}
