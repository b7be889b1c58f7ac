import { isRecord } from "../../../base/guards";
import { keysOf, withMediaStore } from "./mediaDatabase";
import { isProductScanRecord, PRODUCT_PREFIX, type ProductScanMedia, type ProductScanRecord } from "./mediaForms";
import { removeMediaRecord } from "./recordStore";

// Photos of a product's front and label, as earlier releases kept them: within one record, under the product's own id. They
// count where the package names no pictures of its own, and only a restore writes any.

const READING = { failed: "Scanned product photos could not be read." };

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

export function toProductScanRecord(media: ProductScanMedia): ProductScanRecord {
  return { id: PRODUCT_PREFIX + media.profileId, kind: "product-scan-media", ...media };
}

/** Takes every record of the kind, even one that lacks something. */
export function toProductScanMedia(record: unknown): ProductScanMedia | null {
  if (!isRecord(record) || record.kind !== "product-scan-media") return null;
  const { profileId, updatedAt, ...photos } = record as unknown as ProductScanRecord;
  return { profileId, ...keepFilled(photos), updatedAt };
}

function keepFilled({ frontImageDataUrl, labelImageDataUrl }: Partial<ProductScanMedia>) {
  return { ...(frontImageDataUrl && { frontImageDataUrl }), ...(labelImageDataUrl && { labelImageDataUrl }) };
}
