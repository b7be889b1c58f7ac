import { compareCodeUnits } from "../../base/order";
import { type AutomaticRecipeJob, isDirectWrittenRecipeJob, nameJob } from "../../import/queue/recipeJob";
import { nameScan } from "../../products/scans/scanNames";
import type { NativeScan } from "../../products/scans/scanRecords";
import type { CaptureView } from "../captureView";

/** One line of the scan history. */
export interface ScanHistoryEntry {
  readonly key: string;
  readonly kind: keyof typeof SCAN_KIND_LABELS;
  readonly name: string;
  readonly status: string;
  readonly isWorking: boolean;
  readonly createdAt: string;
  /** What opens it. */
  readonly view: CaptureView;
}

export const SCAN_KIND_LABELS = { product: "Product", recipe: "Recipe", receipt: "Till slip" } as const;

/** Whatever was scanned or handed to AI on this device, and what the household has yet to finish, the newest first. */
export function buildScanHistoryEntries(
  jobs: readonly AutomaticRecipeJob[],
  scans: readonly NativeScan[],
  deviceId: string,
): readonly ScanHistoryEntry[] {
  const recipes = jobs.filter((job) => job.status === "completed" || !isDirectWrittenRecipeJob(job)).map(toRecipeEntry);
  const shared = scans
    .filter(({ captureTask }) => captureTask?.status === "pending")
    .map((scan) => toSharedEntry(scan, deviceId));
  return [...recipes, ...shared].sort((a, b) => compareCodeUnits(b.createdAt, a.createdAt));
}

function toRecipeEntry(job: AutomaticRecipeJob): ScanHistoryEntry {
  return {
    key: `recipe:${job.id}`,
    kind: "recipe",
    name: nameJob(job),
    status: job.status === "needs-help" && job.accountReading?.recipe ? READY : STATUSES[job.status],
    isWorking: job.status === "queued" || job.status === "processing",
    createdAt: job.createdAt,
    view: { kind: "recipe", captureId: job.id, origin: "history" },
  };
}

function toSharedEntry(scan: NativeScan, deviceId: string): ScanHistoryEntry {
  const holder = scan.captureTask?.processingDeviceId;
  return {
    key: `native:${scan.id}`,
    kind: scan.kind,
    name: nameScan(scan),
    status: holder ? `In progress on ${holder === deviceId ? "this" : "another"} device` : "Saved for later",
    isWorking: holder !== undefined,
    createdAt: scan.capturedAt,
    view: { kind: "shared", scanId: scan.id },
  };
}

const READY = "Ready to review";
const STATUSES: Readonly<Record<AutomaticRecipeJob["status"], string>> = {
  queued: "Waiting to be read",
  processing: "Reading recipe",
  waiting: "Needs attention",
  "needs-help": "Needs attention",
  "awaiting-destination": READY,
  completed: "Recipe saved",
};
