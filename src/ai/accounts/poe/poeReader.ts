import { isFilledText } from "../../../base/guards";
import { getDeviceStore } from "../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../storage/keys";
import { prepareCapturedScanImage } from "../../../storage/media/imagePreparation";
import { withStoredData } from "../../../storage/withStoredData";
import { LONGEST_TRANSCRIPTION_MS } from "../accountRequests";
import { writePhotoRequest } from "../photoBody";
import {
  PoeReaderError,
  type PoeReaderStatus,
  parsePoeReaderStatus,
  sendPoeReaderRequest,
  UNREADABLE,
} from "./poeRequests";

export { PoeReaderError, type PoeReaderStatus } from "./poeRequests";

/** What Poe may read on this device. Each kind has a switch of its own. */
export const POE_READER_KINDS = ["recipe", "product", "receipt"] as const;
export type PoeReaderKind = (typeof POE_READER_KINDS)[number];

const LONGEST_SIDE = 2400;
const LONGEST_PHOTOS = 24_000_000;

/** The instruction that goes with the photos of a till slip. */
export const POE_TILL_SLIP_PROMPT = [
  "Transcribe only the printed till slip from these photos in page order. Return plain text.",
  "Start with the printed shop name and date on individual lines. Include the currency only if printed.",
  "Put each distinct item on one line with its printed description, including readable pack size, followed by its printed final line total including tax. Leave unreadable prices blank. End with the exact printed grand total on a line beginning Total.",
  "Skip barcodes, codes, cashier details, payments and tax subtotals. Omit any repeated page overlap. Do not calculate, infer, add headings, or include commentary.",
].join("\n");

const keyOf = (kind: PoeReaderKind) => `${STORAGE_KEYS.poeReader}${kind}`;

export function isPoeReaderEnabled(kind: PoeReaderKind): boolean {
  return getDeviceStore()?.getItem(keyOf(kind)) === "enabled";
}

export function setPoeReaderEnabled(kind: PoeReaderKind, isEnabled: boolean): void {
  if (isEnabled) getDeviceStore()?.setItem(keyOf(kind), "enabled");
  else getDeviceStore()?.removeItem(keyOf(kind));
}

export function disablePoeReaders(): void {
  for (const kind of POE_READER_KINDS) setPoeReaderEnabled(kind, false);
}

export async function readPoeReaderStatus(signal?: AbortSignal): Promise<PoeReaderStatus> {
  return parsePoeReaderStatus(await sendPoeReaderRequest({ signal }));
}

/** Poe's own page opens by itself: what comes of a sign-in shows in the status. */
export async function sendPoeReaderAction(
  action: "connect" | "cancel" | "disconnect",
  signal?: AbortSignal,
): Promise<PoeReaderStatus> {
  return parsePoeReaderStatus(await sendPoeReaderRequest({ body: { action }, signal }));
}

/** For the erase of the device. */
export async function erasePoeReaderLocal(signal?: AbortSignal): Promise<void> {
  const body = { action: "erase-local", confirmedDeviceErasure: true };
  await sendPoeReaderRequest({ body, signal, mayBeMissing: true });
  await withStoredData(disablePoeReaders);
}

interface PoeReading {
  readonly kind: PoeReaderKind;
  readonly prompt: string;
  /** Data URLs, in page order. */
  readonly photos: readonly string[];
  readonly signal?: AbortSignal;
  readonly requestId?: string;
}

/** The text that Poe reads in the photos. None leave once Poe is turned off for their kind. */
export async function readPhotosWithPoe({ kind, photos, signal, ...rest }: PoeReading): Promise<string> {
  const assertWanted = () => {
    signal?.throwIfAborted();
    if (isPoeReaderEnabled(kind)) return;
    throw new Error("Enable Poe for this photo type in Account & Connections to read the saved photos.");
  };
  assertWanted();
  if (photos.length < 1 || photos.length > 8) {
    throw new Error("Poe can read one to eight photos together. Your originals are kept.");
  }
  const prepared: string[] = [];
  for (const photo of photos) {
    prepared.push(await prepareCapturedScanImage(photo, LONGEST_SIDE));
    assertWanted();
  }
  if (prepared.reduce((length, photo) => length + photo.length, 0) > LONGEST_PHOTOS) {
    throw new Error("These prepared photos are too large to read together. Your originals are kept.");
  }
  const { prompt, requestId = crypto.randomUUID().replaceAll("-", "") } = rest;
  const body = await writePhotoRequest({ action: "read", requestId, kind, prompt }, "imageDataUrls", prepared);
  assertWanted();
  const { text } = await sendPoeReaderRequest({ body, signal, longestMs: LONGEST_TRANSCRIPTION_MS });
  if (!isFilledText(text)) throw new PoeReaderError(UNREADABLE);
  return text.trim();
}
