import { isListOf, isRecord, isText, type PlainRecord, parseJson } from "../base/guards";
import { parseJsonFile } from "../base/jsonStream";
import { PHOTO_SETS } from "../storage/media/photoSets";
import { isIntact, isMediaVaultObject } from "../storage/media/vault/vaultObject";
import { recordIdOf } from "../storage/photoNames";
import type { SubjectBackup } from "../storage/subjectBackup";
import { checkFullBackup, type FullBackup, INCOMPLETE, PHOTO_PLACES } from "./fullBackup";
import { areProductPhotos, PRODUCT_PHOTOS } from "./productPhotos";
import {
  CUT_SHORT,
  countBytes,
  DAMAGED,
  NO_BACKUP,
  readLines,
  readPictures,
  STREAMING_BACKUP_FORMAT,
  type StreamingBackupHeader,
} from "./streamingFile";

/** A file that may be restored. The pictures stay in it until then. */
export type VerifiedBackup = { readonly file: File; readonly backup: FullBackup } & (
  | { readonly format: "streaming"; readonly header: StreamingBackupHeader; readonly headerLine: string }
  | { readonly format: "json" }
);

/**
 * Checks a file to its end without changing anything, and tells how far it is, from 0 to 1. Throws the sentence that
 * refuses it.
 */
export async function inspectBackup(
  file: File,
  subjects: readonly SubjectBackup[],
  onProgress?: (share: number) => void,
): Promise<VerifiedBackup> {
  const name = file.name.toLowerCase();
  if (!/\.(pvbackup|json)$/.test(name)) {
    throw new Error("Choose a Provendi full backup (.pvbackup or older .json file).");
  }
  if (file.size === 0) throw new Error("The backup file is empty.");
  const isStreamed = name.endsWith(".pvbackup");
  const head = await file.slice(0, 100).text();
  if (!(isStreamed ? STREAMED_HEAD : /^\s*\{/).test(head)) throw new Error(NO_BACKUP);
  const tail = (await file.slice(-LONGEST_TAIL).text()).trimEnd();
  return isStreamed ? inspectStreamed(file, subjects, tail, onProgress) : inspectWhole(file, subjects, tail);
}

const STREAMED_HEAD = /^\s*\{\s*"kind"\s*:\s*"provendi-backup-header"/;
/** Room for the last line, and for as many blank ones as any program adds. */
const LONGEST_TAIL = 64 * 1024;

async function inspectStreamed(
  file: File,
  subjects: readonly SubjectBackup[],
  tail: string,
  onProgress?: (share: number) => void,
): Promise<VerifiedBackup> {
  const last = parseJson(tail.slice(tail.lastIndexOf("\n") + 1));
  if (!isRecord(last) || last.kind !== "provendi-backup-complete") throw new Error(CUT_SHORT);
  const lines = readLines(file);
  const { value: headerLine = "" } = await lines.next();
  const header = parseJson(headerLine);
  if (!isRecord(header)) throw new Error(DAMAGED);
  const isSupported = header.format === STREAMING_BACKUP_FORMAT && header.backupVersion === 1;
  if (!isSupported) throw new Error("This backup format is not supported by this version of Provendi.");
  if (!isComplete(header)) throw new Error(DAMAGED);
  const { objects, records } = header.recipeMedia;
  const hashes = new Set(objects.map(({ hash }) => hash));
  if (hashes.size < objects.length || countBytes(objects) !== header.mediaBytes) {
    throw new Error(DAMAGED);
  }
  const ids = records.map((record) =>
    recordIdOf({ kind: record.kind, id: record.kind === "recipe-source-media" ? record.recipeId : record.mediaId }),
  );
  const backup = await checkFullBackup(header.backup, subjects, new Set(ids), hashes);
  let checkedBytes = 0;
  for await (const { object, blob } of readPictures(lines, header)) {
    if (!(await isIntact(new Uint8Array(await blob.arrayBuffer()), object))) throw new Error(DAMAGED);
    checkedBytes += object.byteLength;
    onProgress?.(checkedBytes / header.mediaBytes);
  }
  return { file, format: "streaming", backup, header, headerLine };
}

function isComplete(header: PlainRecord): header is PlainRecord & StreamingBackupHeader {
  const { recipeMedia, mediaObjectCount, mediaBytes, appVersion, createdAt } = header;
  return (
    isRecord(recipeMedia) &&
    recipeMedia.schemaVersion === 1 &&
    isListOf(recipeMedia.records, isRecord) &&
    isListOf(recipeMedia.objects, isMediaVaultObject) &&
    mediaObjectCount === recipeMedia.objects.length &&
    Number.isSafeInteger(mediaBytes) &&
    isText(appVersion) &&
    isText(createdAt)
  );
}

async function inspectWhole(file: File, subjects: readonly SubjectBackup[], tail: string): Promise<VerifiedBackup> {
  if (!tail.endsWith("}")) throw new Error(CUT_SHORT);
  const photos = new Set<string>();
  const record = await parseJsonFile(file, PHOTO_PATHS, (media, id, place) => {
    if (place === PRODUCT_PHOTOS) {
      if (!areProductPhotos({ [id]: media })) throw new Error(INCOMPLETE);
      return { profileId: id, updatedAt: "-" };
    }
    const kind = PHOTO_PLACES.get(place)!;
    const { isMedia, idOf } = PHOTO_SETS[kind];
    if (!isMedia(media) || idOf(media) !== id) throw new Error(INCOMPLETE);
    photos.add(recordIdOf({ kind, id }));
    return null;
  });
  if (record === undefined) throw new Error(DAMAGED);
  return { file, format: "json", backup: await checkFullBackup(record, subjects, photos) };
}

/** Where a file has pictures in its records. */
export const PHOTO_PATHS = [...PHOTO_PLACES.keys(), PRODUCT_PHOTOS].map((place) => `data.${place}.*`);
