import { isFilledText, isRecord } from "../../../base/guards";
import { readNativeScanMedia, saveNativeScanMedia } from "../scanPhotoSets";
import { isImageDataUrl } from "./mediaForms";

/** A till slip kept with a shopping trip, as far as its photos go: within it, or in a photo set of their own. */
export interface TillSlipPhotos {
  id: string;
  imageDataUrls?: readonly string[];
  imageMediaId?: string;
  processedAt?: string;
  capturedAt?: string;
}

/** Moves the photos that lie within the slip into their photo set. */
export async function moveTillSlipImagesToMediaStore<Slip extends TillSlipPhotos>(
  slip: Slip,
  save: typeof saveNativeScanMedia = saveNativeScanMedia,
): Promise<Slip> {
  const imageDataUrls = pickPhotos(slip.imageDataUrls);
  if (imageDataUrls.length === 0) return slip;
  const imageMediaId = slip.imageMediaId?.trim() || `shopping-till-slip:${encodeURIComponent(slip.id)}`;
  await save(imageMediaId, { imageDataUrls, updatedAt: slip.processedAt || slip.capturedAt || "" });
  const moved = { ...slip, imageMediaId };
  delete moved.imageDataUrls;
  return moved;
}

export function storeTillSlipImages<Slip extends TillSlipPhotos>(
  slip: Slip,
  imageDataUrls: readonly string[],
  save?: typeof saveNativeScanMedia,
): Promise<Slip> {
  return moveTillSlipImagesToMediaStore({ ...slip, imageDataUrls }, save);
}

/** The slip with its photos within it, to be shown. */
export async function hydrateTillSlipImages<Slip extends TillSlipPhotos>(
  slip: Slip,
  read: typeof readNativeScanMedia = readNativeScanMedia,
): Promise<Slip> {
  const mediaId = slip.imageMediaId?.trim();
  if (!mediaId || pickPhotos(slip.imageDataUrls).length > 0) return slip;
  const imageDataUrls = pickPhotos((await read(mediaId))?.imageDataUrls);
  return imageDataUrls.length > 0 ? { ...slip, imageDataUrls } : slip;
}

export function collectTillSlipMediaIds(
  trips: readonly { readonly tillSlips?: readonly TillSlipPhotos[] }[],
): string[] {
  return collectStoredTillSlipMediaIds(trips);
}

/** The same from the shopping history as it is stored, whatever it holds. */
export function collectStoredTillSlipMediaIds(history: unknown): string[] {
  const slips = toRecords(history).flatMap((trip) => toRecords(trip.tillSlips));
  return [
    ...new Set(
      slips
        .map((slip) => slip.imageMediaId)
        .filter(isFilledText)
        .map((id) => id.trim()),
    ),
  ];
}

function toRecords(value: unknown) {
  return Array.isArray(value) ? value.filter(isRecord) : [];
}

function pickPhotos(dataUrls: readonly unknown[] = []): string[] {
  return dataUrls.filter((dataUrl) => isImageDataUrl(dataUrl));
}
