import { sumOf } from "../../../base/numbers";
import type { ShoppingTrip } from "../../../shopping/tripRecords";
import { addUpLines, findItemPlace, findMissingLabel, isBoughtLine, readLineAmount, readLinePrice } from "../slipLine";
import type { ReviewedSlip, SlipRow } from "./slipRecords";

/** What a slip is checked against. */
export interface SlipTask {
  readonly trip: ShoppingTrip;
  /** The trip isn't saved before its slip is confirmed. What a shop weighs may be asked for after that. */
  readonly purchase?: { readonly weighed: readonly number[] } | undefined;
}

export interface SlipProblem {
  readonly text: string;
  /** The row that has it, and what it lacks without its name. */
  readonly rowId?: string;
  readonly hint?: string;
  /** An item that no row stands for. It may not have been bought. */
  readonly missingItem?: number;
}

export interface SlipCheck {
  readonly problems: readonly SlipProblem[];
  /** The rows that count, with what was paid for them. */
  readonly pricedRows: number;
  readonly sum: number;
  readonly matchedItems: number;
  /** The items whose amount is asked for later. */
  readonly waitingItems: readonly number[];
  readonly foods: number;
  readonly labelledFoods: number;
  readonly canConfirm: boolean;
}

/** All that stands between a slip and its trip. `keptItems` are the items that stay on the receipt without a row. */
export function checkSlip(
  { lines }: Pick<ReviewedSlip, "lines">,
  { trip, purchase }: SlipTask,
  keptItems: readonly number[] = [],
): SlipCheck {
  const { items } = trip;
  const bought = lines.filter(isBoughtLine);
  const foodRows = bought.filter(mayBeFood);
  const rowsByItem = new Map<number, SlipRow[]>();
  for (const row of foodRows) {
    const at = findItemPlace(row);
    if (at !== undefined && items[at]) rowsByItem.set(at, [...(rowsByItem.get(at) ?? []), row]);
  }
  const waitingItems = (purchase?.weighed ?? []).filter((at) => canWait(rowsByItem.get(at) ?? []));
  const priced = bought.flatMap((row) => {
    const price = readLinePrice(row);
    return price === undefined ? [] : [{ row, price }];
  });
  const problems: SlipProblem[] = [];
  const report = (row: SlipRow, hint: string, name = row.description) =>
    problems.push({ rowId: row.id, hint, text: `${name}: ${hint}` });

  const blank = bought.filter(({ description }) => description.trim() === "");
  for (const [at, row] of blank.entries()) {
    const hint = "choose or enter a product description, or clear its Include checkbox.";
    report(row, hint, `Receipt product ${at + 1}`);
  }
  for (const row of bought) {
    if (readLinePrice(row) !== undefined) continue;
    report(row, "enter a valid line total and same-line discount, or clear its Include checkbox.");
  }
  for (const row of bought) {
    if (row.purchaseClass === "ignore" || isAmountEnough(row, waitingItems)) continue;
    report(row, "enter a complete quantity and unit or package amount, or clear its Include checkbox.");
  }
  for (const { row } of priced) {
    if (!row.purchaseClass) report(row, "choose Food Ingredient or Receipt only.");
  }
  for (const [at, rows] of rowsByItem) {
    // Each of these has its own sentence above.
    if (waitingItems.includes(at) || rows.some((row) => readLineAmount(row) === "incomplete")) continue;
    const { itemName, buyQuantity = 0, unit = "", ingredientId, purchaseCost, capture } = items[at]!;
    const id = ingredientId ?? purchaseCost?.ingredientId ?? capture?.matchedIngredientId;
    const added = addUpLines(rows, { quantity: buyQuantity, unit }, { id, name: itemName });
    if (typeof added === "string") report(rows[0]!, added, itemName);
  }
  const foods = bought.filter(({ purchaseClass }) => purchaseClass === "food");
  const unlabelled = foods.filter(findMissingLabel);
  for (const row of unlabelled) {
    if (readLinePrice(row) !== undefined) report(row, findMissingLabel(row)!.slice(2));
  }
  const matched = new Set(priced.flatMap(({ row }) => findItemPlace(row) ?? []));
  for (const [at, { itemName, inventoryClass }] of items.entries()) {
    if (matched.has(at) || keptItems.includes(at) || (inventoryClass && inventoryClass !== "food")) continue;
    const otherwise = purchase
      ? "close this review and uncheck it if it was not bought."
      : "keep it on the receipt only if it was not bought.";
    const text = `${itemName}: match this bought item to a receipt product, or ${otherwise}`;
    problems.push(purchase ? { text } : { text, missingItem: at });
  }
  return {
    problems,
    pricedRows: priced.length,
    sum: sumOf(priced.map(({ price }) => price)),
    matchedItems: [...matched].filter((at) => items[at]).length,
    waitingItems,
    foods: foods.length,
    labelledFoods: foods.length - unlabelled.length,
    canConfirm: priced.length > 0 && problems.length === 0,
  };
}

const mayBeFood = ({ purchaseClass = "food" }: SlipRow) => purchaseClass === "food";

/** Either nobody has said yet how much it is, or one row says only half of it. */
function canWait(rows: readonly SlipRow[]): boolean {
  const amounts = rows.map(readLineAmount);
  if (amounts.length === 1) return typeof amounts[0] !== "object";
  return amounts.length > 0 && amounts.every((amount) => amount === undefined);
}

/** What is on the list has an amount from there. */
function isAmountEnough(row: SlipRow, waitingItems: readonly number[]): boolean {
  const amount = readLineAmount(row);
  if (typeof amount === "object") return true;
  const at = findItemPlace(row);
  if (amount === "incomplete") return at !== undefined && waitingItems.includes(at);
  return row.matchTarget !== "extra";
}
