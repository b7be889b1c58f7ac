import { type Member, requireHousehold } from "./households";
import { type HouseholdPullPage, type HouseholdServerRecord, MAX_PULL_PAGE_BYTES, PULL_PAGE_SIZE } from "./records";
import type { ServiceWork } from "./recoverable";
import { currentServiceRun, noteServiceRun, requireSameHistory } from "./serviceRuns";

interface PullRequest {
  readonly afterHouseholdRevision: number;
  readonly limit?: number;
  /** The run that the device was told with its last page. */
  readonly serviceRun?: unknown;
}

/** The records written after a revision, page by page. */
export function pullRecords(work: ServiceWork, member: Member, request: PullRequest): HouseholdPullPage {
  const { householdId } = requireHousehold(work, member);
  const after = Math.max(0, request.afterHouseholdRevision);
  requireSameHistory(work, member, { revision: after, run: request.serviceRun });
  const householdRevision = work.store.records.lastRevision(householdId);
  noteServiceRun(work, member, householdRevision);
  const limit = Math.min(PULL_PAGE_SIZE, Math.max(1, Math.round(request.limit ?? PULL_PAGE_SIZE)));
  const found = work.store.records.listAfter(householdId, after, limit) as HouseholdServerRecord[];
  const records = takePage(found);
  const last = records.at(-1)?.householdRevision ?? after;
  return {
    householdRevision,
    records,
    hasMore: last < householdRevision,
    nextAfterHouseholdRevision: last,
    serviceRun: currentServiceRun(),
  };
}

/** As many as a page may weigh, and at least one: a record that came in also goes out. */
function takePage(records: readonly HouseholdServerRecord[]): HouseholdServerRecord[] {
  const encoder = new TextEncoder();
  let bytes = 2;
  const end = records.findIndex((record, at) => {
    bytes += encoder.encode(JSON.stringify(record)).length + 1;
    return at > 0 && bytes > MAX_PULL_PAGE_BYTES;
  });
  return end < 0 ? [...records] : records.slice(0, end);
}
