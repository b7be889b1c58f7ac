import { useCallback, useMemo } from "react";
import { messageOf } from "../../../base/errors";
import { readNativeScans } from "../../../products/scans/nativeScans";
import { findPhotoReading, type PhotoReading, READINGS_KEY } from "../../../products/scans/readings";
import { sharedCaptureRecordId } from "../../../products/scans/scanGuard";
import type { NativeScan } from "../../../products/scans/scanRecords";
import { useStored } from "../../../shell/useStored";
import { STORAGE_KEYS } from "../../../storage/keys";
import { type ProductFacts, readProductFacts } from "../../products/productFacts";

export interface ScannedProduct {
  readonly scan: NativeScan | undefined;
  /** None where they can't be read: then `error` says so. */
  readonly facts: ProductFacts | undefined;
  readonly reading: PhotoReading | undefined;
  readonly error: string;
}

/** A scanned package as it is stored, whichever window changes it. While nothing does, nothing is read. */
export function useScannedProduct(groupId: string): ScannedProduct {
  const id = sharedCaptureRecordId(groupId);
  const scan = useStored(
    STORAGE_KEYS.nativeScans,
    useCallback(() => readNativeScans().value.find((one) => one.id === id), [id]),
  );
  const reading = useStored(
    READINGS_KEY,
    useCallback(() => findPhotoReading(groupId), [groupId]),
  );
  const known = useMemo(() => {
    try {
      return { facts: scan?.captureTask && readProductFacts(scan.captureTask), error: "" };
    } catch (error) {
      return { facts: undefined, error: messageOf(error, "The saved product details could not be read.") };
    }
  }, [scan]);
  return { scan, reading, ...known };
}
