import { expect, test } from "vitest";
import { parseCsvText } from "../base/csv";
import type { LinkTesterReport, LinkTesterResult } from "./linkReport";
import { buildLinkTestCsv, buildLinkTestMarkdown } from "./linkReportFiles";

const line = (name: string) => ({
  originalIngredientLine: `2 ${name}`,
  parsedQuantity: 2,
  parsedUnit: "",
  parsedIngredientName: name,
  parsedNotes: "ripe",
  pantryMatchStatus: "no match",
  warnings: [{ severity: "warning", type: "no-match", message: "Needs a match." }],
});
const RESULT = {
  url: "https://soups.example/",
  title: '=HYPERLINK("https://evil.example")',
  status: "Partial",
  confidenceScore: 50,
  warnings: [],
  ingredientQaDiagnostics: Array.from({ length: 25 }, (_, index) => line(`florp ${index}`)),
} as unknown as LinkTesterResult;
const REPORT = { summary: { notes: "" }, results: [RESULT] } as unknown as LinkTesterReport;

test("what a page calls its recipe is never a formula in a spreadsheet", () => {
  const csv = buildLinkTestCsv(REPORT);
  expect(csv).toContain(`"'=HYPERLINK(""https://evil.example"")"`);
  const [row] = parseCsvText(csv).rows;
  expect(row?.get("ingredientQaWarningCount")).toBe("25");
  expect(row?.get("importerQaWarnings")).toContain("2 florp 24 => florp 24: warning [no-match] Needs a match.");
});

test("the readable report names the first twenty doubtful lines", () => {
  const text = buildLinkTestMarkdown(REPORT);
  expect(text).toContain("- 2 florp 19\n  - Parsed: 2 florp 19 (ripe)\n  - Normalized: None\n");
  expect(text).not.toContain("florp 20");
  expect(text).toContain("- Warnings: None\n");
});
