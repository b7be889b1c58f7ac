import { listPhotoNames, recordIdOf } from "../../storage/photoNames";
import type { HouseholdServerRecord } from "./records";
import type { ServiceWork } from "./recoverable";
import { photoSetKey } from "./serviceStore";
import { findSharedKind } from "./sharedStores";

const DAY_MS = 24 * 60 * 60_000;
/** So long a device may have been away that still means to show them. */
const KEPT_UNUSED_MS = 30 * DAY_MS;
/** One may have 1.5 MB. */
const RECORDS_AT_ONCE = 10;

/** Removes the photos that no record has shown for a month. Looks for them once a day, since it reads all records. */
export function removeUnusedPhotos(work: ServiceWork, householdId: string): void {
  const { store, at } = work;
  const household = store.households.get(householdId);
  const now = Date.parse(at);
  if (!household || now - Date.parse(household.photosCheckedAt ?? household.createdAt) < DAY_MS) return;
  store.households.put({ ...household, photosCheckedAt: at });

  const sets = store.photoSets.listOf(householdId);
  if (sets.length === 0) return;
  const shown = findShownNames(work, householdId);
  const used = new Set<string>();
  const removed = new Set<string>();
  for (const { unusedSince, ...set } of sets) {
    const ids = set.photos.map(({ mediaId }) => mediaId);
    const isShown = shown.has(set.name);
    const isOld = !isShown && unusedSince !== undefined && now - Date.parse(unusedSince) >= KEPT_UNUSED_MS;
    for (const id of ids) (isOld ? removed : used).add(id);
    if (isOld) store.photoSets.remove(photoSetKey(householdId, set.name));
    else if (isShown === (unusedSince !== undefined)) {
      store.photoSets.put(isShown ? set : { ...set, unusedSince: at });
    }
  }
  for (const mediaId of removed) if (!used.has(mediaId)) store.photos.remove(householdId, mediaId);
}

function findShownNames({ store }: ServiceWork, householdId: string): ReadonlySet<string> {
  const names = new Set<string>();
  let revision = 0;
  for (;;) {
    const records = store.records.listAfter(householdId, revision, RECORDS_AT_ONCE) as HouseholdServerRecord[];
    for (const record of records) {
      const key = findSharedKind(record)?.store.key;
      for (const photos of key ? listPhotoNames(key, record.payload) : []) names.add(recordIdOf(photos));
    }
    if (records.length < RECORDS_AT_ONCE) return names;
    revision = records.at(-1)!.householdRevision;
  }
}
