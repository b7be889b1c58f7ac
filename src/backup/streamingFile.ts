import { base64FromBytes, bytesFromBase64 } from "../base/base64";
import { isRecord, isText, parseJson } from "../base/guards";
import type { RecipeMediaBackupRecord, RecipeMediaBackupSnapshot } from "../storage/media/backup/backupSnapshot";
import type { StreamedVaultObject } from "../storage/media/mediaVault";
import type { MediaVaultObject } from "../storage/media/vault/vaultObject";
import type { FullBackup } from "./fullBackup";

// A .pvbackup file has one JSON record on each line: the header with all stores, every picture, and a last one that says
// that the file is whole.

/** Whoever has erased a device by the time of the restore has nothing else: so a file is checked to its end. */
export const NO_BACKUP = "This is not a Provendi backup.";
export const CUT_SHORT = "This backup is not complete. Copy it again, or choose another one.";
export const DAMAGED = "This backup is damaged. Copy it again, or choose another one.";

/** Far longer than any line of a backup: the first holds all records, and each other one a picture. */
const LONGEST_LINE = 200_000_000;

export const STREAMING_BACKUP_FORMAT = "provendi-streaming-full-backup";

export interface StreamingBackupHeader {
  readonly kind: "provendi-backup-header";
  readonly format: typeof STREAMING_BACKUP_FORMAT;
  readonly backupVersion: 1;
  readonly appVersion: string;
  readonly createdAt: string;
  readonly backup: FullBackup;
  readonly recipeMedia: RecipeMediaBackupSnapshot;
  readonly mediaObjectCount: number;
  readonly mediaBytes: number;
}

/** Stands for every picture in the header. */
const PLACEHOLDER = "data:image/gif;base64,R0lGODlhAQABAAAAACw=";

/** The photo sets as the header's own backup has them. */
export function toPlaceholders(records: readonly RecipeMediaBackupRecord[]) {
  const [recipeSourceMedia, recipeDisplayMedia, nativeScanMedia] = [{}, {}, {}] as Record<string, object>[];
  for (const record of records) {
    const { updatedAt } = record;
    if (record.kind === "recipe-source-media") {
      const { recipeId } = record;
      recipeSourceMedia![recipeId] = { recipeId, imageDataUrls: [PLACEHOLDER], updatedAt };
    } else if (record.kind === "recipe-display-media") {
      const { mediaId } = record;
      recipeDisplayMedia![mediaId] = { mediaId, imageDataUrl: PLACEHOLDER, updatedAt };
    } else {
      const { mediaId, imageMediaObjects, recipeCloseUpMediaObjects } = record;
      const fill = (name: string, { length }: readonly unknown[]) =>
        length > 0 && { [name]: Array.from({ length }, () => PLACEHOLDER) };
      nativeScanMedia![mediaId] = {
        mediaId,
        ...fill("imageDataUrls", imageMediaObjects),
        ...fill("recipeCloseUpImageDataUrls", recipeCloseUpMediaObjects),
        updatedAt,
      };
    }
  }
  return { recipeSourceMedia, recipeDisplayMedia, nativeScanMedia };
}

export async function writePictureLine({ object, blob }: StreamedVaultObject): Promise<string> {
  const base64 = base64FromBytes(new Uint8Array(await blob.arrayBuffer()));
  return `${JSON.stringify({ kind: "recipe-media-object", object, base64 })}\n`;
}

export function writeLastLine(objects: readonly MediaVaultObject[]): string {
  const counts = { objectCount: objects.length, mediaBytes: countBytes(objects) };
  return `${JSON.stringify({ kind: "provendi-backup-complete", ...counts })}\n`;
}

export function countBytes(objects: readonly MediaVaultObject[]): number {
  return objects.reduce((sum, { byteLength }) => sum + byteLength, 0);
}

/** The lines after the header, as pictures. Throws where they differ from what the header says. */
export async function* readPictures(
  lines: AsyncIterable<string>,
  { recipeMedia, mediaObjectCount, mediaBytes }: StreamingBackupHeader,
): AsyncGenerator<StreamedVaultObject> {
  const expected = new Map(recipeMedia.objects.map((object) => [object.hash, object]));
  let bytesRead = 0;
  let isComplete = false;
  for await (const line of lines) {
    if (line.trim() === "") continue;
    const record = parseJson(line);
    if (!isRecord(record)) throw new Error(DAMAGED);
    if (record.kind === "provendi-backup-complete" && !isComplete) {
      isComplete =
        record.objectCount === mediaObjectCount &&
        record.mediaBytes === mediaBytes &&
        expected.size === 0 &&
        bytesRead === mediaBytes;
      if (isComplete) continue;
      throw new Error(CUT_SHORT);
    }
    if (isComplete || record.kind !== "recipe-media-object" || !isText(record.base64)) {
      throw new Error(DAMAGED);
    }
    const object = takeExpected(expected, record.object);
    const bytes = bytesFromBase64(record.base64);
    if (!bytes) throw new Error(DAMAGED);
    bytesRead += bytes.length;
    yield { object, blob: new Blob([bytes], { type: object.mimeType }) };
  }
  if (!isComplete) throw new Error(CUT_SHORT);
}

function takeExpected(expected: Map<string, MediaVaultObject>, described: unknown): MediaVaultObject {
  const object = isRecord(described) && isText(described.hash) ? expected.get(described.hash) : undefined;
  const isSame =
    isRecord(described) &&
    object?.fileName === described.fileName &&
    object?.mimeType === described.mimeType &&
    object?.byteLength === described.byteLength;
  if (!object || !isSame) {
    throw new Error(DAMAGED);
  }
  expected.delete(object.hash);
  return object;
}

/** One line at a time, however long the file is. */
export async function* readLines(file: Blob): AsyncGenerator<string> {
  const reader = file.stream().getReader();
  const decoder = new TextDecoder();
  let begun: string[] = [];
  let length = 0;
  try {
    for (;;) {
      const { done, value } = await reader.read();
      const text = done ? decoder.decode() : decoder.decode(value, { stream: true });
      const pieces = text.split("\n");
      const last = pieces.pop() ?? "";
      for (const piece of pieces) {
        yield [...begun, piece].join("").replace(/\r$/, "");
        begun = [];
        length = 0;
      }
      if (last) begun.push(last);
      length += last.length;
      if (length > LONGEST_LINE) throw new Error(NO_BACKUP);
      if (done) break;
    }
    if (begun.length > 0) yield begun.join("");
  } finally {
    await reader.cancel().catch(() => undefined);
  }
}
