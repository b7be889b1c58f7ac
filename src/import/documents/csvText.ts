import { splitCsvLines } from "../../base/csv";

/** What the columns of a recipe's table are called */
const COLUMN =
  /^(?:amounts?|description|directions|food|ingredients?|instructions?|items?|measure(?:ment)?s?|method|names?|notes?|no\.?|number|preparation|products?|qty|quantit(?:y|ies)|steps?|types?|units?|weight)(?: ?\(.*\))?$/i;
const ONLY_AMOUNT =
  /^[\d¼½¾⅓⅔⅛][\d.,/ ¼½¾⅓⅔⅛-]*(?:cups?|g|grams?|kg|l|lbs?|lit(?:er|re)s?|ml|oz|tbsp|tsp|(?:tea|table)spoons?)?\.?$/i;

/** The text of a table: each row is a line, and its head is none. */
export function readCsvText(written: string): string {
  const { lines, isOpen } = splitCsvLines(written);
  if (isOpen) return written;
  const [head = []] = lines;
  const isHead = head.some((cell) => cell !== "") && head.every((cell) => cell === "" || COLUMN.test(cell));
  // A text whose commas part no cells keeps them.
  const isTable = isHead || lines.some((cells) => cells.some((cell) => cells.length > 1 && ONLY_AMOUNT.test(cell)));
  return lines
    .slice(isHead ? 1 : 0)
    .map((cells) => cells.filter((cell) => cell !== "").join(isTable ? " " : ", "))
    .join("\n");
}
