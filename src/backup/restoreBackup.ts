import type { PlainRecord } from "../base/guards";
import { updateDeviceProfile } from "../device/deviceProfile";
import { getDeviceStore } from "../storage/deviceStore";
import { LEGACY_STORAGE_KEYS, RETIRED_STORAGE_KEYS, STORED_KEYS } from "../storage/keys";
import { withAutomaticKitchenQueueLocks, withNamedLock } from "../storage/locks";
import { readVaultRecords } from "../storage/media/backup/backupSnapshot";
import { readArrivedRecords } from "../storage/media/backup/metadataRestore";
import { addRecordsBeside, photoNameOf, type RecordsBeside, recordIdOf } from "../storage/media/backup/recordsBeside";
import { detachMedia } from "../storage/media/detachedMedia";
import { releaseRecipeMediaVaultLeases, restoreRecipeMediaVaultObjects } from "../storage/media/mediaVault";
import { prepareDisplayRecord } from "../storage/media/records/displayMedia";
import type { VaultRecord } from "../storage/media/records/mediaForms";
import type { PreparedRecord } from "../storage/media/records/recordStore";
import { prepareSourceRecord } from "../storage/media/records/sourceMedia";
import { prepareScanRecord } from "../storage/media/scanPhotoSets";
import { replaceStoredTexts } from "../storage/storedValues";
import type { SubjectBackup } from "../storage/subjectBackup";
import { withStoredData } from "../storage/withStoredData";
import { readPlace } from "./fullBackup";
import type { PhotosWithin, VerifiedBackup } from "./inspectBackup";
import { assertNoRefusal } from "./makeBackup";
import { changePhotoNames } from "./photoNames";
import { readLines, readPictures } from "./streamingFile";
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
  assertNoRefusal(subjects);
  const afterwards = subjects.flatMap(({ beforeRestore }) => beforeRestore?.() ?? []);
  const { data } = verified.backup;
  const elsewhere = subjects.flatMap((subject) => subject.elsewhere ?? []);
  const undo: (() => Promise<unknown>)[] = [];
  try {
    const arrived = await bringPictures(verified);
    undo.push(arrived.release);
    const owned = elsewhere.flatMap(({ place, photosOf }) => {
      const value = readPlace(data, place);
      return value === undefined ? [] : (photosOf?.(value) ?? []);
    });
    const earlier = await readVaultRecords("all-recipe-media");
    const beside = await addRecordsBeside(arrived.records, new Set(owned.map(recordIdOf)));
    undo.push(beside.undo);
    for (const { place, read, replace, putBack } of elsewhere) {
      const { value } = await read();
      undo.push(() => putBack(value));
      await replace(readPlace(data, place));
    }
    const texts = planStores(data, subjects, beside);
    const shown = new Set(arrived.records.map((record) => recordIdOf(renamed(record, beside))));
    await withStoredData(() => {
      replaceStoredTexts(texts);
      updateDeviceProfile({ deploymentMode: "standalone", linkedHouseholdId: undefined });
      detachMedia(earlier.filter(({ id }) => !shown.has(id)).flatMap(toDetached));
    });
    await arrived.release();
  } catch (error) {
    await undoAll(undo, error);
    throw error;
  }
  const isSafe = await getDeviceStore()?.copy.written(LONGEST_COPYING_MS);
  for (const work of afterwards) await work();
  if (isSafe === false) throw new Error(NOT_SAFE_YET);
}

const renamed = (record: VaultRecord, { nameOf }: RecordsBeside) => {
  const photo = photoNameOf(record);
  return { kind: photo.kind, id: nameOf(photo) };
};

function toDetached(record: VaultRecord) {
  if (record.kind === "native-scan-media") return [];
  const family = record.kind === "recipe-source-media" ? "recipe-source" : "recipe-display";
  return [{ family, mediaId: photoNameOf(record).id } as const];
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
  for (const { key, place, photos, write = JSON.stringify } of subjects.flatMap(({ stores = [] }) => stores)) {
    const value = changePhotoNames(readPlace(data, place), photos, nameOf);
    if (value !== undefined) texts.set(key, write(value));
  }
  return texts;
}

/** Stores the pictures, where nothing shows them yet. `release` leaves those without a record to the clean-up. */
async function bringPictures(
  verified: VerifiedBackup,
): Promise<{ readonly records: readonly VaultRecord[]; readonly release: () => Promise<void> }> {
  if (verified.format === "json") return preparePictures(verified.photos);
  const { file, header, headerLine } = verified;
  if (header.mediaObjectCount === 0) {
    for await (const _picture of readPictures(linesAfter(file, headerLine), header));
    return { records: [], release: async () => undefined };
  }
  const session = await restoreRecipeMediaVaultObjects(readPictures(linesAfter(file, headerLine), header));
  try {
    return { records: readArrivedRecords(header.recipeMedia, session), release: session.rollback };
  } catch (error) {
    await session.rollback();
    throw error;
  }
}

async function* linesAfter(file: File, headerLine: string): AsyncGenerator<string> {
  let isFirst = true;
  try {
    for await (const line of readLines(file)) {
      if (!isFirst) yield line;
      else if (line !== headerLine) throw new Error(CHANGED);
      isFirst = false;
    }
  } catch (error) {
    // Browsers refuse to read on in a file that has changed.
    throw error instanceof DOMException ? new Error(CHANGED, { cause: error }) : error;
  }
}

const CHANGED = "The selected backup changed after it was inspected. Choose the file again.";

async function preparePictures({ recipeSourceMedia, recipeDisplayMedia, nativeScanMedia }: PhotosWithin) {
  const prepared: PreparedRecord[] = [];
  const release = () => releaseRecipeMediaVaultLeases(prepared.flatMap(({ leaseFileNames }) => leaseFileNames));
  try {
    for (const media of recipeSourceMedia) prepared.push(await prepareSourceRecord(media));
    for (const media of recipeDisplayMedia) prepared.push(await prepareDisplayRecord(media));
    for (const media of nativeScanMedia) prepared.push(await prepareScanRecord(media));
  } catch (error) {
    await release();
    throw error;
  }
  return { records: prepared.map(({ record }) => record), release };
}

async function undoAll(undo: readonly (() => Promise<unknown>)[], error: unknown): Promise<void> {
  const failures: unknown[] = [];
  for (const step of [...undo].reverse()) await step().catch((failure: unknown) => failures.push(failure));
  if (failures.length > 0) throw new AggregateError([error, ...failures], HALF_UNDONE);
}
