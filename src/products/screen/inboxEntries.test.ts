import { expect, test } from "vitest";
import { receiptCaptureIdOf } from "../../receipts/receiptGuard";
import type { AutomaticShoppingTrip } from "../../receipts/receiptRecords";
import { createScanListRemoval } from "../inbox/inboxGuard";
import { SHARED_PAGE } from "../scans/scanGuard";
import { scanOf } from "../scans/testing";
import { listInboxEntries } from "./inboxEntries";

const slipOf = (groupId: string, members: Partial<AutomaticShoppingTrip> = {}): AutomaticShoppingTrip => ({
  id: `trip-${groupId}`,
  pantryId: "pantry",
  currency: "ZAR",
  createdAt: "2027-01-02T08:00:00.000Z",
  receiptCaptured: true,
  items: [],
  captures: [
    { id: receiptCaptureIdOf(groupId), purpose: "receipt", mediaId: groupId, capturedAt: "", state: "staged" },
  ],
  ...members,
});

test("a slip stands there once, as its purchase, until it is taken off the list or deleted", () => {
  const page = { photoRoles: ["page"] } as const;
  const scans = ["open", "deleted", "removed", "kept"].map((id) => scanOf(id, page, { kind: "receipt" }));
  const { captureTask: _task, ...oats } = scanOf("oats", {}, { id: "oats" });
  const trips = [slipOf("open"), slipOf("deleted", { historyDeletedAt: "2027-01-03" }), slipOf("removed")];
  const rows = [createScanListRemoval({ type: "native-scan", id: scans[2]!.id })];
  const all = [...scans, oats, { ...oats, id: `${SHARED_PAGE}oats` }];
  const entries = listInboxEntries({ scans: all, trips, purchases: [], rows });
  expect(entries.map(({ kind, target }) => [kind, target.id])).toEqual([
    ["slip", "shared-capture:open"],
    ["scan", "shared-capture:kept"],
    ["received", "oats"],
  ]);
});
