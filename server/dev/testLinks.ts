import type { IngredientQaDiagnostic, LinkTesterReport, LinkTesterResult } from "../../src/dev/linkReport";
import { readRecipeSource } from "../../src/import/drafts/buildDraft";
import { readRecipeSourceRequest } from "../../src/import/drafts/importDraft";
import { normalizeImportDraftForReview } from "../../src/import/review/reviewedRecipe";
import { buildSharedRecipeImportRequest } from "../../src/import/sharedPage";
import type { RecipeTiming } from "../../src/parsing/parsedRecords";
import { lacksReadAmount } from "../../src/recipes/ingredients/unreadAmounts";
import { resolveRecipeIngredientIdentities } from "../../src/recipes/recipeIngredients";
import type { RecipeIngredient } from "../../src/recipes/recipeRecords";
import { formatDurationMinutes } from "../../src/recipes/recipeTimings";
import { offlineShareDestination } from "../../src/shell/worker/shareDestination";
import { createWebReaders } from "../import/webReaders";
import type { openPublicPage } from "../publicPage";
import type { ReadText } from "../reading/readAside";

interface Web {
  readonly openPage: typeof openPublicPage;
  readonly readAside: ReadText;
}

const AT_ONCE = 4;
const LONGEST_EXCERPT = 2000;

/** Imports each link as the app does, and keeps nothing of it. */
export async function testLinks(urls: readonly string[], notes: string, web: Web): Promise<LinkTesterReport> {
  const results: LinkTesterResult[] = [];
  const waiting = [...urls.entries()];
  const work = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const [index, url] = next;
      results[index] = await testLink(url, `link-${index + 1}`, web);
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, work));
  return { summary: summarize(results, notes), results };
}

async function testLink(url: string, id: string, { openPage, readAside }: Web): Promise<LinkTesterResult> {
  let httpStatus = "not asked";
  const watched: typeof openPublicPage = async (address, options) => {
    httpStatus = "no answer";
    const page = await openPage(address, options);
    httpStatus = typeof page === "string" ? page : "read";
    return page;
  };
  const link = buildSharedRecipeImportRequest({ title: "", text: "", url });
  const source = {
    id,
    url,
    sourceDomain: URL.canParse(url) ? new URL(url).hostname : "",
    sourceType: link?.sourceType ?? "unknown",
  };
  try {
    if (!link) throw new Error("This is no web link.");
    const request = readRecipeSourceRequest(link);
    const reading = await readRecipeSource(request, createWebReaders(watched, readAside));
    const draft = await readAside("makeRecipeImportDraft", request, reading);
    if (!draft) throw new Error("This page's text could not be read.");
    const recipe = normalizeImportDraftForReview(draft);
    const {
      ingredients,
      instructions,
      servings,
      yieldNote,
      timing,
      originalImportedText = "",
      recipeText = "",
    } = recipe;
    const title = reading.title ?? "";
    const lines = judgeLines(ingredients);
    const sound = lines.filter(({ warnings }) => warnings.length === 0).length;
    const times = listTimes(timing);
    const lacks = [
      ...(title ? [] : ["No title was found."]),
      ...(ingredients.length > 0 ? [] : ["No ingredients were found."]),
      ...(instructions.length > 0 ? [] : ["No method was found."]),
    ];
    const hasRecipe = ingredients.length + instructions.length > 0;
    return {
      ...source,
      httpStatus,
      pageTextFetched: httpStatus === "read",
      title,
      titleFound: title !== "",
      thumbnailFound: Boolean(recipe.thumbnailUrl),
      ingredientCount: ingredients.length,
      instructionCount: instructions.length,
      servings: servings || yieldNote || "",
      servingsFound: Boolean(servings || yieldNote),
      prepCookTime: times,
      timesFound: times !== "",
      linkedRecipeUrlFound: (recipe.linkedRecipeUrls ?? []).length > 0,
      originalTextLength: originalImportedText.length,
      cleanedTextLength: recipeText.length,
      junkTextDetected: countLetters(recipeText) < countLetters(originalImportedText),
      confidenceScore: lines.length > 0 ? Math.round((sound / lines.length) * 100) : 0,
      status: !hasRecipe ? "Failed" : lacks.length > 0 ? "Partial" : "Success",
      warnings: hasRecipe ? lacks : ["No written recipe was found."],
      ingredientQaDiagnostics: lines,
      ingredients: ingredients.map(({ quantity, unit, name, notes }) => ({ quantity, unit, name, notes })),
      instructions,
      originalImportedTextExcerpt: originalImportedText.slice(0, LONGEST_EXCERPT),
      cleanedImportedTextExcerpt: recipeText.slice(0, LONGEST_EXCERPT),
      // The import begins when somebody presses there: twenty drafts would push out those that wait for their review.
      ...(hasRecipe && { frameworkEditUrl: offlineShareDestination(`/?${new URLSearchParams({ url })}`) }),
    };
  } catch (error) {
    return {
      ...NO_RECIPE,
      ...source,
      httpStatus,
      pageTextFetched: httpStatus === "read",
      warnings: [error instanceof Error ? error.message : "The link could not be tested."],
    };
  }
}

const NO_RECIPE = {
  title: "",
  titleFound: false,
  thumbnailFound: false,
  ingredientCount: 0,
  instructionCount: 0,
  servings: "",
  servingsFound: false,
  prepCookTime: "",
  timesFound: false,
  linkedRecipeUrlFound: false,
  originalTextLength: 0,
  cleanedTextLength: 0,
  junkTextDetected: false,
  confidenceScore: 0,
  status: "Failed",
  ingredients: [],
  instructions: [],
  originalImportedTextExcerpt: "",
  cleanedImportedTextExcerpt: "",
};

/** A line has a warning where the review would ask about it. */
function judgeLines(rows: readonly RecipeIngredient[]): IngredientQaDiagnostic[] {
  return resolveRecipeIngredientIdentities(rows).map((resolution, index) => {
    const row = rows[index]!;
    const isMatched = resolution.status === "accepted";
    return {
      originalIngredientLine: row.sourceIngredientLine || row.originalText || row.name,
      parsedQuantity: row.quantity,
      parsedUnit: row.unit,
      parsedIngredientName: row.name,
      parsedNotes: row.notes,
      ...(isMatched && { normalizedIdentity: resolution.canonicalName }),
      pantryMatchStatus: isMatched ? "matched" : "no match",
      warnings: [
        ...(isMatched || row.name.trim() === ""
          ? []
          : [{ severity: "warning", type: "no-match", message: "Needs a match from All ingredients." }]),
        ...(lacksReadAmount(row)
          ? [{ severity: "warning", type: "unread-amount", message: "The amount could not be read." }]
          : []),
      ],
    };
  });
}

function listTimes({ prepMinutes, cookMinutes, totalMinutes }: RecipeTiming = {}): string {
  const times = { Prep: prepMinutes, Cook: cookMinutes, Total: totalMinutes };
  return Object.entries(times)
    .flatMap(([word, minutes]) => (minutes ? [`${word} ${formatDurationMinutes(minutes)}`] : []))
    .join(", ");
}

const countLetters = (text: string) => text.replace(/\s/g, "").length;

function summarize(results: readonly LinkTesterResult[], notes: string): LinkTesterReport["summary"] {
  const count = (isMeant: (result: LinkTesterResult) => boolean) => results.filter(isMeant).length;
  const average = (numberOf: (result: LinkTesterResult) => number) =>
    results.length === 0
      ? 0
      : Math.round((results.reduce((sum, result) => sum + numberOf(result), 0) / results.length) * 10) / 10;
  const reasons = new Map<string, number>();
  for (const { status, warnings } of results) {
    const [reason] = status === "Failed" ? warnings : [];
    if (reason) reasons.set(reason, (reasons.get(reason) ?? 0) + 1);
  }
  const [mostCommon] = [...reasons].sort(([, a], [, b]) => b - a);
  return {
    testedAt: new Date().toISOString(),
    notes,
    totalUrls: results.length,
    successes: count(({ status }) => status === "Success"),
    partialSuccesses: count(({ status }) => status === "Partial"),
    failures: count(({ status }) => status === "Failed"),
    needsManualReview: count(
      ({ warnings, ingredientQaDiagnostics = [] }) =>
        warnings.length > 0 || ingredientQaDiagnostics.some((line) => line.warnings.length > 0),
    ),
    averageIngredientCount: average(({ ingredientCount }) => ingredientCount),
    averageInstructionCount: average(({ instructionCount }) => instructionCount),
    domainsTested: [...new Set(results.flatMap(({ sourceDomain }) => sourceDomain || []))],
    ...(mostCommon && { mostCommonFailureReason: mostCommon[0] }),
  };
}
