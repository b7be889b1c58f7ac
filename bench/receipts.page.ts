/*
 * Fills a kitchen with few or many stocked packages and then stocks some more beside them; apart
 * from that, it times the change of one photo in a capture. A filling has to run before stockMore,
 * because it stores the scans that are stocked there and sets `stocked`, from which their ids are
 * counted. Only the first package of a filling goes through stockScannedProduct. The rest get
 * their stock, trips and finished scans written directly, shaped after the first.
 */
import { readDeviceProfile } from "../src/device/deviceProfile";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { createSharedCaptureTask, readNativeScansStrict, scanList } from "../src/products/scans/nativeScans";
import { formatProductDetailsText } from "../src/products/scans/productDetails";
import { scanOf } from "../src/products/scans/testing";
import { saveProductPhoto } from "../src/receipts/products/editProduct";
import { stockScannedProduct } from "../src/receipts/products/stockProduct";
import { planTripStock, TRIP_STOCK_KEYS } from "../src/receipts/stockTrip";
import { changeAutomaticShopping, readAutomaticShoppingStrict } from "../src/receipts/tripStore";
import { MY_PANTRY_ID } from "../src/storage/keys";
import { writePlanned } from "../src/storage/plannedWrite";
import { withStoredData } from "../src/storage/withStoredData";
import { createLargePhoto, longestBlock } from "./largePhotos";

/** How long the page stands still while a blurred photo makes way for a better one. */
export async function measureReplacing(): Promise<number> {
  // The first photo is kept back as the replacement; the other three fill the roles barcode, front
  // and size in this order.
  const [better, ...photos] = [1, 2, 3, 4].map(createLargePhoto);
  const groupId = "bench";
  await createSharedCaptureTask({
    kind: "product",
    groupId,
    photos,
    photoRoles: ["barcode", "front", "size"],
    isClaimed: true,
  });
  // The photos and the capture are ready by now, so only the saving falls into the watched span.
  return longestBlock(() => saveProductPhoto(groupId, "front", better!));
}

/**
 * Counts both the stockings of stockMore and the scans that fillKitchen leaves waiting for them,
 * so the two can't drift apart.
 */
const ROUNDS = 15;
let stocked = 0;

export const stockFew = () => fillKitchen(10);
export const stockMany = () => fillKitchen(1000);

/** One more package after the other, each until it is safely stored. */
export async function stockMore(): Promise<void> {
  for (let round = 0; round < ROUNDS; round += 1) {
    const choice = { pantryId: MY_PANTRY_ID, packageCount: 2, isConfirmed: true };
    // After stockMany these are scan-1000 to scan-1014, just the ones left waiting. `stocked`
    // isn't moved on, so a second call without a new filling would name the same scans again.
    await stockScannedProduct(`scan-${stocked + round}`, choice);
  }
}

/**
 * Only foods counted in grams fit, as each package here holds 500 g. With 200 of them, package 200
 * gets the same food as package 0.
 */
const FOODS = [...getCatalogueItems().values()].filter(({ unit }) => unit === "g").slice(0, 200);
const foodOf = (at: number) => FOODS[at % FOODS.length]!;

/** Stocked packages with all that their scans leave behind, and others that wait. */
async function fillKitchen(count: number): Promise<void> {
  stocked = count;
  const { deviceId: processingDeviceId } = readDeviceProfile();
  const now = new Date().toISOString();
  // A count of 10 gives scan-0 to scan-24: ten to be stocked and fifteen that wait.
  const scans = Array.from({ length: count + ROUNDS }, (_, at) => {
    const details = {
      productName: `Product ${at}`,
      ingredientId: foodOf(at).id,
      packageQuantity: 500,
      packageUnit: "g",
    };
    const text = formatProductDetailsText(details as Parameters<typeof formatProductDetailsText>[0]);
    return scanOf(`scan-${at}`, { processingDeviceId, text });
  });
  await withStoredData(() => writePlanned([scanList.key], () => ({ writes: [scanList.planWrite(scans)] })));
  // Needs the scans stored above, and leaves the trip that serves as the pattern for all others
  // below.
  await stockScannedProduct("scan-0", { pantryId: MY_PANTRY_ID, packageCount: 2, isConfirmed: true });
  await withStoredData(() => {
    const [first] = readAutomaticShoppingStrict().trips;
    for (let at = 1; at < count; at += 1) {
      const id = `trip-${at}`;
      const { name: itemName } = foodOf(at);
      const capture = { originalProductName: `Product ${at}`, packageCount: 2, packageQuantity: 500, packageUnit: "g" };
      // Two packages of 500 g make the 1,000 g bought.
      const items = [{ itemName, buyQuantity: 1000, unit: "g", capture }];
      const trip = { id, purchaseDateTime: now, stockedToPantry: false, stockedDateTime: null, items };
      const decision = { itemIndex: 0, action: "stock", ingredientId: foodOf(at).id } as const;
      writePlanned(TRIP_STOCK_KEYS, () => planTripStock(trip, [decision], { pantryId: MY_PANTRY_ID, now }));
    }
    // The ids have to be the same trip-1, trip-2 and so on under which the stock was planned
    // above; the first trip keeps its own.
    changeAutomaticShopping((state) => ({
      ...state,
      trips: Array.from({ length: count }, (_, at) => ({ ...first!, id: at === 0 ? first!.id : `trip-${at}` })),
    }));
    // Goes by place in the list. With a count of 10, scans 1 to 9 become completed, scan 0 has
    // been stocked already, and 10 to 24 stay as they are for stockMore.
    const completed = readNativeScansStrict().map((scan, at) =>
      at === 0 || at >= count
        ? scan
        : { ...scan, captureTask: { ...scan.captureTask!, status: "completed", completedAt: now } as const },
    );
    writePlanned([scanList.key], () => ({ writes: [scanList.planWrite(completed)] }));
  });
}
