import { isText } from "../../../base/guards";
import { writeLongJsonText } from "../../../base/longJsonText";
import { MINIMAX_RECIPE_MODEL_ID } from "./miniMaxChecks";
import { refuseUnless } from "./miniMaxError";

const MOST_PHOTOS = 8;
const LONGEST_PHOTO = 3_900_000;
const LONGEST_TOGETHER = 25_165_824;
const QUESTION =
  "Please extract the text from these recipe images accurately, in their supplied page order. Return only the visible text in reading order. Preserve the original wording, quantities, fractions, units, headings and numbered steps. Do not analyze, rewrite, complete missing text or add information. Mark genuinely unreadable text as [unreadable].";

export function checkChosenPhotos(photos: readonly string[]): void {
  const isPhoto = (photo: unknown) =>
    isText(photo) && photo.length <= LONGEST_PHOTO && /^data:image\/(?:jpeg|png|webp);base64,/.test(photo);
  const isFitting =
    Array.isArray(photos) &&
    photos.length >= 1 &&
    photos.length <= MOST_PHOTOS &&
    photos.every(isPhoto) &&
    lengthOf(photos) <= LONGEST_TOGETHER;
  refuseUnless(isFitting, "image", "Choose between one and eight recipe photos within the photo size limit.");
}

/** Makes each photo a JPEG of a size that the reader takes. What is no whole picture never leaves the device. */
export async function preparePhotos(
  photos: readonly string[],
  prepare: (photo: string) => Promise<string>,
  signal: AbortSignal,
): Promise<string[]> {
  const prepared: string[] = [];
  for (const photo of photos) {
    const jpeg = await prepare(photo);
    signal.throwIfAborted();
    refuseUnless(isWholeJpeg(jpeg), "image", "The recipe photo could not be prepared. Your original is kept.");
    prepared.push(jpeg);
  }
  const isFitting = lengthOf(prepared) <= LONGEST_TOGETHER;
  refuseUnless(isFitting, "image", "The prepared photos are too large. Your originals are kept.");
  return prepared;
}

/** The question with its photos. */
export async function composeMiniMaxRequest(photos: readonly string[]): Promise<Blob> {
  const settings = {
    model: MINIMAX_RECIPE_MODEL_ID,
    stream: false,
    temperature: 0,
    max_tokens: 8192,
    reasoning: { effort: "low", exclude: true },
    provider: {
      only: ["minimax"],
      order: ["minimax"],
      allow_fallbacks: false,
      require_parameters: true,
      data_collection: "allow",
      zdr: false,
      max_price: { prompt: 0, completion: 0, image: 0, request: 0 },
    },
  };
  const head = `${JSON.stringify(settings).slice(0, -1)},"messages":[{"role":"user","content":[`;
  const parts: BlobPart[] = [head, JSON.stringify({ type: "text", text: QUESTION })];
  for (const photo of photos) {
    parts.push(`,{"type":"image_url","image_url":{"url":"`, await writeLongJsonText(photo), `","detail":"high"}}`);
  }
  return new Blob([...parts, "]}]}"]);
}

const JPEG = "data:image/jpeg;base64,";
/** The first three bytes of every JPEG. */
const JPEG_START = "/9j/";

function isWholeJpeg(photo: unknown): boolean {
  if (!isText(photo) || photo.length > LONGEST_PHOTO || !photo.startsWith(JPEG + JPEG_START)) return false;
  const isBase64 = /^[A-Za-z\d+/]+={0,2}$/.test(photo.slice(JPEG.length));
  const length = photo.length - JPEG.length;
  const end = photo.slice(-4);
  return isBase64 && length % 4 === 0 && length > JPEG_START.length && btoa(atob(end)) === end;
}

function lengthOf(photos: readonly string[]): number {
  return photos.reduce((sum, { length }) => sum + length, 0);
}
