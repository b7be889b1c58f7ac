import { isRecord } from "../../../base/guards";
import { explained, keysOf, type MediaMessages, type MediaStore, withMediaStore } from "./mediaDatabase";
import { isProductScanRecord, PRODUCT_PREFIX, type ProductScanMedia, type ProductScanRecord } from "./mediaForms";
import { removeMediaRecord } from "./recordStore";

const READING = { failed: "Scanned product photos could not be read." };

/** Photos of a product's front and label. */
export interface ProductPhotos {
  readonly frontImageDataUrl?: string | null;
  readonly labelImageDataUrl?: string | null;
}

/** The picture that shows a product: its front photo, or else the one that its profile names. */
export function productProfileDisplayImageUrl(
  profile: ProductPhotos & { readonly productImageUrl?: string | null },
): string | null {
  return profile.frontImageDataUrl?.trim() || profile.productImageUrl?.trim() || null;
}

/** The photos to save with a new front photo. Null when there is none at all. */
export function productScanMediaUpdate(
  newFront: string | null | undefined,
  current: ProductPhotos | null | undefined,
  previous: ProductPhotos | null | undefined,
): ProductPhotos | null {
  const frontImageDataUrl = newFront ?? current?.frontImageDataUrl ?? previous?.frontImageDataUrl;
  const labelImageDataUrl = current?.labelImageDataUrl ?? previous?.labelImageDataUrl;
  return frontImageDataUrl || labelImageDataUrl ? { frontImageDataUrl, labelImageDataUrl } : null;
}

/** Each photo that is given, or else the stored one. An empty text takes a photo away. */
export function mergeProductScanMediaForSave(
  given: ProductPhotos,
  stored: ProductPhotos | null | undefined,
): ProductPhotos {
  return {
    frontImageDataUrl: given.frontImageDataUrl ?? stored?.frontImageDataUrl,
    labelImageDataUrl: given.labelImageDataUrl ?? stored?.labelImageDataUrl,
  };
}

/** The profile with its stored photos laid over its own. */
export function mergeProductProfileMedia<Profile extends ProductPhotos>(
  profile: Profile,
  stored: ProductPhotos | null | undefined,
): Profile {
  return stored ? { ...profile, ...keepFilled(stored) } : profile;
}

export async function saveProductScanMedia(profileId: string, photos: ProductPhotos): Promise<ProductScanMedia> {
  const messages = {
    failed: "Scanned product photos could not be saved.",
    interrupted: "Scanned product photo storage was interrupted.",
  };
  return withMediaStore("readwrite", messages, async (store) => {
    const stored = toProductScanMedia(await store.get(PRODUCT_PREFIX + profileId));
    const merged = keepFilled(mergeProductScanMediaForSave(photos, stored));
    const media = { profileId, ...merged, updatedAt: new Date().toISOString() };
    await store.put(toProductScanRecord(media));
    return media;
  });
}

export async function listProductPhotoIds(): Promise<string[]> {
  const keys = await withMediaStore("readonly", READING, (store) => store.getAllKeys(keysOf(PRODUCT_PREFIX)));
  return keys.map((key) => key.slice(PRODUCT_PREFIX.length));
}

export async function readProductScanMedia(profileId: string): Promise<ProductScanMedia | null> {
  if (!profileId) return null;
  return withMediaStore("readonly", READING, async (store) =>
    toProductScanMedia(await store.get(PRODUCT_PREFIX + profileId)),
  );
}

export async function readProductScanMediaForProfiles(
  profileIds: Iterable<string>,
): Promise<Map<string, ProductScanMedia>> {
  const media = new Map<string, ProductScanMedia>();
  const ids = [...new Set(profileIds)].filter(Boolean);
  if (ids.length === 0) return media;
  await withMediaStore("readonly", READING, async (store) => {
    for (const id of ids) {
      const record = await store.get(PRODUCT_PREFIX + id);
      const found = isProductScanRecord(record) && toProductScanMedia(record);
      if (found) media.set(id, found);
    }
  });
  return media;
}

export function removeProductScanMedia(profileId: string): Promise<void> {
  return removeMediaRecord(PRODUCT_PREFIX, profileId, "Scanned product photos could not be removed.");
}

interface NewPhotos extends ProductPhotos {
  readonly updatedAt?: string;
}

/** Makes the product's photos exactly the given ones. Without any, its record goes. */
export async function replaceProductScanMedia(profileId: string, photos: NewPhotos): Promise<ProductScanMedia | null> {
  const id = profileId.trim();
  if (!id) return null;
  return replacePhotos(id, photos, {
    failed: "Scanned product photos could not be replaced.",
    interrupted: "Scanned product photo replacement was interrupted.",
  });
}

/** The same, unless the stored photos are no longer those that the caller knows. */
export async function compareAndReplaceProductScanMedia(
  profileId: string,
  expected: ProductScanMedia | null | undefined,
  photos: NewPhotos | null | undefined,
): Promise<ProductScanMedia | null> {
  const id = profileId.trim();
  if (!id || (expected && expected.profileId !== id)) {
    throw new Error("The product photo record does not match this product.");
  }
  const messages = {
    failed: "The product picture could not be saved.",
    interrupted: "Product picture storage was interrupted.",
  };
  return replacePhotos(id, photos, messages, async (store) => {
    const failed = "The existing product picture could not be checked.";
    const stored = toProductScanMedia(await explained(() => store.get(PRODUCT_PREFIX + id), failed));
    if (describe(stored) === describe(expected)) return;
    throw new Error("This product picture changed elsewhere. Its newer picture was kept; try again.");
  });
}

async function replacePhotos(
  profileId: string,
  photos: NewPhotos | null | undefined,
  messages: MediaMessages,
  check?: (store: MediaStore<"readwrite">) => Promise<void>,
): Promise<ProductScanMedia | null> {
  const filled = keepFilled({
    frontImageDataUrl: photos?.frontImageDataUrl?.trim(),
    labelImageDataUrl: photos?.labelImageDataUrl?.trim(),
  });
  const hasPhoto = Object.keys(filled).length > 0;
  const media = hasPhoto ? { profileId, ...filled, updatedAt: photos?.updatedAt || new Date().toISOString() } : null;
  await withMediaStore("readwrite", messages, async (store) => {
    await check?.(store);
    if (media) await store.put(toProductScanRecord(media));
    else await store.delete(PRODUCT_PREFIX + profileId);
  });
  return media;
}

export function toProductScanRecord(media: ProductScanMedia): ProductScanRecord {
  return { id: PRODUCT_PREFIX + media.profileId, kind: "product-scan-media", ...media };
}

/** Takes every record of the kind, even one that lacks something: the next save completes it. */
export function toProductScanMedia(record: unknown): ProductScanMedia | null {
  if (!isRecord(record) || record.kind !== "product-scan-media") return null;
  const { profileId, updatedAt, ...photos } = record as unknown as ProductScanRecord;
  return { profileId, ...keepFilled(photos), updatedAt };
}

function keepFilled({ frontImageDataUrl, labelImageDataUrl }: ProductPhotos) {
  return { ...(frontImageDataUrl && { frontImageDataUrl }), ...(labelImageDataUrl && { labelImageDataUrl }) };
}

function describe(media: ProductScanMedia | null | undefined): string {
  return JSON.stringify(
    media ? [media.profileId, media.frontImageDataUrl, media.labelImageDataUrl, media.updatedAt] : null,
  );
}
