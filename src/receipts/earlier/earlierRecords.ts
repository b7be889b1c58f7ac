import { isFilledText, isRecord, membersOf, type PlainRecord } from "../../base/guards";
import { withoutAbsent } from "../../base/recordFields";
import { isPurchaseTargetRevision } from "../../stock/purchases/purchaseTargetGuard";
import type { PurchaseTargetRevision } from "../../stock/purchases/purchaseTargetRecords";

// Earlier versions kept a purchase in its trip, or under a key of its own together with a copy of that trip.

/** A purchase with the trip that it was saved with. */
export interface EarlierPurchase {
  readonly revision: PlainRecord;
  readonly trip: PlainRecord;
}

export interface EarlierTrip extends PlainRecord {
  readonly id: string;
  readonly items: readonly unknown[];
}

export const isEarlierTrip = (value: unknown): value is EarlierTrip =>
  isRecord(value) && isFilledText(value.id) && Array.isArray(value.items);

export const listOf = (value: unknown): readonly PlainRecord[] => (Array.isArray(value) ? value.filter(isRecord) : []);

export const operationIdOf = (trip: PlainRecord): string => String(trip.purchaseOperationId ?? trip.id);

/** Where a line is printed: the slip, and the line's place on it. */
export interface PrintedLine {
  readonly captureId: string;
  readonly printedLineIndex: number;
}

/** The task that worked on a trip, as the trip itself carries it. */
export const sharedTaskOf = (trip: PlainRecord): PlainRecord | undefined => {
  const { trip: task } = membersOf(trip.sharedWorkflow);
  return isRecord(task) ? task : undefined;
};

/** What an earlier purchase is today, or nothing where that can't be said. */
export function toPurchase(
  { revision }: EarlierPurchase,
  printed: PrintedLine | undefined,
): PurchaseTargetRevision | undefined {
  const { facts, source } = revision;
  if (!printed || !isRecord(facts) || !isRecord(source)) return undefined;
  const { productProfiles: _products, ...kept } = facts;
  const purchase = withoutAbsent<Record<keyof PurchaseTargetRevision, unknown>>({
    id: revision.revisionId,
    version: revision.version,
    action: revision.action,
    originDeviceId: revision.originDeviceId,
    localOrder: revision.localOrder,
    canonicalOrder: revision.canonicalOrder,
    requestedAt: revision.requestedAt,
    source: { ...source, ...printed },
    facts: kept,
    observesRevisionId: revision.observesRevisionId,
    entry: undefined,
    heldByCard: undefined,
    unproven: undefined,
  });
  return isPurchaseTargetRevision(purchase) ? purchase : undefined;
}

/** The printed line of a purchase: what was proven when it was saved, or else what its task says. */
export function findPrintedLine(
  { revision, trip }: EarlierPurchase,
  task: PlainRecord | undefined,
): PrintedLine | undefined {
  const { purchaseOperationId, lineIndex, itemId } = membersOf(revision.source);
  for (const { captureId, mapping } of listOf(trip.receiptPurchaseSourceProofs)) {
    const { operationId, historicalArrayIndex, sourceItemId, printedLineIndex } = membersOf(mapping);
    const isSame = operationId === purchaseOperationId && historicalArrayIndex === lineIndex && sourceItemId === itemId;
    if (isSame && isFilledText(captureId)) return { captureId, printedLineIndex: Number(printedLineIndex) };
  }
  const item = membersOf(listOf(task?.items)[Number(lineIndex)]);
  const captureId = findSlipCapture(task)?.id;
  return item.id === itemId && isFilledText(captureId)
    ? { captureId, printedLineIndex: Number(item.lineIndex) }
    : undefined;
}

export const findSlipCapture = (task: PlainRecord | undefined): PlainRecord | undefined =>
  listOf(task?.captures).find(({ purpose }) => purpose === "receipt");
