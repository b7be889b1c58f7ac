import { formatLocalIsoDate } from "../../../base/calendarDate";
import { fingerprintCanonicalValue } from "../../../base/fingerprint";
import { isFilledText, isText, type PlainRecord } from "../../../base/guards";
import { stableHashId } from "../../../base/hash";
import { readNumber, roundTo, sumOf } from "../../../base/numbers";
import { withoutAbsent } from "../../../base/recordFields";
import { viewStockItems } from "../../../pantry/itemViews";
import type { PantryItem } from "../../../pantry/pantryRecords";
import { readPantryState } from "../../../pantry/pantryState";
import { parseCurrencyCode } from "../../../prices/currency";
import { buildPriceEntryDraft } from "../../../prices/priceDraft";
import { PRICE_KEYS, planPriceChange, storeTakenOverPrices } from "../../../prices/priceLedger";
import type { PriceLedgerEntry } from "../../../prices/priceRecords";
import { buildTripItemPriceEntry } from "../../../prices/tripPrices";
import { INBOX_KEY, inboxList } from "../../../products/inbox/inboxStore";
import { applyShoppingPurchaseGuidance } from "../../../shopping/purchaseGuidance";
import { readSavedShops } from "../../../shopping/savedShops";
import { findShoppedItem } from "../../../shopping/shoppedItem";
import { planShoppingListWrite, readShoppingItems, shoppingList } from "../../../shopping/shoppingList";
import type { ShoppingListItem } from "../../../shopping/shoppingRecords";
import { getNeed } from "../../../shopping/shoppingSources";
import { readShoppingHistory, tripList } from "../../../shopping/shoppingTrips";
import type { ShoppingTrip, ShoppingTripItem, TripSlip } from "../../../shopping/tripRecords";
import { detachMedia } from "../../../storage/media/detachedMedia";
import { writePlanned } from "../../../storage/plannedWrite";
import { planTripWrite } from "../../stockTrip";
import { findPurchaseTime } from "../../text/parseSlipText";
import { listOf } from "../earlierRecords";
import { toStockUnit } from "../stockPlan";
import { findMissingEvidence, readLineAmount } from "../stockReadiness";
import { findItsLines, findItsRows, findNextStep } from "./nextStep";
import {
  type ConfirmedSlip,
  findItsTrip,
  PURCHASE_KEY,
  planPurchaseWrite,
  readUnfinishedPurchase,
  type UnfinishedPurchase,
} from "./unfinishedPurchase";

const KEYS = [...new Set([...PRICE_KEYS, tripList.key, shoppingList.key, INBOX_KEY, PURCHASE_KEY])];

/** What was really bought of each row, by its id. */
export type ConfirmedWeights = ReadonlyMap<string, { readonly quantity: number; readonly unit: string }>;

export interface FinishedPurchase {
  readonly tripId: string;
  readonly message: string;
  /** Why it can't be stocked yet. Its rows stay on the list then. */
  readonly missing: string | undefined;
}

// Both are called within `withStoredData`.

/** Saves the trip with its slip and prices, takes the rows off the list and ends the record: all of it, or nothing. */
export function finishPurchase(weights: ConfirmedWeights = new Map()): FinishedPurchase | undefined {
  storeTakenOverPrices();
  return writePlanned(KEYS, () => planFinish(weights)).finished;
}

function planFinish(weights: ConfirmedWeights) {
  const purchase = readUnfinishedPurchase();
  const slip = purchase?.confirmedTillSlip;
  if (!purchase || !slip) return { finished: undefined, writes: [] };
  const history = readShoppingHistory();
  const list = readShoppingItems();
  if (history.status === "malformed" || list.status === "malformed") {
    throw new Error(
      "The purchase could not be saved safely. The confirmed till slip was kept so you can resume it below.",
    );
  }
  const pantryItems = viewStockItems(readPantryState().value);
  const around = { trips: history.value, list: list.value, shops: readSavedShops().value, pantryItems };
  const step = findNextStep(purchase, around);
  if (step?.task === "wait") throw new Error(step.reason);
  if (step?.task === "weigh" && step.rows.some(({ row }) => !weights.has(row.id))) {
    throw new Error("Confirm the purchased weights before saving this purchase.");
  }
  const rows = findItsRows(purchase, list.value);
  const now = new Date().toISOString();
  const known = findItsTrip(purchase, history.value);
  const isAttached = known?.tillSlips?.some(({ id }) => id === slip.id);
  const trip = known ?? buildTrip(purchase, rows, weights, around, now);
  const weighed = { ...slip, lines: correctLines(slip, trip, purchase, weights) };
  const attached = isAttached ? { trip, prices: [] } : attachSlip(trip, weighed, pantryItems, now);
  const missing = attached.trip.stockedToPantry ? undefined : findMissingEvidence(attached.trip, true);
  const bought = new Set(purchase.shoppingItemIds);
  const finished: FinishedPurchase = {
    tripId: trip.id,
    missing,
    message: known ? "Purchase restored." : `Till slip confirmed and ${rows.length} purchased item(s) saved.`,
  };
  const writes = [
    ...planPriceChange((prices) => {
      const ids = new Set(prices.map(({ id }) => id));
      const added = attached.prices.filter(({ id }) => !ids.has(id));
      const replaced = new Map(added.map(({ id, supersedesEntryId }) => [supersedesEntryId, id]));
      const earlier = prices.map((price) => {
        const next = replaced.get(price.id);
        return next ? { ...price, supersededByEntryId: next } : price;
      });
      return added.length > 0 ? [...earlier, ...added] : prices;
    }),
    ...(attached.trip === known ? [] : [planTripWrite(history.value, attached.trip)]),
    ...(missing
      ? []
      : [
          planShoppingListWrite(list.value.filter(({ id }) => !bought.has(id))),
          ...planInbox(rows, now),
          planPurchaseWrite(),
        ]),
  ];
  return { finished, writes };
}

/** Scanned products of the rows wait for their trip to be stocked. */
function planInbox(rows: readonly ShoppingListItem[], now: string) {
  const ids = new Set(
    rows.flatMap(({ capture }) => {
      const { scanInboxItemIds } = (capture ?? {}) as PlainRecord;
      return Array.isArray(scanInboxItemIds) ? scanInboxItemIds : [];
    }),
  );
  const { value } = inboxList.read();
  if (!value.some(({ id }) => ids.has(id))) return [];
  const status = "purchased-awaiting-stock";
  return [
    inboxList.planWrite(
      value.map((row) => (ids.has(row.id) ? ({ ...row, status, updatedAt: now } as typeof row) : row)),
    ),
  ];
}

interface Around {
  readonly trips: readonly ShoppingTrip[];
  readonly shops: ReturnType<typeof readSavedShops>["value"];
  readonly pantryItems: readonly PantryItem[];
}

/** Its ids follow from the purchase, so that it is there once however often it is begun. */
function buildTrip(
  { operationId, startedAt, shopId }: UnfinishedPurchase,
  rows: readonly ShoppingListItem[],
  weights: ConfirmedWeights,
  { trips, shops, pantryItems }: Around,
  now: string,
): ShoppingTrip {
  const purchaseOperationId = operationId ?? stableHashId("shopping-purchase", [startedAt, shopId]);
  const day = formatLocalIsoDate(new Date(now));
  const numbers = trips.map(({ purchaseNumber = "" }) =>
    purchaseNumber.startsWith(`${day}-`) ? Number(purchaseNumber.slice(day.length + 1)) || 0 : 0,
  );
  return withoutAbsent<ShoppingTrip>({
    id: stableHashId("shopping-trip", [purchaseOperationId]),
    purchaseOperationId,
    purchaseNumber: `${day}-${String(Math.max(0, ...numbers) + 1).padStart(3, "0")}`,
    purchaseDateTime: now,
    shopId,
    shopName: shops.find(({ id }) => id === shopId)?.name,
    stockedToPantry: false,
    stockedDateTime: null,
    items: rows.map((row, at) => toTripItem(row, `${purchaseOperationId}:${at}`, weights, pantryItems, now)),
    automaticAiTrip: undefined,
    processingStatus: "ready",
    tillSlips: undefined,
    receiptIdentity: undefined,
  });
}

function toTripItem(
  row: ShoppingListItem,
  automaticItemId: string,
  weights: ConfirmedWeights,
  pantryItems: readonly PantryItem[],
  now: string,
): ShoppingTripItem {
  const { buyQuantity = row.quantity, buyUnit = row.unit } = applyShoppingPurchaseGuidance(row, pantryItems);
  const bought = weights.get(row.id) ?? { quantity: buyQuantity, unit: buyUnit };
  const { neededQuantity, neededUnit } = getNeed(row);
  const isFood = row.ingredientId || row.linkedRecipeId || row.sources?.length;
  const ingredientId = row.ingredientId ?? findShoppedItem(row, pantryItems)?.id;
  return {
    ...withoutAbsent({
      automaticItemId,
      ingredientId,
      planningSources: row.planningSources,
      inventoryClass: row.inventoryClass ?? (isFood ? "food" : undefined),
      classificationSource: row.classificationSource ?? (isFood ? "shopping-list" : undefined),
      householdSupplyId: row.householdSupplyId,
      capture: row.capture as ShoppingTripItem["capture"],
    }),
    itemName: row.name,
    neededQuantity,
    neededUnit,
    recommendedBuyQuantity: buyQuantity,
    recommendedBuyUnit: buyUnit,
    buyQuantity: bought.quantity,
    unit: bought.unit,
    sourceShoppingItemId: row.id,
    sourceShoppingItemFingerprint: fingerprintCanonicalValue(row),
    checkedAt: now,
  };
}

/** What was weighed completes the one line of its row. */
function correctLines(
  slip: ConfirmedSlip,
  trip: ShoppingTrip,
  purchase: UnfinishedPurchase,
  weights: ConfirmedWeights,
) {
  const corrected = new Map(
    purchase.shoppingItemIds.flatMap((id, at) => {
      const item = trip.items[at];
      const amount = weights.get(id) ?? (item && { quantity: item.buyQuantity ?? 0, unit: item.unit ?? "" });
      const lines = findItsLines(slip, at);
      const [line] = lines;
      if (!line || lines.length > 1 || readLineAmount(line) !== "incomplete" || !(amount && amount.quantity > 0))
        return [];
      const { packageCount: _count, packageQuantity: _size, packageUnit: _unit, ...others } = line;
      return [[line, { ...others, ...amount }] as const];
    }),
  );
  return listOf(slip.lines).map((line) => corrected.get(line) ?? line);
}

const paidFor = ({ lineTotal, discount }: PlainRecord) =>
  roundTo(readNumber(lineTotal) - (readNumber(discount) || 0), 3);

/** The trip with what its slip says of each item, and with what else was bought. */
function attachSlip(trip: ShoppingTrip, slip: ConfirmedSlip, pantryItems: readonly PantryItem[], now: string) {
  const currency = parseCurrencyCode(isText(slip.currency) ? slip.currency : "");
  const purchaseDateTime = readSlipTime(slip.purchaseDateTime) ?? trip.purchaseDateTime;
  const evidenceOf = (lines: readonly PlainRecord[], kind: "matched" | "extra") => ({
    tillSlipId: slip.id,
    lineIds: lines.map(({ id }) => String(id)),
    descriptions: lines.map(({ description, rawText }) => String(description ?? rawText ?? "")).filter(Boolean),
    kind,
  });
  const complete = (item: ShoppingTripItem, lines: readonly PlainRecord[], kind: "matched" | "extra") => {
    const classes = lines.flatMap(({ purchaseClass }) => (isText(purchaseClass) ? purchaseClass : []));
    const inventoryClass = classes[0] ?? item.inventoryClass;
    const amount = kind === "matched" ? addUp(item, lines, pantryItems) : undefined;
    const bought = { ...item, ...amount, receiptEvidence: evidenceOf(lines, kind) };
    const cost =
      currency && (inventoryClass ?? "food") === "food"
        ? buildPriceEntryDraft({
            itemName: item.itemName,
            ingredientIdHint: item.ingredientId ?? item.capture?.matchedIngredientId,
            pantryItems,
            lineTotal: sumOf(lines.map(paidFor)),
            currency,
            quantity: bought.buyQuantity ?? 0,
            unit: bought.unit ?? "",
            source: "receipt",
            recordedAt: now,
          })
        : undefined;
    return withoutAbsent<ShoppingTripItem>({
      ...bought,
      inventoryClass,
      purchaseCost: cost ?? item.purchaseCost,
    } as ShoppingTripItem);
  };
  const matched = trip.items
    .filter(({ receiptEvidence }) => receiptEvidence?.kind !== "extra" || receiptEvidence.tillSlipId !== slip.id)
    .map((item, at) => {
      const lines = findItsLines(slip, at);
      return lines.length > 0 ? complete(item, lines, "matched") : item;
    });
  const extras = listOf(slip.lines)
    .filter((line) => line.kind === "product" && line.included && line.matchTarget === "extra")
    .map((line, at) => {
      const amount = readLineAmount(line);
      const { quantity, unit } = typeof amount === "object" ? amount : { quantity: 1, unit: "each" };
      const itemName = String(line.description ?? line.rawText ?? "Receipt item");
      const automaticItemId = `${trip.purchaseOperationId ?? trip.id}:${matched.length + at}`;
      return complete({ itemName, automaticItemId, buyQuantity: quantity, unit, checkedAt: now }, [line], "extra");
    });
  const slips = (trip.tillSlips ?? []).filter(({ id }) => id !== slip.id);
  const whole: ShoppingTrip = {
    ...trip,
    purchaseDateTime,
    items: [...matched, ...extras],
    tillSlips: [...slips, slip as unknown as TripSlip],
  };
  const prices: PriceLedgerEntry[] = [];
  const items = whole.items.map((item, at) => {
    const id = stableHashId("price-shopping", [trip.id, at, slip.id]);
    const entry = item.receiptEvidence?.tillSlipId === slip.id && buildTripItemPriceEntry(id, item, at, whole);
    if (!entry) return item;
    const before = item.priceLedgerEntryId;
    prices.push({ ...entry, source: "manual-shopping", ...(before && before !== id && { supersedesEntryId: before }) });
    return { ...item, priceLedgerEntryId: id };
  });
  return { trip: { ...whole, items }, prices };
}

/** What the lines of an item come to, in its own unit where they can be added up. */
function addUp(item: ShoppingTripItem, lines: readonly PlainRecord[], pantryItems: readonly PantryItem[]) {
  const food = findShoppedItem({ name: item.itemName, ingredientId: item.ingredientId }, pantryItems);
  const unit = item.unit || "each";
  const amounts = lines.map((line) => {
    const amount = readLineAmount(line);
    if (typeof amount !== "object") return undefined;
    const { id = "", name = item.itemName } = food ?? {};
    return toStockUnit(amount.quantity, amount.unit, { id, name, unit } as PantryItem);
  });
  if (amounts.includes(undefined)) return {};
  return { buyQuantity: roundTo(sumOf(amounts as number[]), 4), unit };
}

/** Slips write the day first. */
function readSlipTime(text: unknown): string | undefined {
  if (!isFilledText(text)) return undefined;
  const isExact = /^\d{4}-\d{2}-\d{2}T/.test(text);
  const time = Date.parse(isExact ? text : findPurchaseTime([text]));
  return Number.isNaN(time) ? undefined : new Date(time).toISOString();
}

/** Forgets the purchase with its slip. Where its trip is saved already, its rows leave the list: they were bought. */
export function discardPurchase(): void {
  const purchase = readUnfinishedPurchase();
  if (!purchase) return;
  writePlanned(KEYS, () => {
    const isSaved = findItsTrip(purchase, readShoppingHistory().value) !== undefined;
    const { value, status } = readShoppingItems();
    const bought = new Set(purchase.shoppingItemIds);
    const rows = value.filter(({ id }) => !bought.has(id));
    const isChanged = isSaved && status !== "malformed" && rows.length < value.length;
    return { writes: [planPurchaseWrite(), ...(isChanged ? [planShoppingListWrite(rows)] : [])] };
  });
  const imageMediaId = purchase.confirmedTillSlip?.imageMediaId;
  if (isFilledText(imageMediaId)) detachMedia([{ kind: "native-scan-media", id: imageMediaId }]);
}
