import type { Page } from "../../shell/pagePart";
import { isHouseholdSyncAllowedForVersion, isSameBuild, type WebVersionStatus } from "../../shell/release";
import { webVersionStatus } from "../../shell/updates/webVersionCheck";

/** Whether this build may use the household's service. While the server is asked again, its last answer holds. */
export function isSyncAllowedBy(status: WebVersionStatus, transport: string): boolean {
  const isKnownCurrent =
    status.state === "checking" && status.live !== null && isSameBuild(status.current, status.live);
  return isKnownCurrent || isHouseholdSyncAllowedForVersion(status, transport);
}

export function isSyncAllowed(page: Page): boolean {
  return isSyncAllowedBy(page.kept.get(webVersionStatus), page.device.getState().syncTransport);
}
