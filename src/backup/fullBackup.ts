import { isFiniteNumber, isRecord, isText, type PlainRecord } from "../base/guards";
import { nameOfRecord } from "../base/recordName";
import { APP_VERSION } from "../shell/appVersion";
import { type PhotoKind, STORAGE_SCHEMA_VERSION } from "../storage/keys";
import { PHOTO_SETS } from "../storage/media/photoSets";
import { listPhotoNames, recordIdOf } from "../storage/photoNames";
import type { SubjectBackup } from "../storage/subjectBackup";
import { putPlace, readPlace } from "./places";
import { areProductPhotos, PRODUCT_PHOTOS } from "./productPhotos";
import { type FullBackupSummary, summarizeFullBackupData } from "./summary";

const FULL_BACKUP_FORMAT = "provendi-full-backup";

/** All that a household keeps, as one record. */
export interface FullBackup {
  readonly format: typeof FULL_BACKUP_FORMAT;
  readonly backupVersion: 1;
  readonly appSchemaVersion: number;
  readonly appVersion: string;
  readonly createdAt: string;
  readonly summary: FullBackupSummary;
  readonly data: PlainRecord;
  /** Names of what an earlier version has saved and this one can't read, found when the file was opened. */
  readonly unread?: readonly string[];
}

export function createFullBackup(data: PlainRecord, createdAt: string): FullBackup {
  return {
    format: FULL_BACKUP_FORMAT,
    backupVersion: 1,
    appSchemaVersion: STORAGE_SCHEMA_VERSION,
    appVersion: APP_VERSION,
    createdAt,
    summary: summarizeFullBackupData(data),
    data,
  };
}

export const INCOMPLETE = "The backup is incomplete or contains invalid Provendi data.";

/**
 * The backup of a file, with what older files lack. Throws the sentence that refuses it. `photos` are the records that
 * the file brings, and `pictures` the hashes of those that have lines of their own.
 */
export async function checkFullBackup(
  file: unknown,
  subjects: readonly SubjectBackup[],
  photos: ReadonlySet<string>,
  pictures?: ReadonlySet<string>,
): Promise<FullBackup> {
  if (!isRecord(file) || file.format !== FULL_BACKUP_FORMAT)
    throw new Error("This is not a Provendi full backup file.");
  const { backupVersion, appSchemaVersion, appVersion, createdAt } = file;
  if (backupVersion !== 1) throw new Error("This backup format is not supported by this version of Provendi.");
  if (!isFiniteNumber(appSchemaVersion) || appSchemaVersion > STORAGE_SCHEMA_VERSION) {
    throw new Error("This backup was created by a newer Provendi data schema.");
  }
  if (!isText(appVersion) || !isText(createdAt)) throw new Error("The backup metadata is incomplete.");
  if (!isRecord(file.data)) throw new Error(INCOMPLETE);
  if (!areProductPhotos(file.data[PRODUCT_PHOTOS], pictures)) throw new Error(INCOMPLETE);
  let data = completeData(file.data, createdAt, subjects);
  // What is made of older records may name photos that never came to the device of the backup.
  assertPhotos(data, subjects, photos);
  const unread: string[] = [];
  for (const { bringUpToDate } of subjects) {
    const current = await bringUpToDate?.(data);
    if (!current) continue;
    data = current.data;
    unread.push(...current.unread);
  }
  return { ...createFullBackup(data, createdAt), appSchemaVersion, appVersion, unread };
}

function completeData(data: PlainRecord, createdAt: string, subjects: readonly SubjectBackup[]): PlainRecord {
  const complete: PlainRecord = { ...data };
  for (const { place, isValid, whenLeftOut } of subjects.flatMap(({ stores = [] }) => stores)) {
    let value = readPlace(data, place);
    if (value === undefined && whenLeftOut) {
      value = whenLeftOut(complete, createdAt);
      if (value === undefined) continue;
    }
    if (!isValid(value)) throw new Error(INCOMPLETE);
    putPlace(complete, place, value);
  }
  for (const { place, isValid, invalid = INCOMPLETE } of subjects.flatMap(({ elsewhere = [] }) => elsewhere)) {
    const value = readPlace(data, place);
    if (value !== undefined && !isValid(value)) throw new Error(invalid);
  }
  return complete;
}

/** One and several of each kind, as a refusal names them. */
const MISSING: readonly (readonly [kind: PhotoKind, one: string, several: string])[] = [
  ["recipe-display-media", "saved recipe image is", "saved recipe images are"],
  ["recipe-source-media", "protected original recipe photo set is", "protected original recipe photo sets are"],
  [
    "native-scan-media",
    "pending scan photo set or saved till-slip photo set is",
    "pending scan photo set or saved till-slip photo set are",
  ],
];

function assertPhotos(data: PlainRecord, subjects: readonly SubjectBackup[], photos: ReadonlySet<string>): void {
  const named = new Map(listAllPhotos(data, subjects).map((photo) => [recordIdOf(photo), photo]));
  for (const [kind, one, several] of MISSING) {
    const { length } = [...named].filter(([id, photo]) => photo.kind === kind && !photos.has(id));
    if (length === 0) continue;
    throw new Error(`The backup is incomplete because ${length} ${length === 1 ? one : several} missing.`);
  }
}

/** Where JSON files have photo sets, and of which kind. */
export const PHOTO_PLACES = new Map(
  Object.entries(PHOTO_SETS).map(([kind, { place }]) => [place, kind as PhotoKind] as const),
);

/** Every photo set that the data names. */
export function listAllPhotos(data: PlainRecord, subjects: readonly SubjectBackup[]) {
  return subjects.flatMap(({ stores = [], elsewhere = [] }) => [
    ...stores.flatMap(({ key, place }) => listPhotoNames(key, readPlace(data, place))),
    ...elsewhere.flatMap(({ place, photosOf }) => {
      const value = readPlace(data, place);
      return value === undefined ? [] : (photosOf?.(value) ?? []);
    }),
  ]);
}

/** The names of records that this release can't read. They travel as they are stored. */
export function listOddRecords(data: PlainRecord, subjects: readonly SubjectBackup[]): string[] {
  return subjects.flatMap(({ stores = [] }) =>
    stores.flatMap(({ place, list }) => {
      const value = list && readPlace(data, place);
      return value ? list.sort(value).odd.map((row) => nameOfRecord(row) ?? "") : [];
    }),
  );
}
