import { STORAGE_KEYS } from "../../storage/keys";
import { listedRecord, type SharedStore } from "../../sync/service/sharedStore";
import { checkSharedCaptureChange, withoutClaim } from "./scanChanges";
import { isNativeScan } from "./scanGuard";
import type { NativeScan } from "./scanRecords";

export const scanStore: SharedStore<readonly unknown[]> = {
  key: STORAGE_KEYS.nativeScans,
  domain: "native-scans",
  untouched: [],
  records: [
    {
      ...listedRecord({ recordType: "native-scan", label: "Scan", isValid: isNativeScan }),
      findObjection: (held, next, deviceId) =>
        checkSharedCaptureChange(held as NativeScan, next as NativeScan | undefined, deviceId),
      whenDeviceGoes: (scan, deviceId) =>
        (scan as NativeScan).captureTask?.processingDeviceId === deviceId ? withoutClaim(scan as NativeScan) : scan,
    },
  ],
};
