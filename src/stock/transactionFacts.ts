import { isFilledText, isRecord } from "../base/guards";
import { canonicalJsonSha256 } from "../base/hash";
import { stringifyCanonicalJson } from "../base/json";
import { compareCodeUnits } from "../base/order";

/** The members that state what happened. Everything else may differ between two copies of one transaction. */
const FACTS = [
  "transactionId",
  "idempotencyKey",
  "schemaVersion",
  "purchaseLineId",
  "purchaseCohortId",
  "ingredientId",
  "kind",
  "quantityDelta",
  "unit",
  "absoluteQuantity",
  "sourceId",
  "bestBeforeDate",
  "sellByDate",
  "expiryDate",
  "packagedDate",
  "dateConfidence",
  "dateOcrText",
  "productName",
  "productAllocations",
  "productAbsoluteQuantity",
  "openedLotIds",
  "reverseTransactionIds",
  "receiptTargetContextVersion",
  "receiptTargetAnchor",
  "receiptTargetSourceRecords",
] as const;

/** The facts of a transaction, its lists in an order that doesn't depend on their writer. Other values pass unchanged. */
export function canonicalStockTransactionFacts(value: unknown): unknown {
  if (!isRecord(value)) return value;
  const present = FACTS.filter((name) => value[name] !== undefined);
  return Object.fromEntries(present.map((name) => [name, sortIfList(value[name])]));
}

export function fingerprintStockTransaction(value: unknown): string {
  return canonicalJsonSha256(canonicalStockTransactionFacts(value));
}

/** Whether two values are copies of one transaction. */
export function isSameStockTransaction(a: unknown, b: unknown): boolean {
  return (
    isRecord(a) &&
    isRecord(b) &&
    isFilledText(a.idempotencyKey) &&
    a.idempotencyKey === b.idempotencyKey &&
    isSameCanonicalJson(canonicalStockTransactionFacts(a), canonicalStockTransactionFacts(b))
  );
}

export function isSameCanonicalJson(a: unknown, b: unknown): boolean {
  return (stringifyCanonicalJson(a) ?? "null") === (stringifyCanonicalJson(b) ?? "null");
}

/** A record without what only says who wrote it, and when. */
export function stripRecordingMetadata(value: unknown): unknown {
  if (!isRecord(value)) return value;
  const { recordedAt: _time, originDeviceId: _device, sharedTripFence: _fence, ...rest } = value;
  return rest;
}

function sortIfList(value: unknown): unknown {
  if (!Array.isArray(value)) return value;
  return value
    .map((member) => ({ member, text: stringifyCanonicalJson(member) ?? "null" }))
    .sort((a, b) => compareCodeUnits(a.text, b.text))
    .map(({ member }) => member);
}
