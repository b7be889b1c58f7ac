/*
 * Checks the reference spreadsheet by parsing the text back into cells, so that quoting is tested
 * by its effect and not by its exact form. The column positions used here follow the order of the
 * exported header.
 */
import { expect, test } from "vitest";
import { findConnectedMilIngredientById } from "../identity/lookup";
import { buildMilReferenceCsv } from "./referenceSpreadsheet";

/** The cells of every line, read as spreadsheet programs do. */
function readCsv(text: string): string[][] {
  const rows: string[][] = [[]];
  // The quoted form is tried first, so commas and line breaks inside quotes stay in their cell.
  for (const [, cell = "", end] of text.matchAll(/("(?:[^"]|"")*"|[^",\r\n]*)(,|\r\n)/g)) {
    rows.at(-1)!.push(cell.startsWith('"') ? cell.slice(1, -1).replaceAll('""', '"') : cell);
    if (end !== ",") rows.push([]);
  }
  // The text ends with a line break, which opens one last empty row that is dropped here.
  return rows.slice(0, -1);
}

test("every ingredient is one row with all columns", () => {
  const text = buildMilReferenceCsv();
  expect(text.startsWith("\uFEFFingredientId,ingredientName,category,subcategory,liquidStatus,")).toBe(true);
  const rows = readCsv(text);
  expect(rows.filter((row) => row.length !== 33)).toEqual([]);
  const row = (id: string) => rows.find((cells) => cells[0] === id)!;
  expect(row("ING-000001").slice(0, 11)).toEqual([
    "ING-000001",
    "00 Flour",
    "Baking & Bakery",
    "Flours & Starches",
    "NON_LIQUID",
    "gram",
    "gram",
    "packet",
    "500",
    "gram",
    "true",
  ]);
  expect([row("ING-000332")[4], row("ING-000459")[4]]).toEqual(["LIQUID", "NON_LIQUID"]);
  // Without ingredients only the header is left; the second part is the empty text after its line
  // break.
  expect(buildMilReferenceCsv([]).split("\r\n")).toHaveLength(2);
});

test.each([
  ["@a,b", "'@a,b"],
  ["=SUM(A1)", "'=SUM(A1)"],
  ["  +1", "'  +1"],
  ["－1", "'－1"],
  ["\tx", "'\tx"],
  ["\nx", "'\nx"],
  ["10-Minute Rice", "10-Minute Rice"],
  ['a "b"; c', 'a "b"; c'],
  [undefined, ""],
])("the note %j reads %j in a spreadsheet", (notes, cell) => {
  // The negative size shows that a number keeps its minus sign without the apostrophe that a text
  // such as "－1" gets.
  const flour = { ...findConnectedMilIngredientById("ING-000001")!, notes, shoppingPackageSize: -0.5 };
  const cells = readCsv(buildMilReferenceCsv([flour]))[1]!;
  expect([cells[15], cells[8], cells.length]).toEqual([cell, "-0.5", 33]);
});
