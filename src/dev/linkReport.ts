/** What a test of recipe links found, as its page shows, keeps and exports it. */
export interface LinkTesterReport {
  readonly summary: LinkTesterSummary;
  readonly results: readonly LinkTesterResult[];
}

interface LinkTesterSummary {
  readonly testedAt: string;
  readonly notes: string;
  readonly totalUrls: number;
  readonly successes: number;
  readonly partialSuccesses: number;
  readonly failures: number;
  readonly needsManualReview: number;
  readonly averageIngredientCount: number;
  readonly averageInstructionCount: number;
  readonly domainsTested: readonly string[];
  readonly mostCommonFailureReason?: string;
}

export interface LinkTesterResult {
  readonly id: string;
  readonly url: string;
  readonly sourceDomain: string;
  readonly sourceType: string;
  readonly httpStatus: string | number;
  readonly pageTextFetched: boolean;
  readonly title: string;
  readonly titleFound: boolean;
  readonly thumbnailFound: boolean;
  readonly ingredientCount: number;
  readonly instructionCount: number;
  readonly servings: string | number;
  readonly servingsFound: boolean;
  readonly prepCookTime: string;
  readonly timesFound: boolean;
  readonly linkedRecipeUrlFound: boolean;
  readonly originalTextLength: number;
  readonly cleanedTextLength: number;
  readonly junkTextDetected: boolean;
  /** The share of ingredient lines without a warning, in percent. */
  readonly confidenceScore: number;
  readonly status: string;
  readonly warnings: readonly string[];
  readonly ingredientQaDiagnostics?: readonly IngredientQaDiagnostic[];
  readonly ingredients: readonly TestedIngredient[];
  readonly instructions: readonly string[];
  readonly originalImportedTextExcerpt: string;
  readonly cleanedImportedTextExcerpt: string;
  readonly frameworkEditUrl?: string;
}

interface TestedIngredient {
  readonly quantity: string | number;
  readonly unit: string;
  readonly name: string;
  readonly notes: string;
}

export interface IngredientQaDiagnostic {
  readonly originalIngredientLine: string;
  readonly parsedQuantity: string | number;
  readonly parsedUnit: string;
  readonly parsedIngredientName: string;
  readonly parsedNotes: string;
  readonly normalizedIdentity?: string;
  readonly pantryMatchStatus: string;
  readonly warnings: readonly IngredientQaWarning[];
}

interface IngredientQaWarning {
  readonly severity: string;
  readonly type: string;
  readonly message: string;
}

export function formatIngredientQaWarning({ severity, type, message }: IngredientQaWarning): string {
  return `${severity} [${type}] ${message}`;
}

/** "500 g peas (frozen)" */
export function formatTestedIngredient({ quantity, unit, name, notes }: TestedIngredient): string {
  const text = [quantity, unit, name].filter((part) => part !== "").join(" ");
  return notes ? `${text} (${notes})` : text;
}

export function formatParsedLine(line: IngredientQaDiagnostic): string {
  const { parsedQuantity: quantity, parsedUnit: unit, parsedIngredientName: name, parsedNotes: notes } = line;
  return formatTestedIngredient({ quantity, unit, name, notes });
}

export function listDoubtfulLines({ ingredientQaDiagnostics = [] }: LinkTesterResult): IngredientQaDiagnostic[] {
  return ingredientQaDiagnostics.filter(({ warnings }) => warnings.length > 0);
}

export function countQaWarnings(result: LinkTesterResult): number {
  return listDoubtfulLines(result).reduce((sum, { warnings }) => sum + warnings.length, 0);
}
