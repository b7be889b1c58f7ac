import { isListOf, isRecord, isText, type PlainRecord, parseJson } from "../base/guards";
import { parseJsonFile } from "../base/jsonStream";
import { PHOTO_SETS } from "../storage/media/photoSets";
import { isMediaVaultObject } from "../storage/media/vault/vaultObject";
import { recordIdOf } from "../storage/photoNames";
import type { SubjectBackup } from "../storage/subjectBackup";
import { checkFullBackup, type FullBackup, INCOMPLETE, PHOTO_PLACES } from "./fullBackup";
import { areProductPhotos, PRODUCT_PHOTOS } from "./productPhotos";
import { countBytes, readLines, STREAMING_BACKUP_FORMAT, type StreamingBackupHeader } from "./streamingFile";

/** A file that may be restored. The pictures stay in it until then. */
export type VerifiedBackup = { readonly file: File; readonly backup: FullBackup } & (
  | { readonly format: "streaming"; readonly header: StreamingBackupHeader; readonly headerLine: string }
  | { readonly format: "json" }
);

/** Checks a file without changing anything. Throws the sentence that refuses it. */
export async function inspectBackup(file: File, subjects: readonly SubjectBackup[]): Promise<VerifiedBackup> {
  const name = file.name.toLowerCase();
  if (name.endsWith(".pvbackup")) return inspectStreamed(file, subjects);
  if (name.endsWith(".json")) return inspectWhole(file, subjects);
  throw new Error("Choose a Provendi full backup (.pvbackup or older .json file).");
}

async function inspectStreamed(file: File, subjects: readonly SubjectBackup[]): Promise<VerifiedBackup> {
  const headerLine = await readFirstLine(file);
  if (!headerLine) throw new Error("The backup file is empty.");
  const header = parseJson(headerLine);
  if (header === undefined) throw new Error("The Provendi backup header is not valid JSON.");
  if (!isRecord(header)) throw new Error("This is not a Provendi streaming backup file.");
  const isSupported =
    header.kind === "provendi-backup-header" && header.format === STREAMING_BACKUP_FORMAT && header.backupVersion === 1;
  if (!isSupported) throw new Error("This is not a supported Provendi streaming backup file.");
  if (!isComplete(header)) throw new Error("The Provendi backup header is incomplete.");
  const { objects, records } = header.recipeMedia;
  const hashes = new Set(objects.map(({ hash }) => hash));
  if (hashes.size < objects.length || countBytes(objects) !== header.mediaBytes) {
    throw new Error("The Provendi backup media inventory is inconsistent.");
  }
  const ids = records.map((record) =>
    recordIdOf({ kind: record.kind, id: record.kind === "recipe-source-media" ? record.recipeId : record.mediaId }),
  );
  const backup = checkFullBackup(header.backup, subjects, new Set(ids), hashes);
  return { file, format: "streaming", backup, header, headerLine };
}

export async function readFirstLine(file: File): Promise<string> {
  for await (const line of readLines(file)) return line;
  return "";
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

async function inspectWhole(file: File, subjects: readonly SubjectBackup[]): Promise<VerifiedBackup> {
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
  if (record === undefined) throw new Error("This file is not valid JSON.");
  return { file, format: "json", backup: checkFullBackup(record, subjects, photos) };
}

/** Where a file has pictures in its records. */
export const PHOTO_PATHS = [...PHOTO_PLACES.keys(), PRODUCT_PHOTOS].map((place) => `data.${place}.*`);
