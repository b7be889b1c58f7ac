import { isFilledText, isFiniteNumber, isMoment, isRecord, membersOf, type PlainRecord } from "../../base/guards";
import { stableHashId } from "../../base/hash";
import { stringifyCanonicalJson } from "../../base/json";
import { roundTo } from "../../base/numbers";
import { compareCodeUnits } from "../../base/order";
import { normalizePackageQuantity } from "../../catalogue/units/packageQuantity";
import type { HouseholdSupplyCard } from "../../shopping/supplyCards";
import { listOf } from "./earlierRecords";

// A supply card holds one amount. Earlier versions wrote purchases into it, at first without a note of how much each was.

/** How much of a purchase the amount on its card holds already, or why nobody can say that any more. */
export type HeldAmount = { readonly held: number } | { readonly reason: string };

/** A line of an earlier trip that went straight into a supply card. */
export interface StockedSupply {
  readonly tripId: string;
  readonly itemId: string;
  readonly operationId: string;
  readonly item: PlainRecord;
  /** What the card held before and after, where the line's task has noted it. */
  readonly undo: PlainRecord | undefined;
}

export const supplyOperationIdOf = (purchaseOperationId: string, lineIndex: number) =>
  stableHashId("supply-operation", [purchaseOperationId, lineIndex]);

interface Amount {
  readonly quantity: number;
  readonly unit: string;
}

/** Nothing of something has its unit, too. */
export function readAmount(quantity: unknown, unit: unknown): Amount | undefined {
  if (quantity !== 0) return normalizePackageQuantity(quantity, unit);
  const one = normalizePackageQuantity(1, unit);
  return one && { quantity: 0, unit: one.unit };
}

const DAMAGED = "The saved household purchase journal is invalid.";

/** What the card's own journal says of each purchase; nothing without one. */
function readJournal(card: PlainRecord): ReadonlyMap<string, number> | "damaged" | undefined {
  const { receiptStockJournal: journal } = card;
  if (journal === undefined) return undefined;
  if (!isRecord(journal) || journal.schemaVersion !== 1 || !isRecord(journal.baseline)) return "damaged";
  if (!Array.isArray(journal.events) || !journal.events.every(isWholeEvent)) return "damaged";
  const targets = journal.events.filter(({ kind }) => kind === "receipt-target").sort(compareEvents);
  return new Map(targets.map(({ operationId, targetAmount }) => [String(operationId), Number(targetAmount)]));
}

function isWholeEvent(event: unknown): event is PlainRecord {
  if (!isRecord(event)) return false;
  const { eventId, localOrder: _local, canonicalOrder: _canonical, ...facts } = event;
  const isTarget = isFilledText(facts.operationId) && isFiniteNumber(facts.targetAmount) && facts.targetAmount >= 0;
  return (
    (facts.kind === "manual-count" || (facts.kind === "receipt-target" && isTarget)) &&
    eventId === stableHashId("supply-event", [stringifyCanonicalJson(facts)])
  );
}

/** What was bought before there were journals comes first, then what the household has ordered. */
function compareEvents(a: PlainRecord, b: PlainRecord): number {
  const placeOf = ({ revisionId, canonicalOrder, localOrder }: PlainRecord) => [
    Number(!String(revisionId).startsWith("legacy-supply-source:")),
    Number(canonicalOrder === undefined),
    Number(canonicalOrder ?? localOrder),
    Number(localOrder),
  ];
  const [first, second] = [placeOf(a), placeOf(b)];
  const at = first.findIndex((place, index) => place !== second[index]);
  return at < 0 ? compareCodeUnits(String(a.eventId), String(b.eventId)) : first[at]! - second[at]!;
}

/**
 * How much of each line the card's amount holds. Without a journal the amount leads from the newest back to the oldest, as
 * long as nobody has changed it meanwhile.
 */
export function findHeldAmounts(
  card: HouseholdSupplyCard | undefined,
  lines: readonly StockedSupply[],
): ReadonlyMap<string, HeldAmount> {
  const answers = new Map<string, HeldAmount>();
  const journal = card && readJournal(card as unknown as PlainRecord);
  let now = card && startOf(card as unknown as PlainRecord);
  let refusal = card ? undefined : "The old supply purchase source is still being received.";
  const timeOf = ({ item }: StockedSupply) => String(item.automaticStockedAt ?? "");
  for (const line of lines.toSorted((a, b) => compareCodeUnits(timeOf(b), timeOf(a)))) {
    if (journal === "damaged") {
      answers.set(line.operationId, { reason: DAMAGED });
      continue;
    }
    const noted = journal?.get(line.operationId);
    if (noted !== undefined) {
      answers.set(line.operationId, { held: noted });
      continue;
    }
    const proof: Proof | string = refusal ?? prove(card as unknown as PlainRecord, now!, line);
    if (typeof proof === "string") {
      refusal = proof;
      answers.set(line.operationId, { reason: proof });
    } else {
      now = proof.before;
      answers.set(line.operationId, { held: proof.held });
    }
  }
  return answers;
}

/** What the card had at one moment of its past. */
interface Past {
  readonly amount: unknown;
  readonly unit: unknown;
  /** When the card was saved; absent once the amount is worked out. */
  readonly savedAt?: unknown;
}

interface Proof {
  readonly held: number;
  readonly before: Past;
}

function startOf({ receiptStockJournal, lastRecordedAmount, lastRecordedUnit, updatedAt }: PlainRecord): Past {
  const { baseline } = membersOf(receiptStockJournal);
  return isRecord(baseline)
    ? { amount: baseline.amount, unit: baseline.unit }
    : { amount: lastRecordedAmount, unit: lastRecordedUnit, savedAt: updatedAt };
}

function prove(card: PlainRecord, now: Past, { tripId, itemId, item, undo }: StockedSupply): Proof | string {
  const references = Array.isArray(card.purchaseHistoryReferences) ? card.purchaseHistoryReferences : [];
  if (undo && undo.householdSupplyId !== card.id) return "The old supply purchase source is still being received.";
  if (!references.includes(`${tripId}:${itemId}`) && !references.includes(tripId)) {
    return "The exact old supply purchase reference is unavailable.";
  }
  const stockedAt = item.automaticStockedAt;
  if (!isMoment(stockedAt)) return "The original supply Stock confirmation is unavailable.";
  const after = undo ? readAmount(undo.afterAmount, undo.unit) : readAmount(now.amount, now.unit);
  const before = undo && readAmount(undo.beforeAmount ?? 0, undo.beforeUnit ?? undo.unit);
  const bought = undo
    ? after &&
      before &&
      after.unit === before.unit && { ...after, quantity: roundTo(after.quantity - before.quantity, 6) }
    : readAmount(item.buyQuantity, item.unit);
  if (!bought || !(bought.quantity > 0) || !after) return "The original supply amount is unavailable.";
  if (after.unit !== bought.unit || after.quantity < bought.quantity) {
    return "The old supply contribution cannot be separated safely.";
  }
  if (undo && undo.afterUpdatedAt !== stockedAt) {
    return "The exact original household purchase and saved stock stamp are required.";
  }
  const known = readAmount(now.amount, now.unit);
  if (known?.quantity !== after.quantity || known.unit !== after.unit) {
    return now.savedAt === undefined
      ? "The saved legacy household baseline changed; its original contribution cannot be isolated."
      : "The household card changed after its original purchase was saved.";
  }
  if (now.savedAt !== undefined && (now.savedAt !== stockedAt || now.unit !== bought.unit)) {
    return "The household card changed after its original purchase was saved.";
  }
  return {
    held: bought.quantity,
    before: { amount: roundTo(after.quantity - bought.quantity, 6), unit: after.unit },
  };
}

/** Something bought that has no card yet gets one. */
export function createSupplyCard(
  { supplyId, itemName, inventoryClass }: PlainRecord,
  time: string,
): HouseholdSupplyCard {
  const isOther = inventoryClass === "other";
  return {
    schemaVersion: 1,
    id: String(supplyId),
    inventoryDomain: isOther ? "other" : "kitchen-consumable",
    name: String(itemName),
    category: isOther ? "Other Household Items" : "Kitchen Consumables",
    subCategory: "",
    preferredBuyQuantity: 1,
    storageLocation: "other",
    notes: "Added from a shopping receipt.",
    createdAt: time,
    updatedAt: time,
  };
}

export const supplyUndoOf = (task: PlainRecord | undefined, itemId: string): PlainRecord | undefined => {
  const { supplyUndo } = listOf(task?.items).find(({ id }) => id === itemId) ?? {};
  return isRecord(supplyUndo) ? supplyUndo : undefined;
};
