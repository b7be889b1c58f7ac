import { convertHeifImage, LARGEST_IMAGE } from "./images/heifConversion";
import { detectUploadedScanImageMime } from "./images/imageType";
import { type Redrawing, redraw } from "./images/redraw";
import { redrawAside } from "./images/redrawAside";
import type { RedrawingAnswer } from "./images/redrawWorker";
import { decodeImageDataUrl, readAsDataUrl } from "./vault/vaultObject";

/** What every chooser of pictures accepts. */
export const USER_IMAGE_UPLOAD_ACCEPT = "image/*,.heic,.heif";

export interface StoredUserImageOptions {
  /** The longest side in pixels. Pictures are never enlarged. */
  readonly maxDimension: number;
  readonly quality: number;
  /** JPEG unless given, and where the browser can't write the type given. */
  readonly format?: string;
  /** Fills clear parts: white in a JPEG unless given. */
  readonly backgroundColor?: string;
  /** The most characters of the data URL. A picture that needs more is made smaller. */
  readonly maxDataUrlLength?: number;
}

/** Prepares a picture that a household record keeps, as a data URL. */
export async function prepareStoredUserImage(file: File, options: StoredUserImageOptions): Promise<string> {
  return readAsDataUrl(await prepareStoredPicture(file, options));
}

function prepareStoredPicture(file: File, options: StoredUserImageOptions): Promise<Blob> {
  const { maxDimension, quality, format = "image/jpeg", backgroundColor, maxDataUrlLength } = options;
  const scales = maxDataUrlLength ? [1, 0.85, 0.7, 0.55, 0.4, 0.28] : [1];
  const qualities = maxDataUrlLength ? [1, 0.9, 0.78, 0.66, 0.54] : [1];
  return redrawFile(file, {
    sides: scales.map((scale) => Math.max(1, Math.round(maxDimension * scale))),
    qualities: qualities.map((factor) => Math.max(0.42, Math.min(1, quality) * factor)),
    formats: [...new Set([format, "image/jpeg"])],
    background: backgroundColor,
    longest: maxDataUrlLength || Number.POSITIVE_INFINITY,
    tooLong: maxDataUrlLength
      ? "The selected image is too detailed to store safely. Crop it and try again."
      : "This browser could not store the prepared image.",
  });
}

/** Prepares an original photograph of a recipe, as a data URL. */
export async function prepareStoredRecipeSourceImage(file: File): Promise<string> {
  return readAsDataUrl(await prepareRecipePage(file));
}

/** The same as a file: as sharp as its record can hold. */
export function prepareRecipePage(file: File): Promise<Blob> {
  return prepareStoredPicture(file, {
    maxDimension: 2400,
    quality: 0.9,
    backgroundColor: "#ffffff",
    maxDataUrlLength: 2_150_000,
  });
}

/** Prepares the picture that a household gives an ingredient of its own. */
export function prepareIngredientPhoto(file: File): Promise<string> {
  return prepareStoredUserImage(file, { maxDimension: 800, quality: 0.86, backgroundColor: "#ffffff" });
}

/** Prepares a chosen photo that is read for barcodes, text or answers. */
export async function prepareUploadedScanImage(file: File, maxSide = 3200): Promise<string> {
  return readAsDataUrl(await prepareScanPhoto(file, maxSide));
}

/** The same as a file. */
export function prepareScanPhoto(file: File, maxSide = 3200): Promise<Blob> {
  return redrawFile(file, {
    sides: [3200, 2800, 2400, 2000, 1600].map((side) => Math.min(side, maxSide)),
    qualities: [0.92, 0.86, 0.78, 0.68],
    formats: ["image/jpeg"],
    background: "#ffffff",
    longest: 3_900_000,
    tooLong: "The selected image is too detailed to prepare safely. Crop it and try again.",
  });
}

/** The same for a camera frame, which is a data URL already. */
export async function prepareCapturedScanImage(dataUrl: string, maxSide = 3200): Promise<string> {
  const { mimeType, bytes } = decodeFrame(dataUrl);
  if (bytes.length === 0) throw new Error("The captured image is empty. Take the photo again.");
  const type = mimeType === "image/jpg" ? "image/jpeg" : mimeType;
  return prepareUploadedScanImage(new File([bytes], "provendi-camera-image.jpg", { type }), maxSide);
}

/** Waits for the load only: `decode()` would never end in a window that is hidden, where photos are read too. */
export function loadImageElement(url: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    image.onload = () => resolve(image);
    image.onerror = () => reject(new Error("Image could not be loaded."));
    image.src = url;
  });
}

function decodeFrame(dataUrl: string) {
  try {
    const frame = decodeImageDataUrl(dataUrl);
    if (/^image\/(jpe?g|png|webp)$/.test(frame.mimeType)) return frame;
  } catch {}
  throw new Error("The captured image could not be prepared. Take the photo again.");
}

const KNOWN_TYPES = new Set([
  "image/jpeg",
  "image/png",
  "image/webp",
  "image/gif",
  "image/bmp",
  "image/avif",
  "image/heic",
  "image/heif",
]);

interface OpenedFile {
  readonly picture: Blob;
  /** What is wrong when the browser can't read it. */
  readonly unreadable: string;
}

/** Opens a chosen file by what it holds. Only photos that the browser can't read go to the app server. */
async function openUserImageFile(file: File): Promise<OpenedFile> {
  if (file.size === 0) throw new Error("The selected image is empty. Choose the original image again.");
  if (file.size > LARGEST_IMAGE) throw new Error("The selected image is larger than 30 MB. Crop it and try again.");
  const found = detectUploadedScanImageMime(new Uint8Array(await file.slice(0, 512).arrayBuffer()));
  const declared = file.type.trim().toLowerCase().replace("image/jpg", "image/jpeg");
  const hasHeifName = /\.hei[cf]$/i.test(file.name.trim());
  const type = found || (KNOWN_TYPES.has(declared) ? declared : hasHeifName ? "image/heic" : "");
  const isHeif = type === "image/heic" || type === "image/heif" || (!found && hasHeifName);
  return {
    picture: isHeif ? await convertHeifImage(file) : file.slice(0, file.size, type || file.type),
    unreadable:
      isHeif || hasHeifName
        ? "This phone photo format cannot be read in this browser. Export or share it as JPEG, PNG, or WebP, then upload it again."
        : "The selected file is not a readable image. Choose a clear JPEG, PNG, WebP, or AVIF image.",
  };
}

async function redrawFile(file: File, { tooLong, ...redrawing }: Redrawing & { tooLong: string }): Promise<Blob> {
  const opened = await openUserImageFile(file);
  const { redrawn } = (await redrawAside(opened.picture, redrawing)) ?? (await redrawHere(opened, redrawing));
  if (!redrawn) throw new Error(tooLong);
  const prepared = await loadPicture(redrawn);
  if (prepared.naturalWidth === 0) throw new Error("The prepared image could not be verified.");
  return redrawn;
}

async function redrawHere({ picture, unreadable }: OpenedFile, redrawing: Redrawing): Promise<RedrawingAnswer> {
  const image = await loadPicture(picture).catch(() => {
    throw new Error(unreadable);
  });
  const [width, height] = [image.naturalWidth || image.width, image.naturalHeight || image.height];
  if (!width || !height) throw new Error("The selected image has no readable picture dimensions.");
  return { redrawn: await redraw({ image, width, height }, redrawing) };
}

async function loadPicture(picture: Blob): Promise<HTMLImageElement> {
  const url = URL.createObjectURL(picture);
  try {
    return await loadImageElement(url);
  } finally {
    URL.revokeObjectURL(url);
  }
}
