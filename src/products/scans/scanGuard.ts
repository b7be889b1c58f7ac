import {
  areDistinct,
  isFilledText,
  isFiniteNumber,
  isListOf,
  isMoment,
  isOneOf,
  isOptional,
  isPositiveNumber,
  isRecord,
  isText,
  type PlainRecord,
} from "../../base/guards";
import { readDetailsMembers } from "./detailsTextGuard";
import type {
  BarcodeLookupResult,
  NativeScan,
  PhotoReadingResult,
  ProductPhotoRole,
  ScanPhotoRole,
  SharedCaptureTask,
} from "./scanRecords";

const MOST_SCAN_PHOTOS = 12;
const LONGEST_TASK_TEXT = 80_000;

/** Whether a value is a scan. */
export function isNativeScan(value: unknown): value is NativeScan {
  return (
    isRecord(value) &&
    value.schemaVersion === 1 &&
    isFilledText(value.id) &&
    isOneOf(value.kind, ["product", "recipe", "receipt"]) &&
    Number.isSafeInteger(value.pageCount) &&
    (value.pageCount as number) >= 1 &&
    (value.pageCount as number) <= MOST_SCAN_PHOTOS &&
    isText(value.sourceDeviceId) &&
    isMoment(value.capturedAt) &&
    isMoment(value.updatedAt) &&
    isOptional(value.nativeScanMediaId, isFilledText) &&
    (value.captureTask === undefined || isSharedCaptureTask(value.captureTask, value))
  );
}

/** The id of the scan that carries a task. */
export function sharedCaptureRecordId(groupId: string): string {
  return `shared-capture:${groupId}`;
}

/**
 * Whether a phone had sent it with an earlier version, for anybody to make something of. Photos of a trip, which lie among
 * them, belong to that.
 */
export function isSentScan({ id, captureTask }: NativeScan): boolean {
  return !captureTask && !id.startsWith(SHARED_PAGE);
}

/** What the ids of a trip's photos begin with. */
export const SHARED_PAGE = "shopping-workflow-photo:";

function isSharedCaptureTask(value: unknown, { id, kind, pageCount }: PlainRecord): value is SharedCaptureTask {
  if (!isRecord(value) || value.version !== 1 || !isShortText(value.groupId)) return false;
  const { photoRoles, status, text, barcodeLookup } = value;
  const isCompleted = status === "completed" && isShortText(value.processingDeviceId) && isMoment(value.completedAt);
  return (
    id === sharedCaptureRecordId(value.groupId) &&
    (isCompleted || (status === "pending" && value.completedAt === undefined)) &&
    [value.pantryId, value.bookId, value.processingDeviceId].every((name) => isOptional(name, isShortText)) &&
    isOptional(value.currency, (currency): currency is string => isText(currency) && /^[A-Z]{3}$/i.test(currency)) &&
    isOptional(text, (typed): typed is string => isText(typed) && typed.length <= LONGEST_TASK_TEXT) &&
    isOptional(value.photoReading, isPhotoReadingResult) &&
    isListOf(photoRoles, isText) &&
    photoRoles.length === pageCount &&
    (kind === "product"
      ? isAllowedProductPhotoRoleSet(photoRoles) && isAboutOneProduct(text, barcodeLookup, photoRoles)
      : photoRoles.every((role) => role === "page") && barcodeLookup === undefined)
  );
}

const isShortText = (value: unknown): value is string => isFilledText(value) && value.length <= 200;

export const PRODUCT_PHOTO_ROLE_ORDER: readonly ProductPhotoRole[] = ["barcode", "front", "size", "date"];

/** Whether these photos can be of one product. Its size or date alone says nothing. */
export function isAllowedProductPhotoRoleSet(roles: readonly string[]): roles is readonly ScanPhotoRole[] {
  const inOrder = PRODUCT_PHOTO_ROLE_ORDER.filter((role) => roles.includes(role));
  return (
    areDistinct(roles) &&
    roles.every((role, at) => role === inOrder[at]) &&
    (roles.includes("barcode") || roles.includes("front"))
  );
}

function isAboutOneProduct(text: unknown, lookup: unknown, photoRoles: readonly string[]): boolean {
  const details = readDetailsMembers(text);
  if (details === "damaged") return false;
  if (lookup === undefined) return true;
  if (!isBarcodeLookupResult(lookup) || !photoRoles.includes("barcode")) return false;
  const { barcode } = details ?? {};
  return !isFilledText(barcode) || barcode.padStart(14, "0") === lookup.barcode.padStart(14, "0");
}

export function isBarcodeLookupResult(value: unknown): value is BarcodeLookupResult {
  if (!isRecord(value) || !isText(value.barcode) || !/^\d{8,14}$/.test(value.barcode)) return false;
  const { barcode, status, product } = value;
  if (status === "not-found") return product === undefined;
  return (
    status === "found" &&
    isRecord(product) &&
    product.gtin === barcode &&
    isTextUpTo(product.productName, 500) &&
    isTextUpTo(product.provider, 100) &&
    isTextUpTo(product.providerLabel, 200) &&
    isOptional(product.brand, (brand): brand is string => isTextUpTo(brand, 500)) &&
    isOptional(product.packageQuantity, isPositiveNumber) &&
    isOptional(product.packageUnit, (unit): unit is string => isTextUpTo(unit, 50))
  );
}

export function isPhotoReadingResult(value: unknown): value is PhotoReadingResult {
  if (!isRecord(value) || !isShortText(value.photosId) || !isListOf(value.doubts, isText)) return false;
  const { size, price, inventoryClass } = value;
  return (
    [value.name, value.brand, value.ingredientId, value.barcode].every((text) => isOptional(text, isText)) &&
    isOptional(inventoryClass, isText) &&
    (size === undefined || (isRecord(size) && isPositiveNumber(size.quantity) && isOneOf(size.unit, BASE_UNITS))) &&
    (price === undefined || (isRecord(price) && isFiniteNumber(price.total)))
  );
}

const BASE_UNITS = ["g", "ml", "each"];

const isTextUpTo = (value: unknown, longest: number): value is string => isFilledText(value) && value.length <= longest;
