import { messageOf } from "../base/errors";
import { toFileStamp } from "../base/fileStamp";
import type { PlainRecord } from "../base/guards";
import { APP_VERSION } from "../shell/appVersion";
import { withAutomaticKitchenQueueLocks } from "../storage/locks";
import {
  type RecipeMediaBackupRecord,
  readSoundBackupRecords,
  recipeMediaVaultObjectsForLogicalRecord,
} from "../storage/media/backup/backupSnapshot";
import {
  leaseVaultObjects,
  releaseRecipeMediaVaultLeases,
  streamRecipeMediaVaultObjects,
} from "../storage/media/mediaVault";
import { PHOTO_SETS } from "../storage/media/photoSets";
import type { ProductScanMedia } from "../storage/media/records/mediaForms";
import { migrateLegacyRecipeMediaToVault } from "../storage/media/vault/moveIntoVault";
import type { MediaVaultObject } from "../storage/media/vault/vaultObject";
import { recordIdOf } from "../storage/photoNames";
import { readStoredValue } from "../storage/storedValues";
import type { BackupStore, SubjectBackup } from "../storage/subjectBackup";
import { withStoredData } from "../storage/withStoredData";
import { createFullBackup, type FullBackup, listAllPhotos, listOddRecords, PHOTO_PLACES } from "./fullBackup";
import { type Kitchen, withoutLostPhotos } from "./lostPhotos";
import { putPlace } from "./places";
import { moveProductPhotos, PRODUCT_PHOTOS, readProductPhotos } from "./productPhotos";
import { writeStagedFile } from "./staging";
import {
  countBytes,
  STREAMING_BACKUP_FORMAT,
  type StreamingBackupHeader,
  toPlaceholders,
  writeLastLine,
  writePictureLine,
} from "./streamingFile";
import { type FullBackupSummary, formatBackupSummary } from "./summary";

export interface MadeBackup {
  readonly file: Blob;
  readonly fileName: string;
  readonly summary: FullBackupSummary;
  /** The same in words. */
  readonly contents: string;
  /** What the backup has to do without: the names of records whose pictures can't be read. */
  readonly leftOut: readonly string[];
  /** The names of records that this release can't read. The backup has them as they are stored. */
  readonly unread: readonly string[];
  /** Checked piece by piece while it was written. */
  readonly isVerified: boolean;
}

/** Puts the whole kitchen into one file, while no queue is at work. */
export function makeFullBackup(
  subjects: readonly SubjectBackup[],
  createdAt = new Date().toISOString(),
): Promise<MadeBackup> {
  return withAutomaticKitchenQueueLocks(async () => {
    assertNoRefusal(subjects, "make");
    await migrateLegacyRecipeMediaToVault();
    const kitchen = await readKitchen(subjects);
    const made = (await makeStreamed(kitchen, subjects, createdAt)) ?? (await makeWhole(kitchen, subjects, createdAt));
    return {
      ...made,
      contents: formatBackupSummary(kitchen.data),
      unread: listOddRecords(kitchen.data, subjects),
    };
  });
}

export function assertNoRefusal(subjects: readonly SubjectBackup[], work: "make" | "restore"): void {
  for (const { refusal } of subjects) {
    const sentence = refusal?.(work);
    if (sentence) throw new Error(sentence);
  }
}

type WrittenBackup = Omit<MadeBackup, "unread" | "contents">;

async function readKitchen(subjects: readonly SubjectBackup[]): Promise<Kitchen> {
  const data: PlainRecord = { automaticKitchen: { version: 1 } };
  const leftOut: string[] = [];
  for (const { place, read } of subjects.flatMap(({ elsewhere = [] }) => elsewhere)) {
    const found = await read();
    putPlace(data, place, found.value);
    leftOut.push(...(found.leftOut ?? []));
  }
  const stores = subjects.flatMap((subject) => subject.stores ?? []);
  const values = await withStoredData(() => stores.map(readStrictly));
  stores.forEach(({ place }, index) => {
    if (values[index] !== undefined) putPlace(data, place, values[index]);
  });
  return { data, leftOut };
}

function readStrictly({ key, label, isValid, untouched, read }: BackupStore): unknown {
  const { status, value, error } = read?.() ?? readStoredValue<unknown>(key, untouched, { validate: isValid });
  if (status === "missing") return untouched;
  if (status === "available") return value;
  const trouble = error === "Validation failed" ? "has an invalid structure" : "is unreadable";
  throw new Error(`Cannot create a trustworthy backup because ${label} ${trouble}.`);
}

/** Null where this device has no private files. */
async function makeStreamed(
  kitchen: Kitchen,
  subjects: readonly SubjectBackup[],
  createdAt: string,
): Promise<WrittenBackup | null> {
  const present = await readSoundBackupRecords();
  const wanted = new Map(
    listAllPhotos(kitchen.data, subjects).flatMap((photo) => {
      const record = present.get(recordIdOf(photo));
      return record ? [[recordIdOf(photo), record] as const] : [];
    }),
  );
  const objects = new Map(
    [...wanted.values()].flatMap(recipeMediaVaultObjectsForLogicalRecord).map((object) => [object.hash, object]),
  );
  let leases: readonly string[] = [];
  const written = new Map<string, MediaVaultObject>();
  const productPhotos: Record<string, ProductScanMedia> = {};
  try {
    const pictures = await writeStagedFile(async (write) => {
      leases = await leaseVaultObjects([...objects.values()]);
      for (const object of objects.values()) {
        const line = await readPictureLine(object);
        if (!line) continue;
        await write(line);
        written.set(object.hash, object);
      }
      for await (const media of readProductPhotos(kitchen.data)) {
        productPhotos[media.profileId] = await moveProductPhotos(media, async (object, blob) => {
          if (written.has(object.hash)) return;
          await write(await writePictureLine({ object, blob }));
          written.set(object.hash, object);
        });
      }
      await write(writeLastLine([...written.values()]));
    });
    if (!pictures) return null;
    const records = new Map(
      [...wanted].flatMap(([id, record]) => {
        const whole = keepReadable(record, (object) => written.has(object.hash));
        return whole ? [[id, whole] as const] : [];
      }),
    );
    const isWhole = (id: string) =>
      recipeMediaVaultObjectsForLogicalRecord(wanted.get(id)!).every((object) => written.has(object.hash));
    const { data, leftOut } = withoutLostPhotos(kitchen, subjects, (photo) => {
      const id = recordIdOf(photo);
      if (!records.has(id)) return "lost";
      return photo.kind === "recipe-display-media" || isWhole(id) ? "whole" : "partial";
    });
    const named = new Set(listAllPhotos(data, subjects).map(recordIdOf));
    const header = createHeader(
      { ...data, [PRODUCT_PHOTOS]: productPhotos },
      createdAt,
      [...records].filter(([id]) => named.has(id)).map(([, record]) => record),
      [...written.values()],
    );
    return {
      file: new Blob([`${JSON.stringify(header)}\n`, pictures], { type: "application/x-provendi-backup" }),
      fileName: `Provendi-Full-Backup-${toFileStamp(createdAt)}.pvbackup`,
      summary: header.backup.summary,
      leftOut,
      isVerified: true,
    };
  } finally {
    await releaseRecipeMediaVaultLeases(leases);
  }
}

async function readPictureLine(object: MediaVaultObject): Promise<string | undefined> {
  try {
    for await (const picture of streamRecipeMediaVaultObjects([object])) return await writePictureLine(picture);
  } catch (error) {
    console.warn("[Provendi] A backup does without a picture.", messageOf(error, ""));
  }
  return undefined;
}

/** What is left of a photo set whose other pictures can't be read. */
function keepReadable(
  record: RecipeMediaBackupRecord,
  isReadable: (object: MediaVaultObject) => boolean,
): RecipeMediaBackupRecord | undefined {
  if (record.kind === "recipe-display-media") {
    const { thumbnailMediaObject, ...others } = record;
    if (!isReadable(record.mediaObject)) return undefined;
    return thumbnailMediaObject && isReadable(thumbnailMediaObject) ? record : others;
  }
  if (record.kind === "recipe-source-media") {
    const mediaObjects = record.mediaObjects.filter(isReadable);
    return mediaObjects.length > 0 ? { ...record, mediaObjects } : undefined;
  }
  const imageMediaObjects = record.imageMediaObjects.filter(isReadable);
  const recipeCloseUpMediaObjects = record.recipeCloseUpMediaObjects.filter(isReadable);
  const isEmpty = imageMediaObjects.length + recipeCloseUpMediaObjects.length === 0;
  return isEmpty ? undefined : { ...record, imageMediaObjects, recipeCloseUpMediaObjects };
}

function createHeader(
  data: PlainRecord,
  createdAt: string,
  records: readonly RecipeMediaBackupRecord[],
  objects: readonly MediaVaultObject[],
): StreamingBackupHeader {
  return {
    kind: "provendi-backup-header",
    format: STREAMING_BACKUP_FORMAT,
    backupVersion: 1,
    appVersion: APP_VERSION,
    createdAt,
    backup: createFullBackup({ ...data, ...toPlaceholders(records) }, createdAt),
    recipeMedia: { schemaVersion: 1, scope: "all-recipe-media", records, objects },
    mediaObjectCount: objects.length,
    mediaBytes: countBytes(objects),
  };
}

/** The older form, with all pictures within the record. */
async function makeWhole(
  kitchen: Kitchen,
  subjects: readonly SubjectBackup[],
  createdAt: string,
): Promise<WrittenBackup> {
  const names = new Map(listAllPhotos(kitchen.data, subjects).map((photo) => [recordIdOf(photo), photo]));
  const written = new Map<string, { readonly place: string; readonly id: string; readonly content: Blob }>();
  for (const [recordId, { kind, id }] of names) {
    const { place, read } = PHOTO_SETS[kind];
    const media = await read(id).catch(() => null);
    // A file's parts needn't stay in memory.
    if (media) written.set(recordId, { place, id, content: new Blob([JSON.stringify(media)]) });
  }
  const { data, leftOut } = withoutLostPhotos(kitchen, subjects, (photo) =>
    written.has(recordIdOf(photo)) ? "whole" : "lost",
  );
  const named = new Set(listAllPhotos(data, subjects).map(recordIdOf));
  const photos = new Map([...PHOTO_PLACES.keys(), PRODUCT_PHOTOS].map((place) => [place, new Map<string, Blob>()]));
  for (const [recordId, { place, id, content }] of written) {
    if (named.has(recordId)) photos.get(place)!.set(id, content);
  }
  for await (const media of readProductPhotos(data)) {
    photos.get(PRODUCT_PHOTOS)!.set(media.profileId, new Blob([JSON.stringify(media)]));
  }
  const counted = Object.fromEntries([...photos].map(([place, sets]) => [place, [...sets.keys()]]));
  const backup = createFullBackup({ ...data, ...counted }, createdAt);
  return {
    file: new Blob(writeInParts({ ...backup, data }, photos), { type: "application/json;charset=utf-8" }),
    fileName: `Provendi-Full-Backup-${toFileStamp(createdAt)}.json`,
    summary: backup.summary,
    leftOut,
    isVerified: false,
  };
}

/** All photos together may be longer than any text can be. */
function writeInParts(
  { data, ...head }: FullBackup,
  photos: ReadonlyMap<string, ReadonlyMap<string, Blob>>,
): BlobPart[] {
  const open = (value: object) => JSON.stringify(value).slice(0, -1);
  const parts: BlobPart[] = [`${open(head)},"data":${open(data)}`];
  for (const [place, sets] of photos) {
    parts.push(`,${JSON.stringify(place)}:{`);
    for (const [index, [id, content]] of [...sets].entries()) {
      parts.push(`${index > 0 ? "," : ""}${JSON.stringify(id)}:`, content);
    }
    parts.push("}");
  }
  return [...parts, "}}"];
}
