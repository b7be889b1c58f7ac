import { DEFAULT_HOUSEHOLD_SYNC_PREFERENCE } from "../../device/syncPreference";
import { readHouseholdSyncPreference, saveHouseholdSyncPreference } from "../../settings/settings";
import type { Page } from "../../shell/pagePart";
import { withStoredData } from "../../storage/withStoredData";

/** The longest that a browser's timer waits. */
const LONGEST_TIMER_MS = 2_147_483_647;

/** Ends a pause when its time has come, also while the page was closed or the device slept. */
export default function endPauseInTime(page: Page): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;

  const check = () => {
    clearTimeout(timer);
    const preference = readHouseholdSyncPreference();
    if (preference.mode !== "paused") return;
    const left = preference.until - Date.now();
    if (left > 0) {
      timer = setTimeout(check, Math.min(left, LONGEST_TIMER_MS));
      return;
    }
    // Settings that can't be read stay as they are: the next visit tries again.
    withStoredData(() => {
      const now = readHouseholdSyncPreference();
      const isSame = now.mode === "paused" && now.until === preference.until;
      if (isSame) saveHouseholdSyncPreference(DEFAULT_HOUSEHOLD_SYNC_PREFERENCE);
    }).catch(() => undefined);
  };
  const unfollow = page.data.subscribe(({ settings }, before) => settings !== before.settings && check());
  window.addEventListener("pageshow", check);
  document.addEventListener("visibilitychange", check);
  check();
  return () => {
    clearTimeout(timer);
    unfollow();
    window.removeEventListener("pageshow", check);
    document.removeEventListener("visibilitychange", check);
  };
}
