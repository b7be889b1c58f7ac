import { isListOf, isRecord, isText, type PlainRecord, parseJson } from "../base/guards";
import { recordIdOf } from "../storage/media/backup/recordsBeside";
import {
  isNativeScanMedia,
  isRecipeDisplayMedia,
  isRecipeSourceMedia,
  type NativeScanMedia,
  type RecipeDisplayMedia,
  type RecipeSourceMedia,
} from "../storage/media/records/mediaForms";
import { isMediaVaultObject } from "../storage/media/vault/vaultObject";
import type { PhotoKind, SubjectBackup } from "../storage/subjectBackup";
import { checkFullBackup, type FullBackup } from "./fullBackup";
import { countBytes, readLines, STREAMING_BACKUP_FORMAT, type StreamingBackupHeader } from "./streamingFile";

/** A file that may be restored. */
export type VerifiedBackup = { readonly file: File; readonly backup: FullBackup } & (
  | { readonly format: "streaming"; readonly header: StreamingBackupHeader; readonly headerLine: string }
  | { readonly format: "json"; readonly photos: PhotosWithin }
);

export interface PhotosWithin {
  readonly recipeSourceMedia: readonly RecipeSourceMedia[];
  readonly recipeDisplayMedia: readonly RecipeDisplayMedia[];
  readonly nativeScanMedia: readonly NativeScanMedia[];
}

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
  const backup = checkFullBackup(header.backup, subjects, new Set(ids));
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
  const record = parseJson(await file.text());
  if (record === undefined) throw new Error("This file is not valid JSON.");
  const data = isRecord(record) && isRecord(record.data) ? record.data : {};
  const photos = {
    recipeSourceMedia: readPhotos(data.recipeSourceMedia, isRecipeSourceMedia, ({ recipeId }) => recipeId),
    recipeDisplayMedia: readPhotos(data.recipeDisplayMedia, isRecipeDisplayMedia, ({ mediaId }) => mediaId),
    nativeScanMedia: readPhotos(data.nativeScanMedia, isNativeScanMedia, ({ mediaId }) => mediaId),
  };
  const list = (kind: PhotoKind, ids: readonly string[]) => ids.map((id) => recordIdOf({ kind, id }));
  const ids = new Set([
    ...list(
      "recipe-source-media",
      photos.recipeSourceMedia.map(({ recipeId }) => recipeId),
    ),
    ...list(
      "recipe-display-media",
      photos.recipeDisplayMedia.map(({ mediaId }) => mediaId),
    ),
    ...list(
      "native-scan-media",
      photos.nativeScanMedia.map(({ mediaId }) => mediaId),
    ),
  ]);
  return { file, format: "json", backup: checkFullBackup(record, subjects, ids), photos };
}

function readPhotos<Media>(
  all: unknown,
  isMedia: (value: unknown) => value is Media,
  idOf: (media: Media) => string,
): Media[] {
  if (all === undefined) return [];
  const entries = isRecord(all) ? Object.entries(all) : [["", all] as const];
  return entries.map(([id, media]) => {
    if (isMedia(media) && idOf(media) === id) return media;
    throw new Error("The backup is incomplete or contains invalid Provendi data.");
  });
}
