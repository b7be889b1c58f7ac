/*
 * Reads an invoice whose product rows stand in fixed columns, and accepts a row's prices only when
 * its own sums agree. The text between the header and the printed total is cut at the product
 * codes. As a row's quantities stand before its code, they arrive at the end of the previous row's
 * cells and are handed on from row to row. acceptCells tries the possible cuts and
 * checkWholesaleMoneyCells does the arithmetic. Any doubt yields one issue for the whole receipt,
 * while refused rows stay listed without a price.
 */
import { withoutAbsent } from "../../base/recordFields";
import type { PairedLines } from "./pairProductLines";
import { collapse } from "./slipAmounts";
import type { TillSlipRecognitionLine } from "./slipTextRecords";

const COLUMN_ISSUE =
  "This receipt uses quantity, discount, tax and price columns. Some cells are missing or out of order. Check the affected item against the original photo; no uncertain price was assigned.";

/**
 * The words are separated by any whitespace, so a header broken over several lines is found too.
 */
const HEADER =
  /\bQTY\s+UNT\s*\/\s*PK\s+BARCODE\s+DESCRIPTION\s+DISC\s+SGL\s+INC\s+PK\s+INC\s+VAT\s+TOTAL\s+EXC\s+TOTAL\s+INC\b/i;
const TOTAL = /\btotal\b:?\s*(\d+(?:[.,]\d{3})*[.,]\d{2})(?!\S)/i;
/**
 * A code is 4 to 14 digits standing alone, followed by a letter or an asterisk. A number followed
 * by another number is taken for a cell.
 */
const CODE = /(?<!\S)(\d{4,14})\s+(?=[\p{L}*])/gu;
/**
 * Two decimals are required, after a point or a comma. Commas between thousands must stand in the
 * right places: "1,234.50" fits, "12,34.50" doesn't.
 */
const IS_MONEY = /^(?:\d{1,3}(?:,\d{3})+|\d+)[.,]\d{2}$/;
const LARGEST_CENTS = 10_000_000_000;

/** A wholesaler's invoice prints its rows in columns that check each other. Nothing for any other text. */
export function readWholesaleColumnLayout(text: string): (PairedLines & { readonly total?: number }) | undefined {
  const header = HEADER.exec(text);
  if (!header) return undefined;
  const after = text.slice(header.index + header[0].length);
  const printed = TOTAL.exec(after);
  const total = printed ? toMoneyCents(printed[1]!) : undefined;
  const body = after.slice(0, printed?.index);
  const codes = [...body.matchAll(CODE)];
  // A second header would mean more than one table in the text, so it counts as a doubt.
  let isDoubtful = total === undefined || HEADER.test(after) || codes.length === 0;
  let quantities: readonly string[] = cellsOf(body.slice(0, codes[0]?.index));
  if (!areQuantities(quantities)) {
    isDoubtful = true;
    quantities = [];
  }

  // The rows must be read in order, because each one sets the quantities for the next.
  const rows = codes.flatMap((code, at) => {
    const isLast = at === codes.length - 1;
    const words = cellsOf(body.slice(code.index + code[0].length, codes[at + 1]?.index));
    const moneyAt = words.findIndex((word) => IS_MONEY.test(word));
    const cells = moneyAt < 0 ? [] : words.slice(moneyAt);
    const description = collapse((moneyAt < 0 ? words : words.slice(0, moneyAt)).join(" ").replace(/^\*+/, ""));
    // Kept before quantities is overwritten below with those of the next row.
    const own = quantities;
    const accepted = acceptCells({ cells, own, description, isLast });
    if (!accepted || description.length < 4 || !/[a-z]/i.test(description)) isDoubtful = true;
    // After a refused row it is unknown which cells belonged to the next one, so that row starts
    // without quantities and gets the weaker check.
    quantities = accepted?.following ?? [];
    return description ? [{ code: code[1]!, description, own, cells, accepted }] : [];
  });
  if (rows.length === 0) isDoubtful = true;

  // A refused row makes the sum NaN, which never equals the total.
  const sum = rows.reduce((cents, { accepted }) => cents + (accepted?.totalInc ?? Number.NaN), 0);
  const isUncertain = rows.some(({ accepted }) => accepted?.isDisplaced || accepted?.isRounded);
  // A displaced or rounded reading rests on an assumption. It counts as proven only if nothing
  // else is doubtful and all rows add up to the printed total.
  const isUnproven = isUncertain && (isDoubtful || sum !== total);
  if (isUnproven) isDoubtful = true;
  const lines = rows.map(({ code, description, own, cells, accepted }, sourceOrder): TillSlipRecognitionLine => {
    // The count is given only for whole packs with both quantities present, not for goods priced
    // by the kilo, where the first number can be a weight.
    const isCounted =
      accepted && !accepted.isDisplaced && !IS_PER_KILO.test(description) && own.length === 2 && /^\d+$/.test(own[0]!);
    // When unproven, rounded rows lose their price. Displaced ones keep it, as their sums fit
    // exactly without the extra cell.
    const hasPrice = accepted && !(isUnproven && accepted.isRounded);
    return withoutAbsent<TillSlipRecognitionLine>({
      sourcePage: 1,
      sourceOrder,
      rawText: [...own, code, description, ...(accepted?.money ?? cells)].join(" "),
      description,
      productCode: code,
      kind: "product",
      lineTotal: hasPrice ? accepted.totalInc / 100 : undefined,
      packageCount: isCounted ? Number(own[0]) : undefined,
      unitPrice: isCounted ? accepted.packInc / 100 : undefined,
      confidence: "low",
    });
  });
  return { lines, issues: isDoubtful ? [COLUMN_ISSUE] : [], ...(total !== undefined && { total: total / 100 }) };
}

interface AcceptedCells {
  readonly money: readonly string[];
  /** The quantities of the next row, which stand before its code. */
  readonly following: readonly string[];
  readonly packInc: number;
  readonly totalInc: number;
  readonly isDisplaced: boolean;
  readonly isRounded: boolean;
}

interface Row {
  readonly cells: readonly string[];
  readonly own: readonly string[];
  readonly description: string;
  readonly isLast: boolean;
}

const IS_PER_KILO = /\bP\s*\/\s*KG\b/i;

/** The one way to read a row's cells that its sums allow. */
function acceptCells(row: Row): AcceptedCells | undefined {
  // The last row has no quantities after it. For the others, one or two trailing cells are tried
  // as those of the next row.
  const found = (row.isLast ? [0] : [1, 2]).flatMap((count) => {
    const following = count > 0 ? row.cells.slice(-count) : [];
    if (count > 0 && !areQuantities(following)) return [];
    const money = count > 0 ? row.cells.slice(0, -count) : row.cells;
    const fits = checkWholesaleMoneyCells(money, row, true);
    if (fits) return [{ ...fits, following, isDisplaced: false }];
    // With seven money cells, a whole amount such as "2.00" in second place may be a stray cell.
    // The row is checked again without it, and then without any rounding.
    if (count !== 1 || money.length !== 7 || !/^[1-9]\d*[.,]00$/.test(money[1]!)) return [];
    const displaced = checkWholesaleMoneyCells(money.toSpliced(1, 1), row, false);
    return displaced ? [{ ...displaced, following, isDisplaced: true }] : [];
  });
  // Two readings that both fit are as useless as none, since nothing tells which is right.
  return found.length === 1 ? found[0] : undefined;
}

function checkWholesaleMoneyCells(money: readonly string[], { own, description }: Row, allowsRounding: boolean) {
  const cents = money.map(toMoneyCents);
  if (cents.length !== 6 || cents.includes(undefined)) return undefined;
  // The order is that of the header. The first cell, the discount, must be a valid amount but
  // takes no part in the sums.
  const [, single, packInc, vat, exclusive, totalInc] = cents as [number, number, number, number, number, number];
  if (exclusive + vat !== totalInc) return undefined;
  const accepted = { money, packInc, totalInc, isRounded: false };
  // Without both quantities only the pack price can be checked, as a multiple of the single price.
  // Zero is handled apart because a remainder by zero is NaN.
  if (own.length !== 2) {
    const isMultiple = single === 0 ? packInc === 0 : packInc % single === 0;
    return isMultiple ? accepted : undefined;
  }
  const [quantity, perPack] = own.map(toQuantity) as [number, number];
  // For 2 packs of 6 at 1000 cents, the pack must cost 6000 and the row 12000.
  if (perPack * single !== packInc) return undefined;
  if (Math.round(quantity * packInc) === totalInc) return accepted;
  const isWeighed = IS_PER_KILO.test(description) && /[.,]\d{2}$/.test(own[0]!) && perPack === 1;
  // Counted in hundredths of a cent. A weight printed as 1.25 may be off by up to 0.005, and the
  // total by half a cent. At 8999 cents a kilo, a total of 11280 differs by 3125, and 6250 < 9099
  // is accepted; 11300 differs by 5125, and 10250 is refused.
  const difference = Math.abs(Math.round(100 * quantity) * packInc - 100 * totalInc);
  return allowsRounding && isWeighed && 2 * difference < packInc + 100 ? { ...accepted, isRounded: true } : undefined;
}

function cellsOf(text: string): readonly string[] {
  return text.split(/\s+/).filter(Boolean);
}

/** One or two amounts, of which the second is how many there are in a pack. */
function areQuantities(cells: readonly string[]): boolean {
  // Both must be above zero, and the second, the number in a pack, must be whole: "1,25 1" fits,
  // "1 1,25" doesn't.
  return (
    (cells.length === 1 || cells.length === 2) &&
    cells.every((cell) => /^\d+(?:[.,]\d{2})?$/.test(cell) && toQuantity(cell) > 0) &&
    (cells.length === 1 || Number.isInteger(toQuantity(cells[1]!)))
  );
}

const toQuantity = (cell: string) => Number(cell.replace(",", "."));

function toMoneyCents(cell: string): number | undefined {
  if (!IS_MONEY.test(cell)) return undefined;
  const cents = Number(cell.replace(/\D/g, ""));
  return cents <= LARGEST_CENTS ? cents : undefined;
}
