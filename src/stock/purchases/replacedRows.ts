import { indexFirst } from "../../base/groups";
import { isFilledText, isRecord } from "../../base/guards";
import { stableHashId } from "../../base/hash";
import { decodeId, isPackageDateChangeSourceId } from "../packageDates";
import type { StockTransaction } from "../transactionRecord";
import { isPurchaseRow } from "./purchaseRows";

/** One package was recorded twice. Only one of the two counts, and whatever names the other means it. */
export interface ReplacedRow {
  readonly id: string;
  readonly version: 1;
  readonly replacedId: string;
  readonly countingId: string;
}

export function isReplacedRow(value: unknown): value is ReplacedRow {
  return (
    isRecord(value) &&
    value.version === 1 &&
    [value.id, value.replacedId, value.countingId].every((id) => isFilledText(id) && id.length <= 500) &&
    value.replacedId !== value.countingId
  );
}

/** The same on every device that finds the same two. */
export function replaceRow(replacedId: string, countingId: string): ReplacedRow {
  return { id: stableHashId("replaced-row", [replacedId, countingId]), version: 1, replacedId, countingId };
}

/** The pairs that the oldest ledgers name themselves, as far as they fit what was recorded. */
export function readPurchaseAliases(aliases: readonly unknown[], rows: readonly StockTransaction[]): ReplacedRow[] {
  const byId = indexFirst(rows, ({ transactionId }) => transactionId);
  return aliases.flatMap((alias) => {
    if (!isRecord(alias) || !isFilledText(alias.sourceTransactionId) || !isFilledText(alias.canonicalTransactionId)) {
      return [];
    }
    const [replaced, counting] = [byId.get(alias.sourceTransactionId), byId.get(alias.canonicalTransactionId)];
    if (replaced && counting && !isSamePackage(replaced, counting)) return [];
    const made = replaceRow(alias.sourceTransactionId, alias.canonicalTransactionId);
    return isReplacedRow(made) ? [made] : [];
  });
}

const isSamePackage = (a: StockTransaction, b: StockTransaction) =>
  [a, b].every(({ kind }) => kind === "purchase") &&
  a.ingredientId === b.ingredientId &&
  a.unit === b.unit &&
  a.quantityDelta === b.quantityDelta;

/**
 * The rows without those that are replaced. What counts takes the place of the earliest of them, so that a count that had
 * seen either has seen it. A row stays as long as the other one isn't here.
 */
export function applyReplacedRows(
  rows: readonly StockTransaction[],
  replaced: readonly ReplacedRow[],
  compare: (a: StockTransaction, b: StockTransaction) => number,
): readonly StockTransaction[] {
  // Of a package's rows for the replay, the last one counts.
  const byId = new Map(rows.map((row) => [row.transactionId, row]));
  const counting = resolve(replaced, byId);
  if (counting.size === 0) return rows;
  const earliest = new Map<string, StockTransaction>();
  for (const [id, countingId] of counting) {
    const row = byId.get(id)!;
    const known = earliest.get(countingId) ?? byId.get(countingId)!;
    earliest.set(countingId, compare(row, known) < 0 ? row : known);
  }
  return rows
    .filter(({ transactionId }) => !counting.has(transactionId))
    .map((row) => {
      const first = earliest.get(row.transactionId);
      return rename(first && first !== row ? takePlace(row, first) : row, counting, byId);
    });
}

/** What each replaced row stands for in the end. Those that lead back to themselves are left out. */
function resolve(
  replaced: readonly ReplacedRow[],
  byId: ReadonlyMap<string, StockTransaction>,
): ReadonlyMap<string, string> {
  const fits = ({ replacedId, countingId }: ReplacedRow) => {
    const [row, other] = [byId.get(replacedId), byId.get(countingId)];
    return row && other && row.ingredientId === other.ingredientId && row.unit === other.unit;
  };
  const next = new Map(
    replaced
      .filter(fits)
      .sort((a, b) => (a.id < b.id ? -1 : 1))
      .map(({ replacedId, countingId }) => [replacedId, countingId]),
  );
  return new Map(
    [...next.keys()].flatMap((start) => {
      const seen = new Set([start]);
      let id = next.get(start)!;
      while (next.has(id) && !seen.has(id)) {
        seen.add(id);
        id = next.get(id)!;
      }
      return seen.has(id) ? [] : [[start, id] as const];
    }),
  );
}

function takePlace(row: StockTransaction, first: StockTransaction): StockTransaction {
  const { occurredAt, recordedAt, originDeviceId, localOrder, canonicalOrder } = first;
  const { localOrder: _local, canonicalOrder: _canonical, ...others } = row;
  return {
    ...others,
    occurredAt,
    recordedAt,
    originDeviceId,
    ...(localOrder !== undefined && { localOrder }),
    ...(canonicalOrder !== undefined && { canonicalOrder }),
  };
}

/** A row that names the rows that count. */
function rename(
  row: StockTransaction,
  counting: ReadonlyMap<string, string>,
  byId: ReadonlyMap<string, StockTransaction>,
): StockTransaction {
  const { sourceId, reverseTransactionIds, openedLotIds, productAllocations, receiptTargetAnchor: anchor } = row;
  const toCounting = (id: string) => counting.get(id) ?? id;
  const renameAll = (ids: readonly string[]) => [...new Set(ids.map(toCounting))];
  const isNamed = (id: string | undefined) => id !== undefined && counting.has(id);
  const changes: { -readonly [Name in keyof StockTransaction]?: StockTransaction[Name] } = {};
  if (reverseTransactionIds?.some(isNamed)) changes.reverseTransactionIds = renameAll(reverseTransactionIds);
  if (openedLotIds?.some(isNamed)) changes.openedLotIds = renameAll(openedLotIds);
  if (productAllocations?.some(({ lotId }) => isNamed(lotId))) {
    changes.productAllocations = productAllocations.map((share) =>
      share.lotId ? { ...share, lotId: toCounting(share.lotId) } : share,
    );
  }
  if (isPackageDateChangeSourceId(sourceId)) {
    const [marker = "", target = "", ...changeId] = sourceId.split(":");
    const countingId = counting.get(decodeId(target) ?? "");
    if (countingId) changes.sourceId = [marker, encodeURIComponent(countingId), ...changeId].join(":");
  }
  const seen = anchor?.observedAdditionIds.filter(isNamed) ?? [];
  if (anchor && seen.length > 0) {
    // A count names the packages of slips by their keys, with the amount that it saw.
    const observedTargets = seen.flatMap((id) => {
      const lot = byId.get(toCounting(id))!;
      if (!isPurchaseRow(lot) || anchor.observedTargets.some(({ lotKey }) => lotKey === lot.purchaseLot.lotKey))
        return [];
      return [{ ...lot.purchaseLot, quantity: byId.get(id)!.quantityDelta }];
    });
    changes.receiptTargetAnchor = {
      ...anchor,
      observedTargets: [...anchor.observedTargets, ...indexFirst(observedTargets, ({ lotKey }) => lotKey).values()],
      observedAdditionIds: renameAll(anchor.observedAdditionIds),
    };
    changes.receiptTargetSourceRecords = row.receiptTargetSourceRecords?.map((record) => ({
      ...record,
      transactionId: toCounting(record.transactionId),
    }));
  }
  return Object.keys(changes).length > 0 ? { ...row, ...changes } : row;
}
