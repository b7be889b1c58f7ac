import { toCsvCell } from "../base/csv";
import {
  countQaWarnings,
  formatIngredientQaWarning,
  formatParsedLine,
  type LinkTesterReport,
  type LinkTesterResult,
  listDoubtfulLines,
} from "./linkReport";

const MOST_LINES = 20;

const COLUMNS = [
  "url",
  "sourceDomain",
  "sourceType",
  "httpStatus",
  "pageTextFetched",
  "title",
  "thumbnailFound",
  "ingredientCount",
  "instructionCount",
  "servings",
  "prepCookTime",
  "linkedRecipeUrlFound",
  "originalTextLength",
  "cleanedTextLength",
  "junkTextDetected",
  "confidenceScore",
  "status",
  "ingredientQaWarningCount",
  "importerQaWarnings",
  "warnings",
] as const;

/** One line for each link. Its cells come from foreign pages, so none may be a formula. */
export function buildLinkTestCsv({ results }: LinkTesterReport): string {
  const lines = results.map((result) => {
    const cells = {
      ...result,
      ingredientQaWarningCount: countQaWarnings(result),
      importerQaWarnings: describeLines(result),
      warnings: result.warnings.join("; "),
    };
    return COLUMNS.map((name) => toCsvCell(cells[name])).join(",");
  });
  return [COLUMNS.join(","), ...lines].join("\n");
}

function describeLines(result: LinkTesterResult): string {
  return listDoubtfulLines(result)
    .map(({ originalIngredientLine, normalizedIdentity, parsedIngredientName, warnings }) => {
      const told = warnings.map(formatIngredientQaWarning).join(" | ");
      return `${originalIngredientLine} => ${normalizedIdentity || parsedIngredientName}: ${told}`;
    })
    .join("; ");
}

export function buildLinkTestMarkdown({ summary, results }: LinkTesterReport): string {
  return [
    "# Provendi Link Test Report",
    "",
    `Tested: ${summary.testedAt}`,
    `Notes: ${summary.notes}`,
    "",
    `- Total URLs: ${summary.totalUrls}`,
    `- Successes: ${summary.successes}`,
    `- Partial: ${summary.partialSuccesses}`,
    `- Failed: ${summary.failures}`,
    `- Needs manual review: ${summary.needsManualReview}`,
    "",
    "## Results",
    "",
    ...results.flatMap(writeResult),
  ].join("\n");
}

function writeResult(result: LinkTesterResult): string[] {
  const doubtful = listDoubtfulLines(result).slice(0, MOST_LINES);
  return [
    `### ${result.title || result.url}`,
    `- URL: ${result.url}`,
    `- Source: ${result.sourceType} / ${result.sourceDomain}`,
    `- Status: ${result.status} (${result.confidenceScore})`,
    `- Ingredients: ${result.ingredientCount}`,
    `- Instructions: ${result.instructionCount}`,
    `- Warnings: ${result.warnings.join("; ") || "None"}`,
    `- Importer QA warnings: ${countQaWarnings(result)}`,
    ...(doubtful.length > 0 ? ["", "#### Importer QA"] : []),
    ...doubtful.flatMap((line) => [
      `- ${line.originalIngredientLine}`,
      `  - Parsed: ${formatParsedLine(line)}`,
      `  - Normalized: ${line.normalizedIdentity || "None"}`,
      `  - All ingredients / Pantry match: ${line.pantryMatchStatus}`,
      ...line.warnings.map((warning) => `  - ${formatIngredientQaWarning(warning)}`),
    ]),
    "",
  ];
}
