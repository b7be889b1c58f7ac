import { toPlainWords } from "../../base/text";
import type { ParsedIngredient } from "../parsedRecords";

/** The rows without those that say the same as an earlier one. */
export function dedupeParsedIngredients<Row extends ParsedIngredient>(rows: readonly Row[]): Row[] {
  return keepFirstOfKey(rows, ({ component = "", quantity, unit, name, notes }) =>
    [component, unit, name, notes].map(textKey).concat(String(quantity)).join("|"),
  );
}

/** The texts without empty ones and those that say the same as an earlier one. */
export function dedupeTextsByComparisonKey(texts: readonly string[]): string[] {
  return keepFirstOfKey(
    texts.filter((text) => text.trim() !== ""),
    textKey,
  );
}

/** Texts in other alphabets have no comparison key; they are compared as they stand. */
function textKey(text: string): string {
  return toPlainWords(text) || text.trim();
}

function keepFirstOfKey<Item>(items: readonly Item[], keyOf: (item: Item) => string): Item[] {
  const seen = new Set<string>();
  return items.filter((item) => {
    const key = keyOf(item);
    return !seen.has(key) && seen.add(key);
  });
}
