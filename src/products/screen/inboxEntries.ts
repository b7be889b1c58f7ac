import { listTripCaptureGroupIds } from "../../receipts/receiptGuard";
import type { AutomaticShoppingTrip } from "../../receipts/receiptRecords";
import { isSlipComplete, isSlipTrip, listSlipLines } from "../../receipts/slips/slipLines";
import type { PurchaseTargetRevision } from "../../stock/purchases/purchaseTargetRecords";
import { isScannedInboxRecord, scanListRemovalKey } from "../inbox/inboxGuard";
import type { InboxRow, ScanListTarget, ScannedInboxRecord } from "../inbox/inboxRecords";
import { isOpenInboxRecord, listRemovedScanKeys } from "../inbox/inboxStore";
import { isReceivedProduct } from "../inbox/reviewSubject";
import type { TaskScan } from "../scans/claimedScans";
import { sharedCaptureRecordId } from "../scans/scanGuard";
import type { NativeScan } from "../scans/scanRecords";

/** One line of the list of what was scanned and isn't finished. */
export type InboxEntry =
  | { readonly kind: "scan"; readonly scan: TaskScan }
  | { readonly kind: "slip"; readonly trip: AutomaticShoppingTrip }
  /** A package that a phone had sent. */
  | { readonly kind: "received"; readonly scan: NativeScan }
  | { readonly kind: "record"; readonly record: ScannedInboxRecord };

export type ListedEntry = InboxEntry & {
  /** What it is ticked and removed by. */
  readonly key: string;
  readonly target: ScanListTarget;
};

interface ScannedThings {
  readonly scans: readonly NativeScan[];
  readonly trips: readonly AutomaticShoppingTrip[];
  readonly purchases: readonly PurchaseTargetRevision[];
  readonly rows: readonly InboxRow[];
}

/** What anybody at home can finish, the newest first: scans and till slips, then packages to be matched and stocked. */
export function listInboxEntries({ scans, trips, purchases, rows }: ScannedThings): readonly ListedEntry[] {
  const removed = listRemovedScanKeys(rows);
  const bought = new Set(trips.flatMap(listTripCaptureGroupIds));
  const waiting = scans
    .filter((scan): scan is TaskScan => scan.captureTask?.status === "pending")
    // Its purchase stands for it.
    .filter(({ kind, captureTask: { groupId } }) => kind !== "receipt" || !bought.has(groupId))
    .map((scan) => describe({ kind: "scan", scan }, "native-scan", scan.id, scan.updatedAt));
  const slips = trips
    .filter((trip) => isSlipTrip(trip) && !trip.historyDeletedAt)
    .filter((trip) => !isSlipComplete(trip, listSlipLines(trip, purchases)))
    .map((trip) => describe({ kind: "slip", trip }, "native-scan", findSlipScanId(trip), trip.createdAt));
  const received = scans
    .filter(isReceivedProduct)
    .map((scan) => describe({ kind: "received", scan }, "native-scan", scan.id, scan.updatedAt));
  const records = rows
    .filter(isScannedInboxRecord)
    .filter(isOpenInboxRecord)
    .map((record) => describe({ kind: "record", record }, "inbox-record", record.id, record.updatedAt));
  return [[...waiting, ...slips], received, records].flatMap((part) =>
    part.filter(({ key }) => !removed.has(key)).sort((a, b) => b.changedAt - a.changedAt),
  );
}

function describe(entry: InboxEntry, type: ScanListTarget["type"], id: string, changedAt: string) {
  const target = { type, id };
  return { ...entry, target, key: scanListRemovalKey(target), changedAt: Date.parse(changedAt) };
}

/** A slip was a scan once, and is taken off the list as that. */
function findSlipScanId(trip: AutomaticShoppingTrip): string {
  const [groupId] = listTripCaptureGroupIds(trip);
  return groupId ? sharedCaptureRecordId(groupId) : trip.id;
}
