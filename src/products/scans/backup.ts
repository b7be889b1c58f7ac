import { STORAGE_KEYS } from "../../storage/keys";
import type { SubjectBackup } from "../../storage/subjectBackup";
import { inboxList } from "../inbox/inboxStore";
import { productList } from "../productCatalogue";
import { withoutClaim } from "./scanChanges";
import { isNativeScan } from "./scanGuard";

/** The saved products, and what was scanned. */
const scansBackup: SubjectBackup = {
  stores: [
    {
      key: STORAGE_KEYS.productCatalogue,
      place: "productCatalogue",
      label: "household product catalogue",
      isValid: Array.isArray,
      list: productList,
      untouched: [],
      whenLeftOut: () => [],
    },
    {
      key: STORAGE_KEYS.scannedItemsInbox,
      place: "scannedItemsInbox",
      label: "scanned items inbox",
      isValid: Array.isArray,
      list: inboxList,
      untouched: [],
      whenLeftOut: () => [],
    },
    {
      key: STORAGE_KEYS.nativeScans,
      place: "nativeScans",
      label: "saved scan data",
      isValid: Array.isArray,
      untouched: [],
      whenLeftOut: () => [],
      // Whoever was at work on one when the backup was made may be another device, or none.
      write: (scans) =>
        JSON.stringify((scans as readonly unknown[]).map((scan) => (isNativeScan(scan) ? withoutClaim(scan) : scan))),
    },
  ],
};
export default scansBackup;
