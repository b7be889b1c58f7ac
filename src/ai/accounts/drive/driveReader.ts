/*
 * Has photos read through the user's Google Drive and returns their text. The photos are checked
 * here first, then the connection, and only then are they uploaded in a single request. After that
 * the reading is polled by its id until it is complete, has failed or takes too long. The id is
 * derived from the capture, so cancelling and acknowledging need nothing but the capture's id.
 * Once the upload begins, an abort also asks the reader to cancel.
 */
import { sha256Hex } from "../../../base/hash";
import type { AccountTranscription } from "../accountStatus";
import { DriveReadFailure } from "./driveFailure";
import { sendDriveReaderRequest } from "./driveRequests";
import { canDriveConnectionRead, type DriveReaderStatus } from "./driveStatus";

export { DriveReadFailure, describeDriveReadFailure } from "./driveFailure";

const MOST_PHOTOS = 8;
const LARGEST_PHOTO = 4_194_304;
/**
 * Three photos of the largest size fill this exactly; eight photos must be smaller on average.
 */
const LARGEST_PHOTOS = 12_582_912;
const POLL_MS = 600;
/**
 * Seventeen minutes, counted from the answer to the upload.
 */
const LONGEST_READING_MS = 1_020_000;

interface DriveReading {
  /** The same id means the same reading: trying again uploads nothing twice. */
  readonly captureId: string;
  /** The connection that the user has approved. */
  readonly connectionId: string;
  readonly signal?: AbortSignal;
  /** Gets sentences for the user. The reading waits for it. */
  readonly onProgress?: (message: string) => unknown;
}

/** The text that Google reads in the photos. It is kept there until `acknowledgeDriveReaderResult`. */
export async function readPhotosWithDriveReader(
  photos: readonly string[],
  { captureId, connectionId, signal, onProgress }: DriveReading,
): Promise<AccountTranscription> {
  assertReadable(photos);
  const requestId = deriveDriveReaderRequestId(captureId);
  const assertWanted = (message: string) => {
    if (signal?.aborted) throw new DOMException(message, "AbortError");
  };
  assertWanted("Photo reading was cancelled.");
  await onProgress?.("Checking your Google photo connection…");
  // The check runs whether the request succeeded or failed, so an abort surfaces as AbortError and
  // not as the error of the broken request.
  const { connection } = await sendDriveReaderRequest({ signal }).finally(() =>
    assertWanted("Photo reading was cancelled."),
  );
  // A ready connection isn't enough: if another account has been connected since, its id differs
  // and the photos are not sent.
  if (!canDriveConnectionRead(connection) || connection.id !== connectionId) {
    throw new Error(connection.message || "Sign in to Google again from Account & Connections. Your photos are kept.");
  }

  // Sent without the signal, which has already aborted when this runs as its listener. Errors are
  // swallowed because nobody waits for the outcome.
  const cancel = () => cancelDriveReaderRead(captureId).catch(() => undefined);
  signal?.addEventListener("abort", cancel);
  try {
    let status = await sendDriveReaderRequest({ body: { action: "read", requestId }, images: photos, signal });
    const deadline = Date.now() + LONGEST_READING_MS;
    for (;;) {
      assertWanted(CANCELLED);
      const { operation } = status;
      // Another reading's status, or none, must not be taken for this one. It ends here without a
      // second upload.
      if (operation?.id !== requestId) {
        throw new Error("Google reading status was lost. Reopen this saved capture; no new upload was started.");
      }
      await onProgress?.(operation.message);
      if (operation.status === "complete") {
        // Missing text counts as empty. Blanks are trimmed for the test alone, and the text is
        // returned as it came.
        const text = operation.rawText ?? "";
        if (!text.trim()) throw new Error("No readable text was returned. Your original photos are kept.");
        const modelId = "google-drive-image-text";
        return { text, provider: "google-drive", accountId: connectionId, modelId, requestId };
      }
      if (operation.status !== "running") throw new DriveReadFailure(operation);
      if (Date.now() > deadline) {
        // Not awaited, so the user hears of the timeout at once.
        void cancel();
        throw new Error("Reading took too long. Cleanup continues; reopen this capture to check its status.");
      }
      await wait(POLL_MS);
      // An abort doesn't shorten the wait, so it is noticed here, before another request goes out.
      assertWanted(CANCELLED);
      status = await sendDriveReaderRequest({ operationId: requestId, signal });
    }
  } catch (error) {
    // After an abort, whatever was thrown gives way to the AbortError, so callers can tell giving
    // up from failing.
    assertWanted(CANCELLED);
    throw error;
  } finally {
    signal?.removeEventListener("abort", cancel);
  }
}

const CANCELLED = "Photo reading was cancelled. Temporary-file cleanup continues.";

function cancelDriveReaderRead(captureId: string): Promise<DriveReaderStatus> {
  return sendDriveReaderRequest({
    body: { action: "cancel-read", requestId: deriveDriveReaderRequestId(captureId) },
  });
}

/** Lets the reader forget the text. To be called once that is stored here. */
export async function acknowledgeDriveReaderResult(captureId: string): Promise<void> {
  await sendDriveReaderRequest({ body: { action: "acknowledge", requestId: deriveDriveReaderRequestId(captureId) } });
}

/** A UUID that every device makes alike from the same capture. */
export function deriveDriveReaderRequestId(captureId: string): string {
  // The prefix is part of each id. With another one, a saved capture would get a new id and be
  // uploaded again as a new reading.
  const digest = sha256Hex(`provendi-drive-v1:${captureId}`);
  // Keeps the low two bits of the digit and sets the high one, as a UUID's variant demands: "f" is
  // 15, becomes 3, then 11, and is written "b".
  const variant = ((Number.parseInt(digest[16]!, 16) & 0b0011) | 0b1000).toString(16);
  // Digit 12 is replaced by the version 4 and digit 16 by the variant. 12 + 1 + 3 + 1 + 15 makes
  // 32 digits.
  const digits = `${digest.slice(0, 12)}4${digest.slice(13, 16)}${variant}${digest.slice(17, 32)}`;
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, "$1-$2-$3-$4-$5");
}

export function wait(milliseconds: number): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, milliseconds);
  });
}

function assertReadable(photos: readonly string[]): void {
  // Four base64 characters hold three bytes, so "AAAA" counts as 3. Padding is counted too, which
  // can make a photo seem up to two bytes larger.
  const sizes = photos.map((photo) => Math.floor(((photo.length - photo.indexOf(",") - 1) * 3) / 4));
  const total = sizes.reduce((sum, size) => sum + size, 0);
  // The lower bound is needed: for an empty list, Math.max gives -Infinity and the other
  // conditions would hold.
  const areAllowed =
    photos.length >= 1 &&
    photos.length <= MOST_PHOTOS &&
    photos.every((photo) => /^data:image\/(?:png|jpeg);base64,/i.test(photo.slice(0, 40))) &&
    Math.max(...sizes) <= LARGEST_PHOTO &&
    total <= LARGEST_PHOTOS;
  if (areAllowed) return;
  throw new Error(
    "Choose up to eight JPEG or PNG photos, no larger than 4 MB each and 12 MB together. Your originals are kept.",
  );
}
