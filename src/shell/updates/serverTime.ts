import type { KeptValue } from "../kept";
import type { Page } from "../pagePart";

interface ServerTime {
  readonly time: number;
  /** When it was told, by the page's own count, which nobody can set. */
  readonly toldAt: number;
}

const serverTime: KeptValue<ServerTime | undefined> = { initial: undefined };

export function noteServerTime(page: Page, answer: Response): void {
  const time = Date.parse(answer.headers.get("Date") ?? "");
  if (!Number.isNaN(time)) page.kept.set(serverTime, { time, toldAt: performance.now() });
}

/** What the server's clock shows, once it has been asked. After the device has slept it may be behind, never ahead. */
export function readServerTime(page: Page): Date | undefined {
  const told = page.kept.get(serverTime);
  return told && new Date(told.time + performance.now() - told.toldAt);
}
