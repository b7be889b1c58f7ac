import { isFilledText, isRecord } from "./guards";
import { collapseSpaces } from "./text";

const NAMES = [
  "title",
  "name",
  "itemName",
  "productName",
  "ingredientName",
  "customName",
  "displayName",
  "shopName",
  "label",
  "description",
];
/** Where a record says so further inside. */
const WITHIN = ["facts", "driveReceiptReview"];
const LONGEST_NAME = 100;

/** What people call a record, whatever its kind. */
export function nameOfRecord(record: unknown): string | undefined {
  if (!isRecord(record)) return undefined;
  const name = NAMES.map((member) => record[member]).find(isFilledText);
  if (name) return collapseSpaces(name).slice(0, LONGEST_NAME);
  return WITHIN.map((member) => nameOfRecord(record[member])).find(isFilledText);
}
