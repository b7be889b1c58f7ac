import type { PlainRecord } from "../base/guards";
import { updateDeviceProfile } from "../device/deviceProfile";
import { getDeviceStore } from "../storage/deviceStore";
import { LEGACY_STORAGE_KEYS, RETIRED_STORAGE_KEYS, STORAGE_KEYS, STORED_KEYS } from "../storage/keys";
import { withAutomaticKitchenQueueLocks, withNamedLock } from "../storage/locks";
import { listPhotoSets, openRecordsBeside, type RecordsBeside } from "../storage/media/backup/recordsBeside";
import { dropUnfinishedRestore, noteUnfinishedRestore } from "../storage/media/backup/unfinishedRestore";
import { detachMedia } from "../storage/media/detachedMedia";
import { changePhotoNames, recordIdOf } from "../storage/photoNames";
import { replaceStoredTexts } from "../storage/storedValues";
import type { SubjectBackup } from "../storage/subjectBackup";
import { withStoredData } from "../storage/withStoredData";
import { bringPictures } from "./arrivingPictures";
import { finishRestore } from "./finishRestore";
import { readPlace } from "./fullBackup";
import type { VerifiedBackup } from "./inspectBackup";
import { assertNoRefusal } from "./makeBackup";
import { PRODUCT_PHOTOS } from "./productPhotos";
import type { FullBackupSummary } from "./summary";

const LONGEST_COPYING_MS = 15_000;
const NOT_SAFE_YET = "The backup is restored, but could be lost if the browser ends now. Keep it open for a minute.";
const HALF_UNDONE =
  "Full backup restore failed and rollback was incomplete. Keep the backup file and retry restore before making further changes.";

/**
 * Puts a backup in place of the whole kitchen, or changes nothing. The pictures come first, beside the old ones, and the
 * stores follow at one stroke: whenever the browser ends, one of the two kitchens is whole.
 */
export function restoreFullBackup(
  verified: VerifiedBackup,
  subjects: readonly SubjectBackup[],
): Promise<FullBackupSummary> {
  const locks = subjects.flatMap(({ lock }) => lock ?? []);
  const restore = locks.reduceRight<() => Promise<void>>(
    (operation, lock) => () => withNamedLock(lock, operation),
    () => replaceKitchen(verified, subjects),
  );
  return withAutomaticKitchenQueueLocks(async () => {
    await restore();
    return verified.backup.summary;
  });
}

async function replaceKitchen(verified: VerifiedBackup, subjects: readonly SubjectBackup[]): Promise<void> {
  assertNoRefusal(subjects, "restore");
  const afterwards = subjects.flatMap(({ beforeRestore }) => beforeRestore?.() ?? []);
  const { data } = verified.backup;
  await dropUnfinishedRestore();
  const elsewhere = subjects.flatMap((subject) => subject.elsewhere ?? []);
  const owned = elsewhere.flatMap(({ place, photosOf }) => {
    const value = readPlace(data, place);
    return value === undefined ? [] : (photosOf?.(value) ?? []);
  });
  const earlier = await listPhotoSets();
  const beside = openRecordsBeside(new Set(owned.map(recordIdOf)));
  const undo: (() => Promise<unknown>)[] = [dropUnfinishedRestore, beside.undo];
  try {
    const release = await bringPictures(verified, beside);
    undo.push(release);
    await noteUnfinishedRestore({
      values: Object.fromEntries(elsewhere.map(({ place }) => [place, readPlace(data, place)])),
      replacesProductPhotos: data[PRODUCT_PHOTOS] !== undefined,
    });
    const texts = planStores(data, subjects, beside);
    await withStoredData(() => {
      replaceStoredTexts(texts);
      updateDeviceProfile({ deploymentMode: "standalone", linkedHouseholdId: undefined });
      detachMedia(earlier.filter((photo) => !beside.recordIds.has(recordIdOf(photo))));
    });
    await release();
  } catch (error) {
    await undoAll(undo, error);
    throw error;
  }
  const unfinished = await finishRestore(subjects).then(
    () => undefined,
    (error: unknown) => error,
  );
  const isSafe = await getDeviceStore()?.copy.written(LONGEST_COPYING_MS);
  for (const work of afterwards) await work();
  if (unfinished) throw unfinished;
  if (isSafe === false) throw new Error(NOT_SAFE_YET);
}

/** What every key of the device's store holds afterwards, but for those that stay. */
function planStores(
  data: PlainRecord,
  subjects: readonly SubjectBackup[],
  { nameOf }: RecordsBeside,
): ReadonlyMap<string, string | null> {
  const texts = new Map<string, string | null>();
  const cleared = STORED_KEYS.filter(({ restore }) => restore !== "stays").map(({ key }) => key);
  for (const key of [
    ...cleared,
    ...Object.values(RETIRED_STORAGE_KEYS),
    ...Object.values(LEGACY_STORAGE_KEYS).flat(),
  ]) {
    texts.set(key, null);
  }
  for (const { key, place, write = JSON.stringify } of subjects.flatMap(({ stores = [] }) => stores)) {
    const value = changePhotoNames(key, readPlace(data, place), nameOf);
    if (value !== undefined) texts.set(key, write(value));
  }
  texts.set(STORAGE_KEYS.unfinishedRestore, "true");
  return texts;
}

async function undoAll(undo: readonly (() => Promise<unknown>)[], error: unknown): Promise<void> {
  const failures: unknown[] = [];
  for (const step of [...undo].reverse()) await step().catch((failure: unknown) => failures.push(failure));
  if (failures.length > 0) throw new AggregateError([error, ...failures], HALF_UNDONE);
}
