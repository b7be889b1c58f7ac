import { type StorageBatchEntry, writeStorageBatch } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { SHARED_STORES } from "../service/sharedStores";
import { planClientStateWrite, readSyncClientState, type SyncClientState } from "./clientState";
import { planRecordIndexWrite, readRecordIndex } from "./recordIndex";
import { isGone } from "./sharedValues";

/**
 * Has the next pull bring these records once more. They stay in the index: until they come again, it is all that tells what
 * this device lacks.
 */
export function planFetchAgain(state: SyncClientState, recordKeys: Iterable<string>): StorageBatchEntry[] {
  const known = new Map(readRecordIndex());
  for (const recordKey of recordKeys) known.set(recordKey, { ...known.get(recordKey), serverRevision: 0 });
  return [planClientStateWrite({ ...state, lastHouseholdRevision: 0 }), planRecordIndexWrite(known)];
}

/**
 * Where a whole store is gone, all of it comes again with this exchange, and before anything else: one record put into an
 * empty store would look like all there is.
 */
export async function fetchLostStores(householdId: string): Promise<void> {
  if (findLostRecords().length === 0) return;
  await withStoredData(() => {
    const state = readSyncClientState();
    if (state?.householdId === householdId) writeStorageBatch(planFetchAgain(state, findLostRecords()), "remote");
  });
}

/** What the household has of the stores that are gone here. */
function findLostRecords(): string[] {
  const kinds = new Set(
    SHARED_STORES.filter(isGone).flatMap(({ domain, records }) =>
      records.map(({ recordType }) => `${domain}:${recordType}`),
    ),
  );
  if (kinds.size === 0) return [];
  return [...readRecordIndex()].flatMap(([recordKey, { fingerprint }]) =>
    fingerprint && kinds.has(recordKey.slice(0, recordKey.lastIndexOf(":"))) ? recordKey : [],
  );
}
