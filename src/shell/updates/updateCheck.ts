import type { Page } from "../pagePart";
import { checkNow } from "./webVersionCheck";

export type UpdateCheckResult = "update-available" | "current" | "offline" | "unavailable";

/** The answer for a user who asks for a newer release. */
export async function checkForUpdates(page: Page): Promise<UpdateCheckResult> {
  const { state } = await checkNow(page);
  // An update that was seen earlier stays known, but nobody can load it now.
  if (!navigator.onLine) return "offline";
  return state === "checking" ? "unavailable" : state;
}
