import { isBoolean, isFilledText, isFiniteNumber, isRecord } from "../../base/guards";
import { nameOfRecord } from "../../base/recordName";
import { collapseSpaces } from "../../base/text";
import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";
import { parseSyncRecordKey } from "../service/recordKeys";
import { findSharedKind } from "../service/sharedStores";
import { findRows, readSharedValue, toPayload } from "./sharedValues";
import type { WaitingChange } from "./waitingChanges";

/** One change that waits for the household, in words. */
export interface PendingSyncChangeDescription {
  readonly changeId: string;
  readonly title: string;
  readonly summary: string;
  readonly changedAt: string;
  readonly refusal?: string;
}

/** Oldest first. */
export function describePendingSyncChanges(changes: readonly WaitingChange[]): PendingSyncChangeDescription[] {
  const wanted = new Set(changes.map(({ recordKey }) => recordKey));
  return changes
    .map((change) => describeChange(change, readPayload(change, wanted)))
    .sort((a, b) => (a.changedAt < b.changedAt ? -1 : Number(a.changedAt > b.changedAt)));
}

export function describeChange(
  change: Pick<
    WaitingChange,
    "changeId" | "recordKey" | "operation" | "baseServerRevision" | "displayNameHint" | "changedAt" | "refusal"
  > &
    Partial<Pick<WaitingChange, "mutationIntent">>,
  payload: unknown,
): PendingSyncChangeDescription {
  const address = parseSyncRecordKey(change.recordKey);
  const { recordType = "", recordId = "" } = address ?? {};
  // A release that shares no such records any more may still have changes of them waiting.
  const label = (address && findSharedKind(address)?.record.label) ?? "Household item";
  const picked = nameOfRecord(payload) ?? nameOfFood(payload);
  const name = picked ?? collapseSpaces(change.displayNameHint ?? recordId);
  const action =
    change.operation === "delete"
      ? "Waiting to delete"
      : change.baseServerRevision > 0
        ? "Waiting to update"
        : "Waiting to add";
  const isNamed = name !== label && !(recordId === "household" && !picked);
  const fields = change.mutationIntent?.fields ?? [];
  const isTicked = fields.length > 0 && fields.every(({ path }) => path[0] === "checked");
  const what =
    change.operation === "delete" ? `${name} was deleted` : describeValue(recordType, label, picked, payload, isTicked);
  return {
    changeId: change.changeId,
    title: isNamed ? `${label}: ${name}` : label,
    summary: `${action}: ${what}.`,
    changedAt: change.changedAt,
    ...(change.refusal && { refusal: change.refusal.reason }),
  };
}

/** Changes of stock name their food by its id alone. */
function nameOfFood(payload: unknown): string | undefined {
  if (!isRecord(payload) || !isFilledText(payload.ingredientId)) return undefined;
  return findConnectedMilIngredientById(payload.ingredientId)?.ingredientName;
}

function describeValue(
  recordType: string,
  label: string,
  picked: string | undefined,
  payload: unknown,
  isTicked: boolean,
): string {
  if (Array.isArray(payload) && recordType === "shopping-list-order") {
    return `the shopping list contains ${payload.length} item${payload.length === 1 ? "" : "s"} in this order`;
  }
  if (!isRecord(payload)) return `${label} was changed`;
  const subject = picked ?? `This ${label.toLowerCase()}`;
  const { quantityDelta, unit, checked, stockedToPantry } = payload;
  if (recordType === "stock-transaction" && isFiniteNumber(quantityDelta)) {
    return `${subject} stock changed by ${quantityDelta > 0 ? "+" : ""}${formatAmount(quantityDelta, unit)}`;
  }
  const quantity = QUANTITIES.map((member) => payload[member]).find(isFiniteNumber);
  // Whoever ticks a row wants to read that, and not how much of it there is.
  if (quantity !== undefined && !isTicked) {
    return `${subject} quantity is ${formatAmount(quantity, UNITS.map((member) => payload[member]).find(isFilledText))}`;
  }
  if (recordType === "shopping-item" && isBoolean(checked)) {
    return `${subject} is ${checked ? "marked as bought" : "still to buy"}`;
  }
  if (recordType === "shopping-trip" && isBoolean(stockedToPantry)) {
    return `${subject} is ${stockedToPantry ? "already stocked to Pantry" : "ready to stock to Pantry"}`;
  }
  return `${picked ?? label} was changed`;
}

const QUANTITIES = ["quantity", "absoluteQuantity", "resultingQuantity", "buyQuantity", "neededQuantity"];
const UNITS = ["unit", "buyUnit", "neededUnit"];

function formatAmount(amount: number, unit: unknown): string {
  const text = amount.toLocaleString("en-US", { maximumFractionDigits: 3 });
  return isFilledText(unit) ? `${text} ${collapseSpaces(unit)}` : text;
}

function readPayload({ recordKey, operation }: WaitingChange, wanted: ReadonlySet<string>): unknown {
  const address = parseSyncRecordKey(recordKey);
  const kind = address && findSharedKind(address);
  const value = kind && operation === "upsert" ? readSharedValue(kind.store) : undefined;
  const row = value === undefined ? undefined : findRows(kind!.store, kind!.record, value, wanted).get(recordKey);
  return row === undefined ? undefined : toPayload(kind!.record, row);
}
