/*
 * Builds a full backup by hand as plain data, and exports the amounts that the kitchen must hold
 * once it is taken in. makeEarlierBackup puts purchases into the stock ledger, the shopping
 * history, the shared tasks of trips and the receipt archive. shareTask and sharePages derive the
 * ids of captures, scans and media from the trip's id alone, so the records made from them in
 * separate places refer to each other. EARLIER_AMOUNTS is written out, not computed, so a changed
 * quantity below needs a change there too.
 */
import { resolveConnectedMilIngredientIdentity } from "../../src/catalogue/identity/lookup";
import { createEmptyPantryState } from "../../src/pantry/canonicalState";
import { confirmedTrip, earlierTrip } from "../../src/receipts/earlier/testing";
import { DEFAULT_HOUSEHOLD_SETTINGS } from "../../src/settings/householdSettings";
import { stockLedger, stockRow } from "../../src/stock/testing";
import { MY_PANTRY_ID } from "../../src/storage/keys";

const TIME = "2026-11-02T10:00:00.000Z";
/**
 * A name that the catalogue does not know throws here, for the three below already when the module
 * loads.
 */
const idOf = (name: string) => resolveConnectedMilIngredientIdentity(name)!.ingredientId;
const [FLOUR, BUTTER, RICE] = ["Cake flour", "Butter", "Brown rice"].map(idOf) as [string, string, string];

const PAGE_PICTURES = [
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==",
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==",
];

/**
 * The id of the supply ties three places together: this row, the line of the "ai" trip and the
 * entry in householdSupplies. That entry has 3 recorded and this row buys 2, which makes the 5 in
 * EARLIER_AMOUNTS.
 */
const TABLETS = {
  id: "row-tablets",
  name: "Dishwasher tablets",
  quantity: 2,
  unit: "each",
  checked: true,
  notes: "",
  inventoryClass: "kitchen-consumable",
  householdSupplyId: "tablets",
};

/** What the pantry and the supplies must hold of it, by name. */
export const EARLIER_AMOUNTS = { [FLOUR]: 750, [BUTTER]: 500, [RICE]: 1000, tablets: 5 };

/** A backup of a kitchen that an earlier version had kept: its purchases lie in all the places where these may be. */
export function makeEarlierBackup() {
  const mixed = earlierTrip("ai", [
    { name: "Cake flour", quantity: 500, ingredientId: FLOUR, price: 2599 },
    { name: "Dishwasher tablets", quantity: 2, unit: "each", supplyId: "tablets" },
  ]);
  // Has the same id as the capture that shareTask makes for "ai". Its 25.99 is the price 2599 of
  // the flour line.
  const slip = { id: "guided-receipt:ai", rawText: "CAKE FLOUR 25.99", currency: "NAD", processedAt: TIME, lines: [] };
  // Stands only in receiptStockArchive, not in the shopping history. No ledger row below holds
  // rice, so the 1000 expected of it is the quantity of this line.
  const archived = earlierTrip("deleted", [{ name: "Brown rice", quantity: 1000, ingredientId: RICE }]);
  // Names its food without an ingredient id, and its amount is buyQuantity instead of quantity.
  const finished = { itemName: "Salt", buyQuantity: 500, unit: "g", inventoryClass: "food" };
  // The flour rows add up to 500 + 250 = 750. The two butter rows of 500 are one purchase, joined
  // by the alias, so 500 is expected and not 1000.
  const data = {
    pantryState: createEmptyPantryState(TIME),
    pantryStockLedger: {
      ...stockLedger(
        stockRow({ transactionId: "butter-1", ingredientId: BUTTER, quantityDelta: 500, localOrder: 1 }),
        stockRow({ transactionId: "butter-2", ingredientId: BUTTER, quantityDelta: 500, localOrder: 2 }),
        // The flour of the AI trip, and some that was there before.
        stockRow({
          transactionId: "flour",
          ingredientId: FLOUR,
          quantityDelta: 500,
          sourceId: "ai:ai-lines:0:lot:1",
          localOrder: 3,
        }),
        stockRow({ transactionId: "more flour", ingredientId: FLOUR, quantityDelta: 250, localOrder: 4 }),
      ),
      purchaseAliases: [{ version: 1, sourceTransactionId: "butter-1", canonicalTransactionId: "butter-2" }],
    },
    shoppingHistory: [
      { ...mixed, tillSlips: [slip], sharedWorkflow: shareTask("ai", "stocked", [TABLETS]) },
      { ...earlierTrip("open", [{ name: "Onions", quantity: 1, ingredientId: idOf("Onions") }]), ...OPEN },
      confirmedTrip("confirmed"),
      { ...confirmedTrip("without slip", { shopName: "Old Mill" }), tillSlips: [] },
      { id: "finished", purchaseDateTime: TIME, stockedToPantry: true, stockedDateTime: TIME, items: [finished] },
    ],
    householdSupplies: [
      {
        schemaVersion: 1,
        id: "tablets",
        inventoryDomain: "kitchen-consumable",
        name: "Dishwasher tablets",
        category: "Kitchen Consumables",
        subCategory: "",
        preferredBuyQuantity: 1,
        storageLocation: "kitchen",
        notes: "",
        createdAt: TIME,
        updatedAt: TIME,
        lastRecordedAmount: 3,
        lastRecordedUnit: "each",
      },
    ],
    shoppingItems: [],
    ingredientPriceLedger: [],
    productCatalogue: [],
    scannedItemsInbox: [],
    nativeScans: ["ai", "open"].flatMap((id) => sharePages(id).map(({ scan }) => scan)),
    // The device of this backup has never received the page of the AI trip.
    nativeScanMedia: Object.fromEntries(
      sharePages("open").map(({ part: { mediaId }, imageDataUrl }) => [
        mediaId,
        { mediaId, imageDataUrls: [imageDataUrl], updatedAt: TIME },
      ]),
    ),
    savedShops: [],
    activeShopId: "",
    recipes: [],
    recipeBooks: [],
    recipeBookChapters: [],
    loadedRecipeBookIds: [],
    recipeOccasions: [],
    householdSettings: DEFAULT_HOUSEHOLD_SETTINGS,
    automaticKitchen: { shopping: { version: 1, trips: [] } },
    receiptStockArchive: [{ target: (archived.stockTargets as object[])[0], session: archived }],
  };
  return {
    format: "provendi-full-backup",
    backupVersion: 1,
    appSchemaVersion: 7,
    appVersion: "1.0.0",
    createdAt: TIME,
    summary: {},
    data,
  };
}

/**
 * Spread over a trip, the undefined members replace the stock records that the trip came with.
 * shareTask runs here while the module loads, so TIME and PAGE_PICTURES must stand above this.
 * Each backup shares this one workflow object.
 */
const OPEN = {
  stockTargets: undefined,
  stockSettlements: undefined,
  stockedToPantry: false,
  shopName: "Harbour Market",
  sharedWorkflow: shareTask("open", "waiting", []),
};

/** The open task of a trip, as the trip itself carries it to other devices. */
function shareTask(id: string, state: string, shoppingItems: readonly object[]) {
  const names = id === "ai" ? ["Cake flour", "Dishwasher tablets"] : ["Onions"];
  // Only the "ai" trip has a second line, so only its tablets get the supply's id.
  const items = names.map((description, at) => ({
    id: `ai-receipt-line-${id}-${at}`,
    lineIndex: at + 1,
    description,
    state,
    captureIds: [],
    original: {},
    ...(at === 1 && { inventoryClass: "kitchen-consumable", householdSupplyId: "tablets" }),
  }));
  // No media is kept under "elsewhere"; the pages are found through the ids in sharedMediaParts.
  const capture = {
    id: `guided-receipt:${id}`,
    purpose: "receipt",
    mediaId: "elsewhere",
    capturedAt: TIME,
    state: "done",
    sharedMediaParts: sharePages(id).map(({ part }) => part),
  };
  const task = { id, pantryId: MY_PANTRY_ID, currency: "NAD", createdAt: TIME, receiptCaptured: true };
  return {
    version: 1,
    ownerDeviceId: "old-phone",
    ownershipGeneration: 1,
    trip: { ...task, shoppingItems, items, captures: [capture] },
  };
}

/** The pages of a slip, each as a scan of its own. */
function sharePages(id: string) {
  // The "open" trip has two pages, any other just the second picture, whose index is then 0.
  return (id === "open" ? PAGE_PICTURES : PAGE_PICTURES.slice(1)).map((picture, index) => {
    // Not a real hash of the picture, only its index repeated to the right length: page 1 gets 64
    // ones. Both trips have a page 0, and the trip's id in the ids below keeps them apart.
    const sha256 = String(index).repeat(64);
    const mediaId = `shopping-workflow-photo-media:${id}-${sha256}`;
    const scanId = `shopping-workflow-photo:${id}:guided-receipt%3A${id}:${index}:${sha256}`;
    const times = { capturedAt: TIME, updatedAt: TIME };
    return {
      part: { index, sha256, scanId, mediaId },
      scan: {
        schemaVersion: 1,
        id: scanId,
        kind: "receipt",
        pageCount: 1,
        sourceDeviceId: "old-phone",
        ...times,
        ...(id === "open" && { nativeScanMediaId: mediaId }),
      },
      imageDataUrl: `data:image/png;base64,${picture}`,
    };
  });
}
