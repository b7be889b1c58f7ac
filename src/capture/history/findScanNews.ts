import { readAutomaticRecipeQueue } from "../../import/queue/queueStore";
import type { ScanNews } from "../scanNews";
import { buildScanHistoryEntries, READY } from "./historyEntries";
import { readScanHistoryVisibility } from "./visibility";

export async function findScanNews(): Promise<ScanNews | null> {
  const jobs = await readAutomaticRecipeQueue();
  const entries = buildScanHistoryEntries({ jobs, scans: [], trips: [], readings: [], purchases: [], deviceId: "" });
  const visibility = readScanHistoryVisibility();
  for (const { key, isNews, name, status, view } of entries.toReversed()) {
    if (!isNews || visibility.has(key) || view.kind !== "recipe") continue;
    return { text: status === READY ? `${name} has been read.` : `${name} needs attention.`, view };
  }
  return null;
}
