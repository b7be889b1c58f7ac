import { type AutomaticRecipeJob, isDirectWrittenRecipeJob, nameJob } from "../../import/queue/recipeJob";

/** One line of the scan history. */
export interface ScanHistoryEntry {
  readonly key: string;
  readonly captureId: string;
  readonly name: string;
  readonly status: string;
  readonly isWorking: boolean;
  readonly createdAt: string;
}

/** Whatever was scanned or handed to AI on this device, the newest first. */
export function buildScanHistoryEntries(jobs: readonly AutomaticRecipeJob[]): readonly ScanHistoryEntry[] {
  return jobs
    .filter((job) => job.status === "completed" || !isDirectWrittenRecipeJob(job))
    .map((job) => ({
      key: `recipe:${job.id}`,
      captureId: job.id,
      name: nameJob(job),
      status: job.status === "needs-help" && job.accountReading?.recipe ? READY : STATUSES[job.status],
      isWorking: job.status === "queued" || job.status === "processing",
      createdAt: job.createdAt,
    }))
    .reverse();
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
