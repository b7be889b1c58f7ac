import { decodeImageDataUrl, toDataUrl } from "../vault/vaultObject";
import { drawScaled, encodeCanvas, fitWithin } from "./canvas";

export interface ThumbnailOptions {
  maxDimension?: number;
  quality?: number;
  /** A picture with more bytes is made anew even when its sides are short. */
  maximumBytesBeforeResize?: number;
}

/** A small WebP of a picture for cards and lists. A picture that is small already, or can't be drawn, comes back as it is. */
export async function createRecipeMediaThumbnailDataUrl(
  dataUrl: string,
  { maxDimension = 480, quality = 0.78, maximumBytesBeforeResize = 180_000 }: ThumbnailOptions = {},
): Promise<string> {
  const { mimeType, bytes } = decodeImageDataUrl(dataUrl);
  let image: ImageBitmap | undefined;
  try {
    image = await createImageBitmap(new Blob([bytes], { type: mimeType }));
    const longestSide = clamp(maxDimension, 160, 1024);
    const isSmall = Math.max(image.width, image.height) <= longestSide;
    if (isSmall && bytes.length <= Math.max(32_000, maximumBytesBeforeResize)) return dataUrl;
    const thumbnail = await encode(image, longestSide, clamp(quality, 0.5, 0.9));
    return thumbnail ? toDataUrl(thumbnail.type, new Uint8Array(await thumbnail.arrayBuffer())) : dataUrl;
  } catch {
    return dataUrl;
  } finally {
    image?.close();
  }
}

async function encode(image: ImageBitmap, longestSide: number, quality: number): Promise<Blob | null> {
  const size = fitWithin(image.width, image.height, longestSide);
  // Some browsers write no WebP.
  for (const format of ["image/webp", "image/jpeg"]) {
    const canvas = drawScaled(image, size, format);
    const blob = canvas && (await encodeCanvas(canvas, format, quality));
    if (blob) return blob;
  }
  return null;
}

function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}
