import { isFilledText, isListOf, membersOf } from "../../base/guards";
import { isScannedInboxRecord } from "../../products/inbox/inboxGuard";
import type { InboxRow, InboxStatus } from "../../products/inbox/inboxRecords";
import { inboxList } from "../../products/inbox/inboxStore";
import type { StorageBatchEntry } from "../../storage/storedValues";

/** The inbox's records of the labels that were scanned for some items, with what becomes of them. */
export function planLabelRecords(
  items: readonly { readonly capture?: unknown }[],
  findStatus: (at: number) => InboxStatus,
  now: string,
): readonly StorageBatchEntry[] {
  const statuses = new Map(
    items.flatMap(({ capture }, at) => {
      const { scanInboxItemIds: ids } = membersOf(capture);
      return isListOf(ids, isFilledText) ? ids.map((id) => [id, findStatus(at)] as const) : [];
    }),
  );
  return planInboxStatuses(statuses, now);
}

/** What is stocked or dismissed already stays so. */
export function planInboxStatuses(
  statuses: ReadonlyMap<string, InboxStatus>,
  now: string,
): readonly StorageBatchEntry[] {
  const { value } = inboxList.read();
  const change = (row: InboxRow): InboxRow => {
    const status = isScannedInboxRecord(row) ? statuses.get(row.id) : undefined;
    if (!status || ["stocked", "dismissed", status].includes(row.status)) return row;
    const isOver = status === "stocked" || status === "dismissed";
    return { ...row, status, updatedAt: now, ...(isOver && { resolvedAt: now }) } as InboxRow;
  };
  const changed = value.map(change);
  return changed.every((row, at) => row === value[at]) ? [] : [inboxList.planWrite(changed)];
}
