import { fingerprintCanonicalValue } from "../../base/fingerprint";
import { groupBy } from "../../base/groups";
import { isFilledText, isRecord, isText, membersOf, type PlainRecord } from "../../base/guards";
import { stableHashId } from "../../base/hash";
import type { PausingWork } from "../../base/nextTask";
import { withoutAbsent } from "../../base/recordFields";
import type { PriceLedgerEntry } from "../../prices/priceRecords";
import { buildPurchasePrice, priceStockTargetEntryId } from "../../prices/purchasePrices";
import { takeOverTripPrices } from "../../prices/tripPrices";
import { isProductProfile } from "../../products/productGuard";
import { SHARED_PAGE } from "../../products/scans/scanGuard";
import type { ShoppingListItem } from "../../shopping/shoppingRecords";
import { type HouseholdSupplyCard, isHouseholdSupplyCard } from "../../shopping/supplyCards";
import type { ShoppingTrip } from "../../shopping/tripRecords";
import type { StockLedger } from "../../stock/ledgerFormat";
import { settlePurchases } from "../../stock/purchases/purchaseLines";
import { isPurchaseTargetRevision } from "../../stock/purchases/purchaseTargetGuard";
import type { PurchaseTargetRevision } from "../../stock/purchases/purchaseTargetRecords";
import { isReplacedRow, type ReplacedRow, readPurchaseAliases } from "../../stock/purchases/replacedRows";
import { settleBoughtRows } from "../purchases/coveredRows";
import type { StoredShopping } from "../receiptRecords";
import { collectPurchases, type SavedPurchase, wasCounted } from "./countedPurchases";
import {
  type EarlierPurchase,
  type EarlierTrip,
  findPrintedLine,
  findSlipCapture,
  isEarlierTrip,
  listOf,
  operationIdOf,
  sharedTaskOf,
  toPurchase,
} from "./earlierRecords";
import {
  createSupplyCard,
  findHeldAmounts,
  readAmount,
  type StockedSupply,
  supplyOperationIdOf,
  supplyUndoOf,
} from "./earlierSupplies";
import { takeOverTasks, withLineIds } from "./earlierTasks";
import { findCoveredRows, findNamedPairs, type TakenPurchase } from "./replacedLedgerRows";

/** What a kitchen of any version keeps of its purchases. Rows are as they are stored. */
export interface StoredKitchen {
  readonly trips: readonly unknown[];
  readonly purchases: readonly unknown[];
  readonly supplies: readonly unknown[];
  readonly products: readonly unknown[];
  /** None where nobody has recorded prices yet. */
  readonly prices: readonly unknown[] | undefined;
  readonly list: readonly unknown[];
  readonly scans: readonly unknown[];
  readonly tasks: StoredShopping;
  readonly ledger: StockLedger;
}

export interface ConvertedKitchen {
  readonly kitchen: StoredKitchen;
  /** The ids of the purchases that are in the kitchen's list now. */
  readonly takenIds: ReadonlySet<string>;
  /** What stays as it was, since it can't be read: the names of its trips. */
  readonly damaged: readonly string[];
}

/**
 * Today's records of those that earlier versions kept, the same on every device. What was taken over leaves its old place,
 * so a second time changes nothing. Years of purchases take their time, so it pauses after each.
 */
export function* convertKitchen(
  before: StoredKitchen,
  saved: readonly SavedPurchase[],
  deviceId: string,
): PausingWork<ConvertedKitchen> {
  const trips = before.trips.filter(isEarlierTrip);
  const collected = collectPurchases(trips, saved);
  const rows = new Map(before.ledger.transactions.map((row) => [row.transactionId, row]));
  const tasks = takeOverTasks(before.tasks, trips);
  const lines = groupBy(listOf(tasks.lines), ({ tripId }) => String(tripId));
  const taskOf = new Map(
    listOf(tasks.trips).map((task) => [String(task.id), { ...task, items: lines.get(String(task.id)) ?? [] }]),
  );

  const known = new Set(listOf(before.purchases).map(({ id }) => id));
  const taken: TakenPurchase[] = [];
  const isOdd = (target: unknown) => !isText(membersOf(target).revisionId);
  const takenIds = new Set<string>();
  const damaged = new Set(
    trips.filter(({ stockTargets = [] }) => !Array.isArray(stockTargets) || stockTargets.some(isOdd)).map(nameTrip),
  );
  for (const [id, earlier] of collected) {
    yield;
    if (known.has(id)) {
      takenIds.add(id);
      continue;
    }
    const tripId = String(earlier.trip.id);
    const purchase = toPurchase(earlier, findPrintedLine(earlier, sharedTaskOf(earlier.trip) ?? taskOf.get(tripId)));
    if (!wasCounted(earlier, deviceId, rows)) continue;
    if (purchase) taken.push({ purchase, earlier });
    else damaged.add(nameTrip(earlier.trip));
  }

  yield;
  const cards = before.supplies.filter(isHouseholdSupplyCard);
  const supplies = settleSupplies(trips, taskOf, taken, cards, known);
  const added = [...taken.filter(({ purchase }) => purchase.facts.inventoryClass === "food"), ...supplies];
  for (const { purchase } of added) takenIds.add(purchase.id);
  yield;
  const earlierAliases = before.ledger.purchaseAliases ?? [];
  const aliases = readPurchaseAliases(earlierAliases, before.ledger.transactions);
  const replaced = [
    ...aliases,
    ...findNamedPairs(
      [...collected.values()].flatMap(({ trip }) => listOf(trip.stockSettlements)),
      rows,
    ),
    ...findCoveredRows(added, before.ledger.transactions),
  ];
  const purchases = addRows(before.purchases, [...added.map(({ purchase }) => purchase), ...replaced]);
  if (earlierAliases.length > aliases.length) damaged.add("Pantry stock");

  yield;
  const all = purchases.filter(isPurchaseTargetRevision);
  const inForce = settlePurchases(all).lines.flatMap((line) => line.inForce ?? []);
  yield;
  const newIds = new Set(added.map(({ purchase }) => purchase.id));
  const current = inForce.filter(({ id }) => newIds.has(id));
  const currentOf = groupBy(current, ({ source }) => source.tripId);
  const clean = yield* mapRows(before.trips, (trip) =>
    isEarlierTrip(trip)
      ? cleanTrip(completeLines(trip, currentOf.get(trip.id) ?? []), takenIds, new Set(taskOf.keys()))
      : trip,
  );
  const kitchen: StoredKitchen = {
    ...before,
    purchases,
    tasks,
    trips: clean,
    scans: withoutSharedPages(before.scans, clean),
    supplies: addRows(before.supplies, listNewCards(current, cards)),
    products: addRows(
      before.products,
      added.flatMap(({ earlier }) =>
        listOf(membersOf(earlier.revision.facts).productProfiles).filter(isProductProfile),
      ),
    ),
    prices: yield* addPrices(before, current, new Set(all.map(({ id }) => id))),
    list: hideBoughtRows(before.list, added, current),
    ledger: earlierAliases.length === 0 ? before.ledger : withoutAliases(before.ledger, replaced),
  };
  return { kitchen, takenIds, damaged: [...damaged] };
}

const nameTrip = ({ purchaseNumber, shopName, id }: PlainRecord) => String(purchaseNumber ?? shopName ?? id ?? "");

/** The very same list where all of them are there already. */
function addRows(before: readonly unknown[], rows: readonly { readonly id?: unknown }[]): readonly unknown[] {
  const known = new Set(before.map((row) => membersOf(row).id));
  const added = rows.filter(({ id }) => !known.has(id) && known.add(id));
  return added.length === 0 ? before : [...before, ...added];
}

function* mapRows(rows: readonly unknown[], change: (row: unknown) => unknown): PausingWork<readonly unknown[]> {
  const next: unknown[] = [];
  for (const row of rows) {
    next.push(change(row));
    yield;
  }
  return next.every((row, at) => row === rows[at]) ? rows : next;
}

/** Purchases of what nobody eats, each with how much of it its card holds already. */
function settleSupplies(
  trips: readonly EarlierTrip[],
  taskOf: ReadonlyMap<string, PlainRecord>,
  taken: readonly TakenPurchase[],
  cards: readonly HouseholdSupplyCard[],
  known: ReadonlySet<unknown>,
): readonly TakenPurchase[] {
  const bought = taken.filter(({ purchase }) => purchase.facts.inventoryClass !== "food");
  const lineOf = (operationId: string, at: number) => supplyOperationIdOf(operationId, at);
  const byLine = groupBy(bought, ({ purchase }) =>
    lineOf(purchase.source.purchaseOperationId, purchase.source.lineIndex),
  );
  const stocked = new Map<
    string,
    StockedSupply & { readonly cardId: string; readonly direct?: PurchaseTargetRevision }
  >();
  for (const trip of trips) {
    const task = taskOf.get(trip.id);
    trip.items.forEach((item, at) => {
      const { householdSupplyId: cardId, automaticStockedAt, automaticItemId } = membersOf(item);
      if (!isFilledText(cardId) || !isFilledText(automaticStockedAt) || membersOf(item).inventoryClass === "food")
        return;
      const line = listOf(task?.items)[at];
      const itemId = String(automaticItemId ?? line?.id ?? `${trip.id}:${at}`);
      const operationId = lineOf(operationIdOf(trip), at);
      const direct =
        line?.state === "undone" ? undefined : toDirectPurchase(trip, task, item as PlainRecord, at, itemId);
      if (!byLine.has(operationId) && (!direct || known.has(direct.id))) return;
      const undo = supplyUndoOf(task, itemId);
      const isNew = byLine.has(operationId) ? {} : { direct: direct! };
      stocked.set(operationId, {
        tripId: trip.id,
        itemId,
        operationId,
        cardId,
        item: item as PlainRecord,
        undo,
        ...isNew,
      });
    });
  }
  for (const [operationId, [first]] of byLine) {
    const { source, facts } = first!.purchase;
    if (stocked.has(operationId)) continue;
    const { tripId, itemId } = source;
    stocked.set(operationId, { tripId, itemId, operationId, cardId: facts.supplyId!, item: {}, undo: undefined });
  }
  const cardsById = new Map(cards.map((card) => [card.id, card]));
  return [...groupBy(stocked.values(), ({ cardId }) => cardId)].flatMap(([cardId, lines]) => {
    // What had only been bought since there are journals is in none yet, or in the card's own.
    const card = cardsById.get(cardId);
    const amounts = findHeldAmounts(
      card,
      lines.filter(
        ({ item, operationId, itemId, tripId }) =>
          item.automaticStockedAt || isNoted(card, operationId, tripId, itemId),
      ),
    );
    return lines.flatMap(({ operationId, direct, ...line }): TakenPurchase[] => {
      const amount = amounts.get(operationId);
      const own = byLine.get(operationId);
      if (own) {
        // A correction of what can't be separated had no effect, and has none now.
        if (amount && "reason" in amount && line.item.automaticStockedAt) return [];
        const { action, facts } = own.at(-1)!.purchase;
        // Where a journal can't be read, the card's amount stands.
        const shown = action === "stock-target" ? facts.quantity : 0;
        const held = amount && "held" in amount ? amount.held : amount ? shown : 0;
        return own.map((one, at) =>
          at > 0 || held === 0 ? one : { ...one, purchase: { ...one.purchase, heldByCard: held } },
        );
      }
      if (!direct) return [];
      const state =
        amount && "held" in amount
          ? { heldByCard: amount.held }
          : {
              heldByCard: direct.facts.quantity,
              unproven: amount?.reason ?? "The original supply amount is unavailable.",
            };
      return [{ purchase: { ...direct, ...state }, earlier: { revision: {}, trip: {} } }];
    });
  });
}

function isNoted(card: HouseholdSupplyCard | undefined, operationId: string, tripId: string, itemId: string): boolean {
  const { receiptStockJournal, purchaseHistoryReferences } = membersOf(card);
  const events = membersOf(receiptStockJournal).events;
  if (receiptStockJournal !== undefined && !Array.isArray(events)) return true;
  const references = Array.isArray(purchaseHistoryReferences) ? purchaseHistoryReferences : [];
  return (
    listOf(events).some((event) => event.operationId === operationId) || references.includes(`${tripId}:${itemId}`)
  );
}

/** A supply that went into its card without a purchase of its own. */
function toDirectPurchase(
  trip: EarlierTrip,
  task: PlainRecord | undefined,
  item: PlainRecord,
  lineIndex: number,
  itemId: string,
): PurchaseTargetRevision | undefined {
  const amount = readAmount(item.buyQuantity, item.unit);
  const cost = membersOf(item.purchaseCost);
  const capture = findSlipCapture(task);
  const operationId = operationIdOf(trip);
  const price = {
    lineTotalMinor: cost.lineTotalMinor,
    currency: cost.currency,
    purchaseDateTime: trip.purchaseDateTime,
  };
  const purchase = withoutAbsent<Record<string, unknown>>({
    id: stableHashId("stocked-supply", [operationId, lineIndex]),
    version: 1,
    action: "stock-target",
    originDeviceId: "earlier-version",
    localOrder: 1,
    requestedAt: item.automaticStockedAt,
    source: {
      tripId: trip.id,
      purchaseOperationId: operationId,
      lineIndex,
      itemId,
      captureId: capture?.id ?? trip.id,
      printedLineIndex: listOf(task?.items)[lineIndex]?.lineIndex ?? lineIndex,
    },
    facts: withoutAbsent({
      inventoryClass: item.inventoryClass,
      supplyId: item.householdSupplyId,
      itemName: item.itemName,
      quantity: amount?.quantity,
      unit: amount?.unit,
      packages: [],
      price: isText(cost.currency) ? price : undefined,
    }),
  });
  return isPurchaseTargetRevision(purchase) ? purchase : undefined;
}

function listNewCards(
  purchases: readonly PurchaseTargetRevision[],
  cards: readonly HouseholdSupplyCard[],
): readonly HouseholdSupplyCard[] {
  const known = new Set(cards.map(({ id }) => id));
  return purchases
    .filter(({ facts }) => facts.supplyId && facts.inventoryClass !== "food" && !known.has(facts.supplyId))
    .map(({ facts, requestedAt }) => createSupplyCard(facts as unknown as PlainRecord, requestedAt));
}

/** The trip without what is in other records now. */
function cleanTrip(trip: EarlierTrip, takenIds: ReadonlySet<string>, taskIds: ReadonlySet<unknown>): EarlierTrip {
  const isTaken = (revision: unknown) => takenIds.has(String(membersOf(revision).revisionId));
  const { stockTargets: targets, sharedWorkflow } = trip;
  const left = Array.isArray(targets) ? targets.filter((revision) => !isTaken(revision)) : targets;
  const isShared = sharedWorkflow !== undefined && taskIds.has(trip.id);
  const hasLess = Array.isArray(left) && left.length < (targets as readonly unknown[]).length;
  if (!isShared && !hasLess) return trip;
  const clean: Record<string, unknown> = { ...trip };
  if (isShared) delete clean.sharedWorkflow;
  if (hasLess && left.length > 0) clean.stockTargets = left;
  // What proved the purchases goes with the last of them.
  if (hasLess && left.length === 0) for (const name of EVIDENCE) delete clean[name];
  return clean as EarlierTrip;
}

const EVIDENCE = [
  "stockTargets",
  "stockSettlements",
  "receiptPurchaseSourceProofs",
  "receiptPurchaseCoverage",
  "receiptShoppingItemSources",
] as const;

/** Its lines name themselves and their prices. */
function completeLines(trip: EarlierTrip, own: readonly PurchaseTargetRevision[]): EarlierTrip {
  const named = withLineIds(trip, new Map(own.map(({ source }) => [source.lineIndex, source.itemId])));
  const priced = own.filter(({ facts }) => facts.price && facts.inventoryClass === "food");
  const items = [...named.items];
  for (const purchase of priced) {
    const item = items[purchase.source.lineIndex];
    if (isRecord(item) && !item.priceLedgerEntryId) {
      items[purchase.source.lineIndex] = { ...item, priceLedgerEntryId: priceStockTargetEntryId(purchase) };
    }
  }
  return items.every((item, at) => item === named.items[at]) ? named : { ...named, items };
}

/** Each page that a trip had shared was a scan of its own. Now its task shows them, unless nobody could read that. */
function withoutSharedPages(scans: readonly unknown[], trips: readonly unknown[]): readonly unknown[] {
  const awaited = new Set(
    trips.map(membersOf).flatMap(({ id, sharedWorkflow }) => (sharedWorkflow ? encodeURIComponent(String(id)) : [])),
  );
  const left = scans.filter((scan) => {
    const { id } = membersOf(scan);
    if (!isText(id) || !id.startsWith(SHARED_PAGE)) return true;
    return awaited.has(id.slice(SHARED_PAGE.length).split(":")[0]!);
  });
  return left.length === scans.length ? scans : left;
}

/** A price that is there already stays: somebody may have corrected it. */
function* addPrices(
  { prices, trips: stored }: StoredKitchen,
  current: readonly PurchaseTargetRevision[],
  purchaseIds: ReadonlySet<unknown>,
): PausingWork<StoredKitchen["prices"]> {
  if (current.length === 0) return prices;
  const trips = stored.filter(isEarlierTrip);
  const before: readonly unknown[] =
    prices ?? takeOverTripPrices(trips as readonly object[] as readonly ShoppingTrip[]).entries;
  const byId = new Map(trips.map((trip) => [trip.id, trip]));
  const lineOf = (tripId: unknown, at: unknown) => `${tripId} ${at}`;
  const priced = groupBy(listOf(before), ({ shoppingTripId, shoppingTripItemIndex }) =>
    lineOf(shoppingTripId, shoppingTripItemIndex),
  );
  const added: PriceLedgerEntry[] = [];
  for (const purchase of current) {
    yield;
    const { tripId, lineIndex } = purchase.source;
    const others = priced.get(lineOf(tripId, lineIndex)) ?? [];
    const isOwn = ({ sourceEvidenceId }: PlainRecord) => purchaseIds.has(sourceEvidenceId);
    if (others.some((price) => !isOwn(price) && !price.voidedAt && !price.supersededByEntryId)) continue;
    const { shopId, shopName } = membersOf(byId.get(tripId));
    const shop = { shopId: isText(shopId) ? shopId : undefined, shopName: isText(shopName) ? shopName : undefined };
    const price = buildPurchasePrice(purchase, shop);
    if (price) added.push(price);
  }
  return addRows(before, added);
}

/** Ticked rows that the earlier version had hidden, since they were bought. */
function hideBoughtRows(
  list: readonly unknown[],
  added: readonly TakenPurchase[],
  current: readonly PurchaseTargetRevision[],
): readonly unknown[] {
  const ticked = new Map(
    listOf(list)
      .filter(({ checked }) => checked)
      .map((row) => [row.id, row as unknown as ShoppingListItem]),
  );
  if (ticked.size === 0) return list;
  const sources = new Map<string, EarlierPurchase>(
    added.map(({ purchase, earlier }) => [purchase.source.tripId, earlier]),
  );
  let rows = list as readonly ShoppingListItem[];
  for (const [tripId, { trip }] of sources) {
    const copy = listOf(trip.receiptShoppingItemSources).flatMap(({ id, fingerprint, ...source }) => {
      const row = ticked.get(id);
      return row && fingerprintCanonicalValue(row) === fingerprint ? [{ ...source, ...row }] : [];
    });
    const own = current.filter(({ source }) => source.tripId === tripId);
    const left = settleBoughtRows(copy, copy, [], own);
    const gone = new Set(copy.filter((row) => !left.includes(row)).map(({ id }) => id));
    if (gone.size > 0) rows = rows.filter(({ id }) => !gone.has(id));
  }
  return rows;
}

/** Pairs that don't fit stay where they are, and are named. */
function withoutAliases(
  { purchaseAliases = [], ...ledger }: StockLedger,
  replaced: readonly ReplacedRow[],
): StockLedger {
  const ids = new Set(replaced.filter(isReplacedRow).map(({ replacedId }) => replacedId));
  const left = purchaseAliases.filter((alias) => !ids.has(String(membersOf(alias).sourceTransactionId)));
  if (left.length === purchaseAliases.length) return { ...ledger, purchaseAliases };
  return left.length > 0 ? { ...ledger, purchaseAliases: left } : ledger;
}
