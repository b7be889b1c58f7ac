import { processAutomaticShoppingQueue } from "./processor";
import { readScannedProduct } from "./products/readProduct";

/** Reads what waits for it, each kind as its subject does. */
export const readWaitingPhotos = (): Promise<void> => processAutomaticShoppingQueue({ product: readScannedProduct });
