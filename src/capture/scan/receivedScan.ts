import { createPrefixedId } from "../../base/ids";
import { withoutAbsent } from "../../base/recordFields";
import { readDeviceProfile } from "../../device/deviceProfile";
import { changeNativeScans } from "../../products/scans/nativeScans";
import type { NativeScan, ScanKind } from "../../products/scans/scanRecords";
import { assertDataEpochCurrent, readDataEpoch } from "../../storage/dataEpoch";
import { detachMedia } from "../../storage/media/detachedMedia";
import { saveScanPhotos } from "../../storage/media/scanPhotoSets";
import { withStoredData } from "../../storage/withStoredData";
import { describeProduct, type ProductScan } from "./productScan";

/** Photos for a review that knows by itself what becomes of them, with what a barcode has told. */
export interface PhotosForReview {
  readonly kind: ScanKind;
  readonly photos: readonly Blob[];
  readonly known?: Readonly<Record<string, string>>;
}

/** The front comes first, since it becomes the package's picture. */
export function describeForReview(scan: ProductScan): PhotosForReview {
  const { photos, decoded, lookup } = scan;
  const { productName, brand, size } = describeProduct(scan) ?? {};
  const inOrder = [...photos].sort((a, b) => Number(b.role === "front") - Number(a.role === "front"));
  const known = withoutAbsent<Record<string, string>>({
    barcode: decoded?.barcode ?? lookup?.barcode,
    name: productName,
    brand,
    ...(size && {
      packageQuantity: String(size.quantity),
      packageUnit: size.unit,
      // Nothing is left to be read in the photos.
      productLookupSource: lookup?.product?.providerLabel,
    }),
  });
  return { kind: "product", photos: inOrder.map(({ picture }) => picture), known };
}

/** Keeps them as a phone would have sent them: they wait in the inbox until the review is done with them. */
export async function keepForReview({ kind, photos, known }: PhotosForReview): Promise<NativeScan> {
  const epoch = readDataEpoch();
  const id = createPrefixedId("native-scan");
  await saveScanPhotos(id, photos);
  const now = new Date().toISOString();
  const scan: NativeScan = {
    ...known,
    schemaVersion: 1,
    id,
    kind,
    pageCount: photos.length,
    sourceDeviceId: readDeviceProfile().deviceId,
    capturedAt: now,
    updatedAt: now,
    nativeScanMediaId: id,
  };
  try {
    await withStoredData(() => {
      assertDataEpochCurrent(epoch);
      changeNativeScans((scans) => [scan, ...scans]);
    });
  } catch (error) {
    detachMedia([{ kind: "native-scan-media", id }]);
    throw error;
  }
  return scan;
}
