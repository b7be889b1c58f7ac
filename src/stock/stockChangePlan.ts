import { attachReceiptCountAnchor } from "./countAnchor";
import type { StockLedger } from "./ledgerFormat";
import {
  consumeStockLots,
  replayStockLedger,
  roundStockQuantity,
  type StockLot,
  type StockReplayResult,
} from "./replay";
import {
  buildStockTransaction,
  openingBalance,
  openingKey,
  type PackageDetails,
  type StockedQuantity,
  type StockTransactionRequest,
  stockChangeKey,
} from "./transactionBuilder";
import { STOCK_TOLERANCE, type StockKind, type StockTransaction } from "./transactionRecord";

/** What the caller says about a change of pantry quantities. */
export interface PantryStockChangeOptions extends PackageDetails {
  readonly kind: StockKind;
  readonly note?: string;
  /** What caused the change. It changes each ingredient at most once. */
  readonly sourceId?: string;
  readonly occurredAt?: string;
  readonly productStockEdit?: ProductStockEdit;
  readonly openedLotIds?: readonly string[];
  readonly reverseTransactionIds?: readonly string[];
  readonly forceProductStockVersion?: boolean;
}

/** A count of one product's stock, or of the stock of no known product. */
export interface ProductStockEdit {
  readonly ingredientId: string;
  readonly productId: string | null;
  readonly quantity: number;
  /** Whether the count also clears what earlier use left short. */
  readonly resolveShortfall?: boolean;
}

export interface StockChange {
  readonly ledger: StockLedger;
  readonly projectedQuantities: ReadonlyMap<string, number>;
  readonly appendedTransactions: readonly StockTransaction[];
}

export interface StockChangeWriter {
  readonly originDeviceId: string;
  readonly now: number;
  /** The order of the first transaction that takes one. */
  readonly nextLocalOrder: number;
  readonly createId?: (prefix: string) => string;
}

export const DEFAULT_STOCK_CHANGE: PantryStockChangeOptions = {
  kind: "manual-set",
  note: "Canonical pantry stock update.",
};

/** Turns a change of pantry quantities into transactions. Throws the sentence that refuses it. */
export function planStockChange(
  base: StockLedger,
  previousItems: readonly StockedQuantity[],
  nextItems: readonly StockedQuantity[],
  options: PantryStockChangeOptions,
  { originDeviceId, now, nextLocalOrder, createId }: StockChangeWriter,
): StockChange {
  const rows = [...base.transactions];
  const keys = new Set(rows.map(({ idempotencyKey }) => idempotencyKey));
  const quantities = new Map(replayStockLedger(base).quantities);
  const previousById = new Map(previousItems.map((item) => [item.id, item]));
  const ownerOf = findOwners(rows, options);
  // Later than everything recorded, so that a clock set back doesn't reorder what happened.
  const time = rows.reduce((latest, { recordedAt }) => Math.max(latest, (Date.parse(recordedAt) || 0) + 1), now);
  const appended: StockTransaction[] = [];
  let localOrder = nextLocalOrder;

  for (const { id, quantity, unit } of previousItems) {
    const opening = { id, quantity: roundStockQuantity(quantity), unit };
    if (opening.quantity === 0 || quantities.has(id) || keys.has(openingKey(id))) continue;
    append(openingBalance(opening, "Opening balance migrated from the canonical pantry snapshot."));
  }

  for (const item of nextItems) {
    const previous = previousById.get(item.id);
    const previousQuantity = quantities.get(item.id) ?? roundStockQuantity(previous?.quantity ?? 0);
    const resultingQuantity = roundStockQuantity(item.quantity);
    const edit = options.productStockEdit?.ingredientId === item.id ? options.productStockEdit : undefined;
    const isOwn = (id: string) => ownerOf.get(id) === item.id;
    const openedLotIds = options.openedLotIds?.filter(isOwn) ?? [];
    const reverseTransactionIds = options.reverseTransactionIds?.filter(isOwn) ?? [];
    const quantityDelta = resultingQuantity - previousQuantity;
    const isUnchanged = Math.abs(quantityDelta) <= STOCK_TOLERANCE;
    if (isUnchanged && !edit && openedLotIds.length + reverseTransactionIds.length === 0) continue;
    if (keys.has(stockChangeKey(options.kind, options.sourceId, item.id) ?? "")) continue;

    const isPlainDecrease = quantityDelta < 0 && !edit && reverseTransactionIds.length === 0;
    append({
      ...options,
      ingredientId: item.id,
      quantityDelta,
      previousQuantity,
      resultingQuantity,
      unit: item.unit || previous?.unit || "g",
      productAllocations: isPlainDecrease ? consumeStockLots(lotsOf(item.id), -quantityDelta) : undefined,
      productAbsoluteQuantity: edit && {
        productId: edit.productId,
        quantity: roundStockQuantity(edit.quantity),
        ...(edit.resolveShortfall && { resolveShortfall: true }),
      },
      openedLotIds: openedLotIds.length > 0 ? openedLotIds : undefined,
      reverseTransactionIds: reverseTransactionIds.length > 0 ? reverseTransactionIds : undefined,
      localOrder: localOrder++,
    });
  }

  const isChanged = appended.length > 0;
  const ledger: StockLedger = {
    schemaVersion: 1,
    transactions: isChanged ? rows : base.transactions,
    updatedAt: (!isChanged && base.updatedAt) || new Date(time).toISOString(),
  };
  const replayed = replayStockLedger(ledger);
  refuseMisfits(appended, replayed);
  for (const [id, quantity] of replayed.quantities) quantities.set(id, quantity);
  return { ledger, projectedQuantities: quantities, appendedTransactions: appended };

  function append(request: Omit<StockTransactionRequest, "originDeviceId" | "occurredAt" | "recordedAt">): void {
    const baseTime = new Date(time).toISOString();
    const built = buildStockTransaction(
      {
        ...request,
        originDeviceId,
        occurredAt: (!request.opening && options.occurredAt) || baseTime,
        recordedAt: new Date(time + appended.length).toISOString(),
      },
      createId,
    );
    const row = attachReceiptCountAnchor(built, { transactions: rows });
    rows.push(row);
    appended.push(row);
    keys.add(row.idempotencyKey);
    quantities.set(row.ingredientId, row.resultingQuantity);
  }

  function lotsOf(ingredientId: string): readonly StockLot[] {
    return replayStockLedger({ transactions: rows.filter((row) => row.ingredientId === ingredientId) }).lots;
  }
}

/** Which ingredient the lots to open and the transactions to undo belong to. */
function findOwners(
  rows: readonly StockTransaction[],
  { openedLotIds = [], reverseTransactionIds = [] }: PantryStockChangeOptions,
): ReadonlyMap<string, string> {
  const owners = new Map<string, string>();
  if (openedLotIds.length + reverseTransactionIds.length === 0) return owners;
  for (const { transactionId, ingredientId, productAllocations = [] } of rows) {
    owners.set(transactionId, ingredientId);
    for (const { lotId } of productAllocations) if (lotId && !owners.has(lotId)) owners.set(lotId, ingredientId);
  }
  const held = new Set(rows.map(({ transactionId }) => transactionId));
  if (!reverseTransactionIds.every((id) => held.has(id))) {
    throw new Error("The original stock operation is unavailable. Stock was not changed.");
  }
  return owners;
}

/** What a recorded transaction may miss, a new one may not: its writer can still look again. */
function refuseMisfits(appended: readonly StockTransaction[], replayed: StockReplayResult): void {
  for (const { transactionId, ingredientId } of appended) {
    const objection = replayed.objections.get(transactionId);
    if (objection) throw new Error(objection);
    if (replayed.skippedIds.has(transactionId) && replayed.pendingIngredientIds.includes(ingredientId)) {
      throw new Error("Some stock changes are still syncing. Wait for sync, then retry.");
    }
  }
}
