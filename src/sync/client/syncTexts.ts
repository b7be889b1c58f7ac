import { countOf } from "../../base/text";
import type { HouseholdSyncResult } from "./householdSync";
import type { SyncStatusSummary } from "./syncStatus";

/** What to say after "Sync now". */
export function describeProvendiSyncResult({ conflicts, pending }: HouseholdSyncResult): string {
  const are = (count: number) => (count === 1 ? "is" : "are");
  if (conflicts > 0) {
    return `${countOf(conflicts, "saved change")} ${are(conflicts)} queued for automatic reconciliation. Your work stays saved on this device; no device-version choice is needed.`;
  }
  if (pending > 0) {
    return `${countOf(pending, "change")} ${are(pending)} still waiting to send. Open Changes Waiting to Sync to see exactly what is waiting; Provendi will retry automatically while it is online.`;
  }
  return "Household synchronization completed. This device is up to date.";
}

export interface BaselineNotice {
  readonly state: "syncing" | "offline" | "needs-attention";
  readonly title: string;
  readonly detail: string;
}

/** What a device says while it takes over its household's kitchen. */
export function resolveHouseholdBaselineNoticeContent(
  connectionState: SyncStatusSummary["connectionState"],
): BaselineNotice {
  switch (connectionState) {
    case "needs-attention":
      return {
        state: "needs-attention",
        title: "Device setup needs attention",
        detail:
          "Open Menu, Account & Connections, then Manage Devices & Sync and review the reported problem. Provendi stopped before replacing your protected local data; setup needs your attention before it can continue.",
      };
    case "offline":
      return {
        state: "offline",
        title: "Device setup will resume automatically",
        detail:
          "Provendi could not reach the household service. It will retry after the connection returns; your existing local data remains protected.",
      };
    default:
      return {
        state: "syncing",
        title: "Setting up this device",
        detail:
          "Downloading your household pantry and recipes. Temporary zero stock totals will update when the first sync completes.",
      };
  }
}
