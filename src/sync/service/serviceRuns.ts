import { createPrefixedId } from "../../base/ids";
import { type Member, requireHousehold } from "./households";
import { JOINING_REPLACES } from "./protocol";
import { refuse, type ServiceWork } from "./recoverable";

/** One for each start of the service: whoever sets its data back to an older copy begins a run of its own. */
const RUN = createPrefixedId("run");
const KEPT_RUNS = 200;

export function currentServiceRun(): string {
  return RUN;
}

/** Notes from which revision on this run writes. */
export function noteServiceRun(work: ServiceWork, member: Member, revision: number, run = RUN): void {
  const household = requireHousehold(work, member);
  const { runs = [] } = household;
  if (runs.at(-1)?.id === run) return;
  work.store.households.put({ ...household, runs: [...runs, { id: run, from: revision }].slice(-KEPT_RUNS) });
}

/**
 * Refuses a device that has seen more than the household holds: its data was set back to an older copy, and whatever
 * devices have sent since is missing or hidden.
 */
export function requireSameHistory(
  work: ServiceWork,
  member: Member,
  { revision, run }: { readonly revision: number; readonly run: unknown },
): void {
  const { runs = [] } = requireHousehold(work, member);
  const place = runs.findLastIndex(({ id }) => id === run);
  const next = runs[place + 1];
  const isAhead = revision > work.store.records.lastRevision(member.householdId);
  const wasSetBack =
    place < 0 ? run !== undefined && runs.length < KEPT_RUNS : next !== undefined && next.from < revision;
  if (isAhead || wasSetBack) throw refuse("invalid-request", SET_BACK);
}

const SET_BACK = `The household's server was set back to an older copy of its data. Delete the household, unlink all other devices, and create it anew on the device that has the newest. ${JOINING_REPLACES}`;
