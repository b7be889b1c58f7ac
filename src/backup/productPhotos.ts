import { isFilledText, isRecord, type PlainRecord } from "../base/guards";
import { isProductScanMedia, type ProductScanMedia } from "../storage/media/records/mediaForms";
import { listProductPhotoIds, readProductScanMedia } from "../storage/media/records/productPhotos";
import { decodeImageDataUrl, describeImage, type MediaVaultObject } from "../storage/media/vault/vaultObject";

// Products keep their photos within their records. In a file of lines each photo has a line of its own, like all other
// pictures, and the header names it. Earlier files have the photos in the header.

export const PRODUCT_PHOTOS = "productScanMedia";
const REFERENCE = "provendi-picture:";

/** The photos of the products that the data holds, one product at a time. */
export async function* readProductPhotos(data: PlainRecord): AsyncGenerator<ProductScanMedia> {
  const products = Array.isArray(data.productCatalogue) ? data.productCatalogue : [];
  const saved = new Set(products.flatMap((product) => (isRecord(product) ? [product.id] : [])));
  for (const id of await listProductPhotoIds()) {
    const media = saved.has(id) && (await readProductScanMedia(id));
    if (isProductScanMedia(media)) yield media;
  }
}

const PHOTOS = ["frontImageDataUrl", "labelImageDataUrl"] as const;

/** The record with the names of its photos, which `write` puts elsewhere. What is no picture stays in it. */
export async function moveProductPhotos(
  media: ProductScanMedia,
  write: (object: MediaVaultObject, picture: Blob) => Promise<void>,
): Promise<ProductScanMedia> {
  const moved: Partial<Record<(typeof PHOTOS)[number], string>> = {};
  for (const name of PHOTOS) {
    const image = isFilledText(media[name]) ? decode(media[name]) : undefined;
    if (!image) continue;
    const object = await describeImage(image.bytes, image.mimeType);
    await write(object, new Blob([image.bytes]));
    moved[name] = REFERENCE + object.hash;
  }
  return { ...media, ...moved };
}

function decode(dataUrl: string) {
  try {
    return decodeImageDataUrl(dataUrl);
  } catch {
    return undefined;
  }
}

/** The record with its photos again. */
export async function bringBackProductPhotos(
  media: ProductScanMedia,
  read: (hash: string) => Promise<string>,
): Promise<ProductScanMedia> {
  const found: Partial<Record<(typeof PHOTOS)[number], string>> = {};
  for (const name of PHOTOS) {
    const text = media[name];
    if (text?.startsWith(REFERENCE)) found[name] = await read(text.slice(REFERENCE.length));
  }
  return { ...media, ...found };
}

/** Whether these are photos of products, and all that they name is among the file's pictures. */
export function areProductPhotos(value: unknown, hashes: ReadonlySet<string> = new Set()): boolean {
  if (value === undefined) return true;
  return (
    isRecord(value) &&
    Object.entries(value).every(
      ([id, media]) =>
        isProductScanMedia(media) &&
        media.profileId === id &&
        PHOTOS.every((name) => !media[name]?.startsWith(REFERENCE) || hashes.has(media[name].slice(REFERENCE.length))),
    )
  );
}
