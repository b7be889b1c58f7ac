import type {
  AutomaticReceiptLineResult,
  AutomaticReceiptRecognition,
} from "../src/ai/reading/receipts/receiptReading";
import { savePantryItemStock } from "../src/pantry/pantryOperations";
import { readPantryState } from "../src/pantry/pantryState";
import { planPurchasePrices } from "../src/prices/priceLedger";
import { takeSlipReading } from "../src/receipts/slips/takeReading";
import { planTripWrite } from "../src/receipts/stockTrip";
import { parseTillSlipText } from "../src/receipts/text/parseSlipText";
import { changeAutomaticShopping, withTrip } from "../src/receipts/tripStore";
import { readShoppingHistory } from "../src/shopping/shoppingTrips";
import { serializeStockLedger } from "../src/stock/ledgerFormat";
import { settlePurchases } from "../src/stock/purchases/purchaseLines";
import { purchaseList } from "../src/stock/purchases/purchaseStore";
import type { PurchaseTargetRevision } from "../src/stock/purchases/purchaseTargetRecords";
import { purchaseOf } from "../src/stock/purchases/testing";
import { stockLedger, stockRow } from "../src/stock/testing";
import { MY_PANTRY_ID, STORAGE_KEYS } from "../src/storage/keys";
import { writeStorageBatch } from "../src/storage/storedValues";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "the purchases of a year of till slips, in the device's store",
    unit: "characters",
    atMost: 300_000,
    run() {
      const store = openKitchen(createYear());
      return store.getItem(STORAGE_KEYS.stockPurchases)!.length;
    },
  },
  {
    name: "unchanged stock read beside a year of purchases",
    unit: "× without them",
    atMost: 1.5,
    run() {
      const time = (purchases: readonly PurchaseTargetRevision[]) => {
        openKitchen(purchases);
        readPantryState();
        return processorTime(() => {
          for (let round = 0; round < 2_000; round += 1) readPantryState();
        }, 15);
      };
      time([]);
      return time(createYear()) / time([]);
    },
  },
  {
    name: "one more line of a slip stocked beside a year of purchases",
    unit: "× changing one amount by hand",
    atMost: 4,
    run() {
      openKitchen(createYear());
      let turn = 0;
      const change = () => savePantryItemStock(FOODS[3]!, { quantity: 1_000 + turn++ });
      const buy = () => {
        turn += 1;
        const purchase = createPurchase(99, turn, "today");
        const purchases = [...purchaseList.read().value, purchase];
        settlePurchases(purchases);
        writeStorageBatch([purchaseList.planWrite(purchases), ...planPurchasePrices([purchase], {})]);
        readPantryState();
      };
      change();
      buy();
      return processorTime(buy, 15) / processorTime(change, 15);
    },
  },
  {
    name: "a slip of 40 clear lines taken over beside a year of purchases, beyond storing them",
    unit: "ms",
    atMost: 50,
    run() {
      openKitchen(createYear());
      let turn = 0;
      const take = () => takeSlipReading(openSlip(`slip-${turn++}`), createReading(40));
      const store = () =>
        writeStorageBatch([
          purchaseList.planWrite([...purchaseList.read().value, createPurchase(99, turn, `${turn++}`)]),
        ]);
      take();
      store();
      const [taking, storing] = [processorTime(take, 9), processorTime(store, 9)];
      console.log(`       storing the year itself takes ${storing.toFixed(1)} ms`);
      return taking - storing;
    },
  },
  {
    name: "the worst text of 80,000 characters read as a till slip",
    unit: "× ordinary slips of that length",
    atMost: 5,
    run() {
      let turn = 0;
      const read = (text: string) => processorTime(() => parseTillSlipText(`${text.slice(0, 79_990)} ${turn++}`), 9);
      const slip = Array.from({ length: 20 }, (_, at) => `SMOKED HAM ${"ABCDEFGHIJKLMNOPQRST"[at]}X ${at}2.99\n`).join(
        "",
      );
      const ordinary = read(slip.repeat(250));
      return (
        Math.max(...["000 ", "1.23 ", "1.23\n", "a 1 x ", "0"].map((part) => read(part.repeat(80_000)))) / ordinary
      );
    },
  },
];

const FOODS = Array.from({ length: 120 }, (_, at) => `ING-${String(at + 1).padStart(6, "0")}`);

/** A photographed slip that nobody has read. */
function openSlip(id: string): string {
  const createdAt = new Date().toISOString();
  const capture = {
    id: `guided-receipt:${id}`,
    purpose: "receipt",
    mediaId: id,
    capturedAt: createdAt,
    state: "staged",
  } as const;
  const trip = {
    id,
    pantryId: MY_PANTRY_ID,
    currency: "NAD",
    createdAt,
    receiptCaptured: true,
    items: [],
    captures: [capture],
  };
  changeAutomaticShopping((state) => withTrip(state, trip));
  const purchase = { id, purchaseDateTime: createdAt, stockedToPantry: false, stockedDateTime: null, items: [] };
  writeStorageBatch([planTripWrite(readShoppingHistory().value, purchase)]);
  return id;
}

/** What several readers agree on. */
function createReading(count: number): AutomaticReceiptRecognition {
  const items = Array.from({ length: count }, (_, lineIndex): AutomaticReceiptLineResult => {
    const text = `PRODUCT ${lineIndex}`;
    return {
      lineIndex,
      line: { sourcePage: 1, rawText: text, description: text, kind: "product", lineTotal: 10, confidence: "high" },
      food: { ingredientId: FOODS[lineIndex]!, ingredientName: text },
      amount: { packageCount: 1, size: 500, unit: "g" },
      isUnsureTogether: false,
      hasPrice: true,
    };
  });
  const head = { shopName: "", branch: "", receiptNumber: "", purchaseDateTime: "", currency: "NAD", rawText: "" };
  const recognition = { ...head, total: count * 10, lines: items.map(({ line }) => line) };
  return { recognition, items, isIndependent: true, hasAgreedTotal: true, attempts: [] };
}

/** 52 slips of 25 lines. */
const createYear = () =>
  Array.from({ length: 52 * 25 }, (_, at) => createPurchase(Math.floor(at / 25), at % 25, `${at}`));

function createPurchase(slip: number, line: number, id: string): PurchaseTargetRevision {
  const digest = (text: string) =>
    Array.from({ length: 64 }, (_, at) => ((at * 7 + text.length * slip * 31 + at * slip * 13) % 16).toString(16)).join(
      "",
    );
  const random = crypto.randomUUID();
  return purchaseOf({
    id: `stock-target-${random}-${id}`,
    localOrder: 10_000 + slip * 25 + line,
    canonicalOrder: 10_000 + slip * 25 + line,
    packages: [500 + line],
    source: {
      tripId: `receipt-trip-${digest("a")}`,
      purchaseOperationId: `receipt-operation-${digest("bb")}`,
      captureId: `guided-receipt:${digest("ccc")}`,
      captureGroupId: digest("ccc"),
      imageDigest: digest("dddd"),
      itemId: `ai-receipt-line-${digest("e").slice(0, 36)}:${line}`,
      lineIndex: line,
      printedLineIndex: line,
    },
    facts: {
      ingredientId: FOODS[(slip * 7 + line * 3) % FOODS.length]!,
      itemName: `Food ${(slip * 7 + line * 3) % 120}`,
    },
    entry: { packageCount: 1 },
  });
}

/** A kitchen that has been used for years. */
function openKitchen(purchases: readonly PurchaseTargetRevision[]): Storage {
  const store = installDeviceStore();
  const rows = Array.from({ length: 5_000 }, (_, at) =>
    stockRow({
      transactionId: `row-${at}`,
      ingredientId: FOODS[at % FOODS.length]!,
      localOrder: at + 1,
      canonicalOrder: at + 1,
    }),
  );
  store.setItem(STORAGE_KEYS.pantryStockLedger, serializeStockLedger(stockLedger(...rows)));
  if (purchases.length > 0) writeStorageBatch([purchaseList.planWrite(purchases)]);
  return store;
}
