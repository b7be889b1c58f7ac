import { processAutomaticShoppingQueue } from "./processor";
import { readScannedProduct } from "./products/readProduct";
import { readItemPhoto } from "./slips/itemPhotos";
import { readTillSlip } from "./slips/readSlip";

/** Reads what waits for it, each kind as its subject does. */
export const readWaitingPhotos = (): Promise<void> =>
  processAutomaticShoppingQueue({
    product: readScannedProduct,
    receipt: readTillSlip,
    item: readItemPhoto,
    label: async (scanId, run) => (await import("./products/readPhotos")).readReceivedProduct(scanId, run),
  });
