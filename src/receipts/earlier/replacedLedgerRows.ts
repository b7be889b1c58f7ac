/*
 * Pairs ledger rows written earlier with the package of today's purchase that each one stands for.
 * One way works from the purchases: first the coverage noted on their trips, then the source ids
 * of the rows that are left. The other takes pairs that settlements had named outright. Both only
 * return pairs, and a row that can't be tied to one package is left out of the first.
 */
import { isText, membersOf, type PlainRecord } from "../../base/guards";
import { purchaseLineIdOf } from "../../stock/purchaseLots";
import { receiptLineIdOf, receiptLotIdOf } from "../../stock/purchases/purchaseRows";
import type { PurchaseTargetRevision } from "../../stock/purchases/purchaseTargetRecords";
import { isReplacedRow, type ReplacedRow, replaceRow } from "../../stock/purchases/replacedRows";
import type { StockTransaction } from "../../stock/transactionRecord";
import { type EarlierPurchase, listOf } from "./earlierRecords";

/** A purchase of today with what it was. */
export interface TakenPurchase {
  readonly purchase: PurchaseTargetRevision;
  readonly earlier: EarlierPurchase;
}

/**
 * The id is derived from operation, line and package number, so the same package gets the same id
 * at each run. The numbers start at 1.
 */
const packageIdOf = ({ source }: PurchaseTargetRevision, ordinal: number) =>
  receiptLotIdOf(JSON.stringify([source.purchaseOperationId, receiptLineIdOf(source), ordinal]));

/** The ledger rows that hold what these purchases bring, each with the package that it is. */
export function findCoveredRows(
  taken: readonly TakenPurchase[],
  rows: readonly StockTransaction[],
): readonly ReplacedRow[] {
  const food = taken.filter(({ purchase }) => purchase.facts.inventoryClass === "food");
  if (food.length === 0) return [];
  const covered = new Map<string, string>();
  const byRevision = new Map(food.map(({ purchase }) => [purchase.id, purchase]));
  const byOrigin = new Map<string, PurchaseTargetRevision[]>();
  for (const { purchase, earlier } of food) {
    const { purchaseOperationId, tripId } = purchase.source;
    // The set keeps a purchase from being entered twice where operation and trip have the same id.
    // One origin can hold several purchases, which are told apart by line.
    for (const id of new Set([purchaseOperationId, tripId])) byOrigin.set(id, [...(byOrigin.get(id) ?? []), purchase]);
    for (const { mappingId, packageOrdinal, rawId, kind } of listOf(earlier.trip.receiptPurchaseCoverage)) {
      if (kind !== "stock" || !isText(rawId) || !isOfLine(earlier, purchase, mappingId)) continue;
      covered.set(rawId, packageIdOf(purchase, Number(packageOrdinal)));
    }
  }
  for (const row of rows) {
    // Rows that the trip's coverage has named already are passed over, so that pairing wins over
    // one read from the source id.
    if (row.kind !== "purchase" || !row.sourceId || covered.has(row.transactionId)) continue;
    const found = findPackage(row.sourceId);
    if (!found) continue;
    const { purchase, ordinal } = found;
    const { ingredientId, unit, packages } = purchase.facts;
    // Without a number the package is clear only if there is just one. With two packages `at`
    // becomes 0 and the row is skipped, as is number 3 of 2.
    const at = ordinal ?? (packages.length === 1 ? 1 : 0);
    if (at === 0 || at > packages.length || row.ingredientId !== ingredientId || row.unit !== unit) continue;
    covered.set(row.transactionId, packageIdOf(purchase, at));
  }
  return Array.from(covered, ([id, lotId]) => replaceRow(id, lotId));

  /** Rows name the line that they were stocked for, or the purchase itself. */
  function findPackage(sourceId: string) {
    const [, origin = "", line, ordinal] =
      /^(.+):lot:(purchase-line-[0-9a-f]+):package:([1-9]\d*)$/.exec(sourceId) ?? [];
    const [, tripId = "", lineIndex] = /^(.+):ai-lines:(\d+):lot:/.exec(sourceId) ?? [];
    const [, revisionId = "", revised] = /^stock-target:[^:]+:(.+):package:([1-9]\d*)$/.exec(sourceId) ?? [];
    // A form that didn't match leaves its parts unset: `Number(undefined)` is NaN, which equals no
    // line index. The revision is tried first, as it names one purchase directly.
    const purchase =
      byRevision.get(revisionId) ??
      byOrigin.get(tripId)?.find(({ source }) => source.lineIndex === Number(lineIndex)) ??
      byOrigin.get(origin)?.find(({ source }) => purchaseLineIdOf(origin, source.lineIndex) === line);
    const at = ordinal ?? revised;
    return purchase && { purchase, ordinal: at === undefined ? undefined : Number(at) };
  }
}

/**
 * Mapping, capture and printed line must agree within one proof; matches spread over several
 * proofs don't count.
 */
function isOfLine({ trip }: EarlierPurchase, { source }: PurchaseTargetRevision, mappingId: unknown): boolean {
  return listOf(trip.receiptPurchaseSourceProofs).some(({ captureId, mapping }) => {
    const proven = membersOf(mapping);
    return (
      proven.mappingId === mappingId &&
      captureId === source.captureId &&
      proven.printedLineIndex === source.printedLineIndex
    );
  });
}

/** Pairs of rows that the household's answers had named. */
export function findNamedPairs(
  settlements: readonly PlainRecord[],
  rows: ReadonlyMap<string, StockTransaction>,
): readonly ReplacedRow[] {
  return settlements.flatMap(({ purchaseAliases, provisionalPurchaseAliases }) => {
    const aliases = listOf(purchaseAliases).map((alias) =>
      replaceRow(String(alias.sourceTransactionId), String(alias.canonicalTransactionId)),
    );
    const provisional = listOf(provisionalPurchaseAliases).map(({ sourceTransactionId, group }) => {
      const { lotId, effectTransactionIds } = membersOf(group);
      const effects: readonly unknown[] = Array.isArray(effectTransactionIds) ? effectTransactionIds : [];
      // The first effect that is still a ledger row is taken: of `a` and `b` with only `b` in the
      // ledger, `b`. If none is there, the lot id serves instead.
      const id = effects.find((effect) => isText(effect) && rows.has(effect)) ?? lotId;
      return replaceRow(String(sourceTransactionId), String(id));
    });
    // `String` turns a missing id into the text "undefined", so pairs are still checked here
    // before they are returned.
    return [...aliases, ...provisional].filter(isReplacedRow);
  });
}
