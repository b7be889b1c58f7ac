import { isRecord, isText, membersOf, type PlainRecord } from "../../base/guards";
import type { StockTransaction } from "../../stock/transactionRecord";
import { type EarlierPurchase, type EarlierTrip, listOf } from "./earlierRecords";

/** A purchase that lies outside its trip: an earlier version's own on this device, or one of a backup. */
export interface SavedPurchase {
  readonly target: unknown;
  readonly session: unknown;
  readonly settlement?: unknown;
}

/** Each purchase once, in the copy that the household has ordered last. */
export function collectPurchases(
  trips: readonly EarlierTrip[],
  saved: readonly SavedPurchase[],
): ReadonlyMap<string, EarlierPurchase> {
  const found = new Map<string, EarlierPurchase>();
  const byId = new Map(trips.map((trip) => [trip.id, trip]));
  const add = (revision: unknown, trip: PlainRecord) => {
    if (!isRecord(revision) || !isText(revision.revisionId)) return;
    const known = found.get(revision.revisionId);
    if (!known) found.set(revision.revisionId, { revision, trip });
    else if (orderOf(revision) > orderOf(known.revision)) {
      found.set(revision.revisionId, { revision, trip: joinEvidence(trip, known.trip) });
    } else found.set(revision.revisionId, { ...known, trip: joinEvidence(known.trip, trip) });
  };
  for (const trip of trips) for (const revision of listOf(trip.stockTargets)) add(revision, trip);
  for (const { target, session, settlement } of saved) {
    const copy = membersOf(session);
    const trip = byId.get(String(membersOf(membersOf(target).source).tripId));
    const settled = isRecord(settlement)
      ? { ...copy, stockSettlements: [settlement, ...listOf(copy.stockSettlements)] }
      : copy;
    add(target, trip ? joinEvidence(trip, settled) : settled);
  }
  return found;
}

const orderOf = ({ canonicalOrder }: PlainRecord) => Number(canonicalOrder ?? 0);

const EVIDENCE = ["receiptPurchaseSourceProofs", "receiptPurchaseCoverage", "stockSettlements"] as const;

/** What either copy of a trip proves. */
function joinEvidence(trip: PlainRecord, other: PlainRecord): PlainRecord {
  if (trip === other) return trip;
  const joined = { ...trip };
  for (const name of EVIDENCE) {
    if (listOf(other[name]).length > 0) joined[name] = [...listOf(trip[name]), ...listOf(other[name])];
  }
  joined.receiptShoppingItemSources ??= other.receiptShoppingItemSources;
  joined.sharedWorkflow ??= other.sharedWorkflow;
  return joined;
}

/** Whether the earlier version counted a purchase: the household had settled it, or this device had made it. */
export function wasCounted(
  { revision, trip }: EarlierPurchase,
  deviceId: string,
  rows: ReadonlyMap<string, StockTransaction>,
): boolean {
  if (revision.canonicalOrder === undefined) {
    const replaced = Array.isArray(revision.legacyTransactionIds) ? revision.legacyTransactionIds : [];
    return revision.originDeviceId === deviceId && replaced.every((id) => rows.has(id));
  }
  const isFood = membersOf(revision.facts).inventoryClass === "food";
  return listOf(trip.stockSettlements).some(
    ({ revisionId, status, purchaseTargetVersion, appliedFacts }) =>
      revisionId === revision.revisionId &&
      status === "applied" &&
      (isFood ? purchaseTargetVersion === 1 : isRecord(appliedFacts)),
  );
}
