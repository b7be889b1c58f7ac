import { isFilledText, isListOf, isMoment, isRecord, membersOf, type PlainRecord } from "../../base/guards";
import { stableHashId } from "../../base/hash";
import { withoutAbsent } from "../../base/recordFields";
import { isStoredLine, isStoredTask } from "../receiptGuard";
import type { StoredLine, StoredShopping, StoredTask } from "../receiptRecords";
import { readStoredShopping } from "../storedTasks";
import { type EarlierTrip, findSlipCapture, listOf, sharedTaskOf } from "./earlierRecords";

/**
 * The open tasks with those that only their trips know. A task of this device stays, unless somebody else went on with it
 * since.
 */
export function takeOverTasks(stored: StoredShopping, trips: readonly EarlierTrip[]): StoredShopping {
  const before = readStoredShopping(stored);
  const known = new Map(listOf(before.trips).map((task) => [task.id, task]));
  const taken = new Map<string, { readonly task: StoredTask; readonly lines: readonly StoredLine[] }>();
  for (const trip of trips) {
    const snapshot = sharedTaskOf(trip);
    if (!snapshot || snapshot.id !== trip.id) continue;
    const own = known.get(trip.id);
    const generation = Number(membersOf(trip.sharedWorkflow).ownershipGeneration);
    if (own && !(Number(own.sharedWorkflowGeneration) < generation)) continue;
    const made = restoreTask(snapshot, own);
    if (made) taken.set(trip.id, made);
  }
  const tasks = [
    ...before.trips.map((task) => taken.get(String(membersOf(task).id))?.task ?? task),
    ...Array.from(taken.values(), ({ task }) => task).filter(({ id }) => !known.has(id)),
  ];
  const lines = [
    ...before.lines.filter((line) => !taken.has(String(membersOf(line).tripId))),
    ...[...taken.values()].flatMap((made) => made.lines),
  ];
  const slips = new Map(trips.map((trip) => [trip.id, trip]));
  const linesOf = new Set(lines.map((line) => membersOf(line).tripId));
  const confirmed = tasks.map((task) => {
    const trip = isRecord(task) && linesOf.has(task.id) ? slips.get(String(task.id)) : undefined;
    return trip ? withReview(task as PlainRecord, trip) : task;
  });
  const isSame = taken.size === 0 && confirmed.every((task, at) => task === before.trips[at]);
  return isSame ? stored : { ...before, trips: confirmed, lines };
}

const BUSY = new Set<unknown>(["queued", "processing"]);

/** A task as another device may go on with it: what was being read waits. */
function restoreTask({ items, captures, ...task }: PlainRecord, own: PlainRecord | undefined) {
  const made = {
    ...task,
    captures: listOf(captures).map((capture) => ({
      ...capture,
      mediaId: findPhotos(capture, own),
      state: BUSY.has(capture.state) ? "failed" : capture.state,
    })),
  };
  const lines = listOf(items).map((item) => ({
    ...item,
    tripId: task.id,
    state: BUSY.has(item.state) ? "paused" : item.state,
    original: item.original ?? {},
  }));
  return isStoredTask(made) && isListOf(lines, isStoredLine) ? { task: made, lines } : undefined;
}

/** The photos of the device that took them, or else the first page that it has shared. */
function findPhotos({ id, sharedMediaParts }: PlainRecord, own: PlainRecord | undefined): unknown {
  const known = listOf(own?.captures).find((capture) => capture.id === id);
  return known?.mediaId ?? listOf(sharedMediaParts)[0]?.mediaId ?? "";
}

/** A slip that was read in full was as good as confirmed: its lines were stocked from it. */
function withReview(task: PlainRecord, trip: EarlierTrip): PlainRecord {
  const capture = findSlipCapture(task);
  const slip = listOf(trip.tillSlips).find(({ id }) => id === capture?.id);
  if (task.driveReceiptReview || !slip) return task;
  const text = typeof slip.rawText === "string" ? slip.rawText : "";
  const confirmedAt = [slip.processedAt, slip.capturedAt, task.createdAt].find(isMoment);
  const review = withoutAbsent({
    rawText: text,
    workingText: text,
    issues: [],
    currency: slip.currency ?? task.currency ?? "",
    shopName: slip.shopName ?? trip.shopName,
    purchaseDateTime: slip.purchaseDateTime,
    confirmedAt,
  });
  return { ...task, driveReceiptReview: review };
}

/** Its lines with ids of their own: trips are joined by them, and a slip names a line by its place. */
export function withLineIds(trip: EarlierTrip, purchasedIds: ReadonlyMap<number, string>): EarlierTrip {
  const idOf = (item: unknown) => membersOf(item).automaticItemId;
  if (trip.items.every((item) => isFilledText(idOf(item)))) return trip;
  const lines = listOf(sharedTaskOf(trip)?.items);
  // Lines of one reading end in their place. A trip that has some ids already goes on as it began.
  const isNew = purchasedIds.size + lines.length === 0 && !trip.items.some((item) => isFilledText(idOf(item)));
  const items = trip.items.map((item, at) => {
    if (!isRecord(item) || isFilledText(item.automaticItemId)) return item;
    const made = isNew ? `${trip.id}:${at}` : stableHashId("trip-line", [trip.id, at]);
    return { ...item, automaticItemId: purchasedIds.get(at) ?? lines[at]?.id ?? made };
  });
  return { ...trip, items };
}
