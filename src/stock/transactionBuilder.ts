import { validCalendarDate } from "../base/calendarDate";
import { stableHashId } from "../base/hash";
import { createPrefixedId } from "../base/ids";
import { roundTo } from "../base/numbers";
import { roundStockQuantity } from "./lots";
import type { StockTransaction } from "./transactionRecord";

/** A pantry item as far as its stock goes. */
export interface StockedQuantity {
  readonly id: string;
  readonly quantity: number;
  readonly unit: string;
}

/** What is printed on a package, as far as somebody read it. */
export type PackageDetails = Pick<
  StockTransaction,
  "bestBeforeDate" | "sellByDate" | "expiryDate" | "packagedDate" | "dateConfidence" | "dateOcrText" | "productName"
>;

type Given =
  | "ingredientId"
  | "kind"
  | "quantityDelta"
  | "unit"
  | "previousQuantity"
  | "resultingQuantity"
  | "originDeviceId"
  | "occurredAt"
  | "recordedAt";
type Details = (typeof DETAILS)[number];

const DETAILS = [
  "productAllocations",
  "productAbsoluteQuantity",
  "openedLotIds",
  "reverseTransactionIds",
  "purchaseLineId",
  "purchaseCohortId",
  "localOrder",
] as const;

export interface StockTransactionRequest
  extends Pick<StockTransaction, Given | "sourceId" | "note" | Details>,
    PackageDetails {
  /** Stock that the ledger had never seen. */
  readonly opening?: boolean;
  /** Makes a version 2 transaction even without its members. */
  readonly forceProductStockVersion?: boolean;
}

const LONGEST_DATE_TEXT = 500;
const LONGEST_PRODUCT_NAME = 200;

/** A new transaction of the ledger, with its identity and its amounts rounded. */
export function buildStockTransaction(
  request: StockTransactionRequest,
  createId: (prefix: string) => string = createPrefixedId,
): StockTransaction {
  const { ingredientId, kind, sourceId, purchaseLineId } = request;
  const causeKey = request.opening
    ? openingKey(ingredientId)
    : stockChangeKey(kind, sourceId, ingredientId, purchaseLineId);
  const transactionId = causeKey ? identifyCause(request, causeKey) : createId("stock-transaction");
  const resultingQuantity = roundStockQuantity(request.resultingQuantity);
  const details = pickPresent(request, DETAILS);
  const isCount = kind === "manual-set" && !request.productAbsoluteQuantity;
  return {
    schemaVersion: request.forceProductStockVersion || Object.keys(details).length > 0 ? 2 : 1,
    transactionId,
    idempotencyKey: causeKey ?? transactionId,
    ingredientId,
    kind,
    quantityDelta: roundTo(request.quantityDelta, 6),
    ...(isCount && { absoluteQuantity: resultingQuantity }),
    unit: request.unit,
    previousQuantity: roundStockQuantity(request.previousQuantity),
    resultingQuantity,
    ...(sourceId && { sourceId }),
    ...(request.note && { note: request.note }),
    ...packageDetails(request),
    originDeviceId: request.originDeviceId,
    occurredAt: request.occurredAt,
    recordedAt: request.recordedAt,
    ...details,
  };
}

/** Every device that records the same cause makes the same transaction, so that others can refer to it. */
function identifyCause(
  { kind, sourceId, ingredientId, purchaseLineId }: StockTransactionRequest,
  causeKey: string,
): string {
  if (kind !== "purchase" || !sourceId) return stableHashId("stock-transaction", causeKey);
  return stableHashId("stock-purchase", ["purchase", sourceId, ...(purchaseLineId ? [] : [ingredientId])]);
}

/** Stock that the ledger had never seen. */
export function openingBalance({ id, quantity, unit }: StockedQuantity, note: string) {
  return {
    opening: true,
    ingredientId: id,
    kind: "opening-balance",
    quantityDelta: quantity,
    previousQuantity: 0,
    resultingQuantity: quantity,
    unit,
    note,
  } as const;
}

function openingKey(ingredientId: string): string {
  return `opening:${ingredientId}`;
}

/**
 * What makes one cause change one ingredient's stock at most once; undefined for a change without a cause. A package of a
 * purchase comes into the stock once, whatever the ingredient.
 */
export function stockChangeKey(
  kind: string,
  sourceId: string | undefined,
  ingredientId: string,
  purchaseLineId?: string,
): string | undefined {
  if (!sourceId) return undefined;
  return purchaseLineId ? `${kind}:${sourceId}` : `${kind}:${sourceId}:${ingredientId}`;
}

function packageDetails(details: PackageDetails): PackageDetails {
  const texts = {
    bestBeforeDate: validCalendarDate(details.bestBeforeDate),
    sellByDate: validCalendarDate(details.sellByDate),
    expiryDate: validCalendarDate(details.expiryDate),
    packagedDate: validCalendarDate(details.packagedDate),
    dateConfidence: details.dateConfidence,
    dateOcrText: details.dateOcrText?.trim().slice(0, LONGEST_DATE_TEXT),
    productName: details.productName?.trim().slice(0, LONGEST_PRODUCT_NAME),
  };
  return Object.fromEntries(Object.entries(texts).filter(([, text]) => text));
}

function pickPresent<T extends object, Name extends keyof T>(
  record: T,
  names: readonly Name[],
): Partial<Pick<T, Name>> {
  const present = names.filter((name) => record[name] !== undefined);
  return Object.fromEntries(present.map((name) => [name, record[name]])) as Partial<Pick<T, Name>>;
}
