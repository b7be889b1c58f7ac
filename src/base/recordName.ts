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
];
const LONGEST_NAME = 100;

/** What people call a record, whatever its kind. */
export function nameOfRecord(record: unknown): string | undefined {
  if (!isRecord(record)) return undefined;
  const name = NAMES.map((member) => record[member]).find(isFilledText);
  return name && collapseSpaces(name).slice(0, LONGEST_NAME);
}
