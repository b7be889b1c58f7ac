import type { Page } from "playwright-core";
import { STORED_DATA_LOCK } from "../../src/storage/locks";

/** Waits until all that was changed on the device is saved: a tick, for one, is shown a moment sooner. */
export function untilSaved(page: Page): Promise<void> {
  return page.evaluate((lock) => navigator.locks.request(lock, () => {}), STORED_DATA_LOCK);
}
