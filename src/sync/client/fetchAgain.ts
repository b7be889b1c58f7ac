import { type StorageBatchEntry, writeStorageBatch } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import type { SharedStore } from "../service/sharedStore";
import { SHARED_STORES } from "../service/sharedStores";
import { planClientStateWrite, readSyncClientState, type SyncClientState } from "./clientState";
import { isRecordIndexLost, planRecordIndexWrite, type RecordIndex, readRecordIndex } from "./recordIndex";
import { isGone } from "./sharedValues";

/**
 * Notes that the household has these records and this device has lost them. They stay in the index, at no revision: until
 * they come again, it is all that tells what is missing.
 */
export function planLostRecords(recordKeys: Iterable<string>): StorageBatchEntry {
  const known = new Map(readRecordIndex());
  for (const recordKey of recordKeys) known.set(recordKey, { ...known.get(recordKey), serverRevision: 0 });
  return planRecordIndexWrite(known);
}

/** The same, and has the next pull bring all that the household has. */
export function planFetchAgain(state: SyncClientState, recordKeys: Iterable<string>): StorageBatchEntry[] {
  const lost = hasForgotten(state) ? "unknown" : (state.lost ?? "marked");
  return [planClientStateWrite({ ...state, lastHouseholdRevision: 0, lost }), planLostRecords(recordKeys)];
}

/** Has what is lost come again with this exchange, and before anything else: nothing of it may seem to be all there is. */
export async function fetchLostRecords(link: SyncClientState): Promise<void> {
  if (findLostRecords().length === 0 && !hasForgotten(link)) return;
  await withStoredData(() => {
    const state = readSyncClientState();
    if (state?.householdId !== link.householdId) return;
    writeStorageBatch(planFetchAgain(state, findLostRecords()), "remote");
  });
}

/** Whether this device has lost what it knew of its household's records. Then it may have lost any of them. */
const hasForgotten = ({ lastHouseholdRevision, lost }: SyncClientState) =>
  (lastHouseholdRevision > 0 || lost !== undefined) && isRecordIndexLost();

function findLostRecords(): string[] {
  const index = readRecordIndex();
  const noted = [...index].flatMap(([recordKey, { serverRevision }]) => (serverRevision === 0 ? recordKey : []));
  return [...noted, ...findKnownRecords(index, SHARED_STORES.filter(isGone))];
}

/** What the household has of these stores. */
export function findKnownRecords(index: RecordIndex, stores: readonly SharedStore[]): string[] {
  const kinds = new Set(
    stores.flatMap(({ domain, records }) => records.map(({ recordType }) => `${domain}:${recordType}`)),
  );
  return [...index].flatMap(([recordKey, { fingerprint }]) =>
    fingerprint && kinds.has(recordKey.slice(0, recordKey.lastIndexOf(":"))) ? recordKey : [],
  );
}
