import { isFilledText, isOptional, isRecord, isText } from "../base/guards";
import { completeFields, type FieldReaders, optional } from "../base/recordFields";
import type { SavedShop } from "./shopRecords";

/** Whether a value is a shop. An odd address or picture doesn't count: a shop can do without. */
export function isSavedShop(value: unknown): value is SavedShop {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    value.id === value.id.trim() &&
    isFilledText(value.name) &&
    isOptional(value.createdAt, isFilledText) &&
    isOptional(value.updatedAt, isFilledText) &&
    isOptional(value.deliveryService, isRecord)
  );
}

export function withoutOddProperties(shop: SavedShop): SavedShop {
  return completeFields(shop, OPTIONAL);
}

const OPTIONAL: FieldReaders<SavedShop> = {
  address: optional(isText),
  phone: optional(isText),
  website: optional(isText),
  notes: optional(isText),
  // A picture from elsewhere would tell its server who looks at it.
  logoDataUrl: optional((value) => isText(value) && value.startsWith("data:image/")),
};
