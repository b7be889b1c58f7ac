import { base64FromBytes, bytesFromBase64 } from "../base/base64";
import { isRecord, isText, parseJson } from "../base/guards";
import type { RecipeMediaBackupRecord, RecipeMediaBackupSnapshot } from "../storage/media/backup/backupSnapshot";
import type { StreamedVaultObject } from "../storage/media/mediaVault";
import type { MediaVaultObject } from "../storage/media/vault/vaultObject";
import type { FullBackup } from "./fullBackup";

// A .pvbackup file has one JSON record on each line: the header with all stores, every picture, and a last one that says
// that the file is whole.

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
    if (record === undefined) throw new Error("The streaming backup contains an unreadable record.");
    if (!isRecord(record)) throw new Error("The streaming backup contains an invalid record.");
    if (record.kind === "provendi-backup-complete" && !isComplete) {
      isComplete =
        record.objectCount === mediaObjectCount &&
        record.mediaBytes === mediaBytes &&
        expected.size === 0 &&
        bytesRead === mediaBytes;
      if (isComplete) continue;
      throw new Error("The streaming backup is incomplete or its completion record is invalid.");
    }
    if (isComplete || record.kind !== "recipe-media-object" || !isText(record.base64)) {
      throw new Error("The streaming backup contains an unexpected record.");
    }
    const object = takeExpected(expected, record.object);
    const bytes = bytesFromBase64(record.base64);
    if (!bytes) throw new Error("A streamed recipe image is not valid base64 data.");
    bytesRead += bytes.length;
    yield { object, blob: new Blob([bytes], { type: object.mimeType }) };
  }
  if (!isComplete) throw new Error("The streaming backup ended before its completion record.");
}

function takeExpected(expected: Map<string, MediaVaultObject>, described: unknown): MediaVaultObject {
  const object = isRecord(described) && isText(described.hash) ? expected.get(described.hash) : undefined;
  const isSame =
    isRecord(described) &&
    object?.fileName === described.fileName &&
    object?.mimeType === described.mimeType &&
    object?.byteLength === described.byteLength;
  if (!object || !isSame) {
    throw new Error("The streaming backup media inventory does not match its verified header.");
  }
  expected.delete(object.hash);
  return object;
}

/** One line at a time, however long the file is. */
export async function* readLines(file: Blob): AsyncGenerator<string> {
  const reader = file.stream().getReader();
  const decoder = new TextDecoder();
  let begun: string[] = [];
  try {
    for (;;) {
      const { done, value } = await reader.read();
      const text = done ? decoder.decode() : decoder.decode(value, { stream: true });
      const pieces = text.split("\n");
      const last = pieces.pop() ?? "";
      for (const piece of pieces) {
        yield [...begun, piece].join("").replace(/\r$/, "");
        begun = [];
      }
      if (last) begun.push(last);
      if (done) break;
    }
    if (begun.length > 0) yield begun.join("");
  } finally {
    await reader.cancel().catch(() => undefined);
  }
}
