/*
 * Decides whether an unknown value, such as a stored row or a record shared by the household, can
 * be taken as a purchase target revision. The exported guard checks the plain members itself and
 * hands source, facts and entry to checks of their own, which share the same few limits on texts,
 * times and whole numbers. Nothing is repaired or filled in: one member that doesn't fit refuses
 * the whole record.
 */
import {
  isFilledText,
  isFiniteNumber,
  isListOf,
  isMoment,
  isOneOf,
  isPositiveNumber,
  isRecord,
  isText,
} from "../../base/guards";
import type { PurchaseTargetPackage, PurchaseTargetRevision } from "./purchaseTargetRecords";

export const INVENTORY_CLASSES = ["food", "kitchen-consumable", "other"] as const;
const ACTIONS = ["stock-target", "undo-target"] as const;
const MOST_LINES = 2048;
/**
 * Each package becomes a row for the replay, so this also bounds how many rows one purchase can
 * bring.
 */
const MOST_PACKAGES = 2048;

export function isPurchaseTargetRevision(value: unknown): value is PurchaseTargetRevision {
  return (
    isRecord(value) &&
    value.version === 1 &&
    isOneOf(value.action, ACTIONS) &&
    isShortText(value.id) &&
    isShortText(value.originDeviceId) &&
    isOrder(value.localOrder) &&
    isAbsentOr(value.canonicalOrder, isOrder) &&
    isTime(value.requestedAt) &&
    isAbsentOr(value.observesRevisionId, isId) &&
    isSource(value.source) &&
    isFacts(value.facts) &&
    isAbsentOr(value.entry, isEntry) &&
    isAbsentOr(value.heldByCard, isFiniteNumber) &&
    isAbsentOr(value.unproven, isText)
  );
}

function isSource(value: unknown): boolean {
  return (
    isRecord(value) &&
    [value.tripId, value.purchaseOperationId, value.itemId, value.captureId].every(isId) &&
    isIndex(value.lineIndex) &&
    isIndex(value.printedLineIndex) &&
    isAbsentOr(value.captureGroupId, isId) &&
    isAbsentOr(value.imageDigest, isId)
  );
}

/**
 * Food must name its ingredient, since the rows for the replay take that id without looking again.
 */
function isFacts(value: unknown): boolean {
  if (!isRecord(value) || !isOneOf(value.inventoryClass, INVENTORY_CLASSES)) return false;
  const { quantity, unit, packages, price } = value;
  const isPlaced =
    value.inventoryClass === "food"
      ? isShortText(value.pantryId) && isShortText(value.ingredientId)
      : isShortText(value.supplyId);
  // Ordinals must run 1, 2, 3 without a gap: they are part of the lot's key, so two alike would
  // fall into one row. An empty list is fine and stands for one package with the whole quantity.
  return (
    isPlaced &&
    isShortText(value.itemName, 1000) &&
    isPositiveNumber(quantity) &&
    isShortText(unit, 40) &&
    isListOf(packages, isPackage) &&
    packages.length <= MOST_PACKAGES &&
    packages.every((one, at) => one.ordinal === at + 1 && one.unit === unit) &&
    (packages.length === 0 || isSumOf(packages, quantity)) &&
    isAbsentOr(price, isPrice)
  );
}

/**
 * Leaves room for rounding: 0.000001 up to a quantity of 1000, and a billionth of it beyond, so
 * 0.002 for 2,000,000.
 */
function isSumOf(packages: readonly PurchaseTargetPackage[], quantity: number): boolean {
  const sum = packages.reduce((total, one) => total + one.quantity, 0);
  return Math.abs(sum - quantity) <= Math.max(0.000001, 0.000000001 * quantity);
}

/**
 * Ordinal and unit are left to the check of the facts, which knows the package's place and the
 * common unit. Dates need only be short texts here; the rows drop those that are no calendar
 * dates.
 */
function isPackage(value: unknown): value is PurchaseTargetPackage {
  return (
    isRecord(value) &&
    isPositiveNumber(value.quantity) &&
    [value.productId, value.profileId].every((id) => isAbsentOr(id, isId)) &&
    isAbsentOr(value.productName, (name) => isShortText(name, 1000)) &&
    [value.bestBeforeDate, value.expiryDate, value.sellByDate, value.packagedDate].every((date) =>
      isAbsentOr(date, isId),
    )
  );
}

function isPrice(value: unknown): boolean {
  return (
    isRecord(value) &&
    Number.isSafeInteger(value.lineTotalMinor) &&
    Number(value.lineTotalMinor) >= 0 &&
    /^[A-Z]{3}$/.test(String(value.currency)) &&
    isTime(value.purchaseDateTime)
  );
}

function isEntry(value: unknown): boolean {
  if (!isRecord(value) || !isOrder(value.packageCount)) return false;
  const isCount = (count: unknown) =>
    isRecord(count) && isPositiveNumber(count.amountPerPackage) && isOneOf(count.size, ["small", "medium", "large"]);
  const isGroup = (group: unknown) => isRecord(group) && isOrder(group.packageCount);
  return (
    isAbsentOr(value.count, isCount) &&
    isAbsentOr(value.dateGroups, (groups) => Array.isArray(groups) && groups.every(isGroup))
  );
}

function isShortText(value: unknown, longest = 200): value is string {
  return isFilledText(value) && value.length <= longest && !value.startsWith("data:");
}

const isId = (value: unknown) => isShortText(value);

function isTime(value: unknown): boolean {
  return isShortText(value, 80) && isMoment(value);
}

/**
 * Null doesn't count as absent: it goes to the member's own check.
 */
function isAbsentOr(value: unknown, isMember: (member: unknown) => boolean): boolean {
  return value === undefined || isMember(value);
}

function isOrder(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 1;
}

function isIndex(value: unknown): boolean {
  return Number.isSafeInteger(value) && Number(value) >= 0 && Number(value) <= MOST_LINES;
}
