import { withoutAbsent } from "../../base/recordFields";
import { isSameValue } from "../../base/sameValue";
import {
  type BarcodeLookup,
  lookupProductBarcode,
  lookupProductBarcodePhoto,
} from "../../capture/barcodes/lookupBarcode";
import { describeSaved } from "../../capture/barcodes/savedProduct";
import { normalizePackageQuantity } from "../../catalogue/units/packageQuantity";
import { changeClaimedScan, requireClaimedScan, type TaskScan, withTaskFacts } from "../../products/scans/claimedScans";
import { formatProductDetailsText, type ProductDetails } from "../../products/scans/productDetails";
import { readScanPhoto } from "../../storage/media/scanPhotoSets";
import type { ReadingRun } from "../processor";
import { mergeDetails } from "./editProduct";
import { readProductFacts } from "./productFacts";

/** Finds out what a scanned package is, by its barcode. What somebody has said about it meanwhile counts more. */
export async function readScannedProduct(groupId: string, { signal, onStage, save }: ReadingRun): Promise<void> {
  const scan = requireClaimedScan(groupId);
  const found = await lookUp(scan, { signal, onStage });
  await save(() => {
    if (found) changeClaimedScan(groupId, (now) => withFindings(now, found));
  });
}

async function lookUp(scan: TaskScan, options: Pick<ReadingRun, "signal" | "onStage">) {
  const { barcode } = readProductFacts(scan.captureTask);
  if (barcode) return lookupProductBarcode(barcode, options);
  const at = scan.captureTask.photoRoles.indexOf("barcode");
  const photo = at < 0 ? undefined : await readScanPhoto(scan.nativeScanMediaId ?? "", at);
  return photo && lookupProductBarcodePhoto(photo, options);
}

function withFindings(scan: TaskScan, { result, saved }: BarcodeLookup): TaskScan {
  const { barcodeLookup, photoRoles, text } = scan.captureTask;
  const { details } = readProductFacts(scan.captureTask);
  // Without a photo of the barcode, what was found stands among the details.
  const isPhotographed = photoRoles.includes("barcode");
  const known = saved ? describeSaved(saved) : isPhotographed ? {} : describeFound(result);
  const merged = mergeDetails(known, details);
  const changedText = isSameValue(merged, details) ? text : formatProductDetailsText(merged);
  return withTaskFacts(scan, { text: changedText, barcodeLookup: isPhotographed ? result : barcodeLookup });
}

function describeFound({ product }: BarcodeLookup["result"]): ProductDetails {
  if (!product) return {};
  const size = normalizePackageQuantity(product.packageQuantity, product.packageUnit);
  return withoutAbsent<ProductDetails>({
    productName: product.productName,
    packageQuantity: size?.quantity,
    packageUnit: size?.unit,
  });
}
