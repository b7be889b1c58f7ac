import { isFilledText, isOneOf, isRecord, type PlainRecord } from "../base/guards";
import type { RecipeTiming } from "../parsing/parsedRecords";
import { assertDataEpochCurrent, readDataEpoch } from "../storage/dataEpoch";
import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";
import { readStoredValue } from "../storage/storedValues";
import { withStoredData } from "../storage/withStoredData";
import { isEmbeddedImageUrl } from "./pictures/displayImage";
import type { SavedRecipe } from "./recipeRecords";
import { normalizeRecipeTiming } from "./recipeTimings";
import { applyRecipeTimingBackfill } from "./recipeVault";
import { RECIPE_IMPORTER_VERSION } from "./savedRecipe";
import { applyVerifiedRecipeTimingCorrections } from "./vault/timingCorrections";
import { readRecipeVault } from "./vault/vaultStore";

export interface RecipeTimingRefreshResult {
  /** The sources were asked. */
  readonly attempted: boolean;
  readonly targetCount: number;
  /** How many recipes got times. */
  readonly recoveredCount: number;
  /** How many sources state none. */
  readonly unresolvedCount: number;
  readonly failedCount: number;
}

const MOST_REQUESTS = 3;
const LONGEST_REQUEST_MS = 30_000;
const RECIPE_SOURCE_TIMING_RETRY_DELAY_MS = 21_600_000;

let running: Promise<RecipeTimingRefreshResult> | undefined;

/** Many recipes take minutes, so nobody waits for it. */
export function beginTimingRefresh(): void {
  refreshMissingRecipeTimingsFromSources().catch((error) =>
    console.warn("[Provendi] Recipes without times are left to the next start.", error),
  );
}

/**
 * Gives times to saved web and video recipes that have none, from where they came. The sources are asked once for each
 * version of the recipe rules, and those that failed again later.
 */
export function refreshMissingRecipeTimingsFromSources(): Promise<RecipeTimingRefreshResult> {
  running ??= refresh().finally(() => {
    running = undefined;
  });
  return running;
}

async function refresh(): Promise<RecipeTimingRefreshResult> {
  const epoch = readDataEpoch();
  const correctedCount = await withStoredData(() => applyVerifiedRecipeTimingCorrections());
  const nothing = { attempted: false, targetCount: 0, recoveredCount: 0, unresolvedCount: 0, failedCount: 0 };
  if (!isRefreshDue()) return { ...nothing, recoveredCount: correctedCount };
  const { status, value } = readRecipeVault();
  if (status !== "available") return nothing;

  const targets = value.filter(lacksTiming);
  const answers = await askSources(targets);
  const found = answers.flatMap(({ recipe, answer }) => readTiming(recipe, answer) ?? []);
  return withStoredData(() => {
    assertDataEpochCurrent(epoch);
    const { changedCount } = found.length > 0 ? applyRecipeTimingBackfill(found) : { changedCount: 0 };
    const counts = {
      targetCount: targets.length,
      recoveredCount: correctedCount + changedCount,
      unresolvedCount: answers.filter(({ answer }) => answer.sourceStatus === "unresolved").length,
      failedCount: targets.length - answers.length,
    };
    noteRefresh(counts);
    return { attempted: true, ...counts };
  });
}

function lacksTiming({ timing, sourceType, sourceUrl, videoUrl }: SavedRecipe): boolean {
  const hasSource = isOneOf(sourceType, ["website", "youtube"]) && [sourceUrl, videoUrl].some(isFilledText);
  return hasSource && normalizeRecipeTiming(timing) === undefined;
}

interface SourceAnswer {
  readonly recipe: SavedRecipe;
  readonly answer: PlainRecord;
}

/** The answers of the sources. Those that failed are missing. */
async function askSources(recipes: readonly SavedRecipe[]): Promise<SourceAnswer[]> {
  const answers: SourceAnswer[] = [];
  const waiting = recipes.values();
  const askOneByOne = async () => {
    for (const recipe of waiting) {
      const answer = await askSource(recipe).catch(() => undefined);
      if (answer) answers.push({ recipe, answer });
    }
  };
  await Promise.all(Array.from({ length: MOST_REQUESTS }, askOneByOne));
  return answers;
}

async function askSource(recipe: SavedRecipe): Promise<PlainRecord | undefined> {
  const { id, sourceType, sourceUrl, videoUrl, title, channelName, thumbnailUrl, linkedRecipeUrls } = recipe;
  const known = {
    recipeId: id,
    sourceType,
    sourceUrl,
    videoUrl,
    title,
    channelName,
    thumbnailUrl: isEmbeddedImageUrl(thumbnailUrl) ? "" : thumbnailUrl,
    descriptionText: recipe.youtubeDescriptionText,
    selectedText: recipe.recipeText,
    linkedRecipeUrls,
  };
  const response = await fetch("/api/import/recipe-timing-refresh", {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify(known, (_name, value: unknown) => (value === "" ? undefined : value)),
    signal: AbortSignal.timeout(LONGEST_REQUEST_MS),
  });
  const answer: unknown = response.ok ? await response.json() : undefined;
  return isRecord(answer) && answer.ok === true ? answer : undefined;
}

function readTiming({ id }: SavedRecipe, { timing, timingSource }: PlainRecord) {
  const times = isRecord(timing) ? normalizeRecipeTiming(timing as RecipeTiming) : undefined;
  const isKnown = isOneOf(timingSource, ["structured-data", "imported-text", "ocr"]);
  return times && { recipeId: id, timing: times, timingSource: isKnown ? timingSource : ("imported-text" as const) };
}

const STATUS_KEY = STORAGE_KEYS.recipeTimingRefresh;

function isRefreshDue(): boolean {
  const { value: last } = readStoredValue<PlainRecord>(STATUS_KEY, {}, { validate: isRecord });
  if (!(Number(last.version) >= RECIPE_IMPORTER_VERSION)) return true;
  return last.status !== "complete" && !(Date.parse(String(last.nextRetryAt)) > Date.now());
}

/** Past the usual door: no other window or device needs to hear of it. */
function noteRefresh(counts: Omit<RecipeTimingRefreshResult, "attempted">): void {
  const now = Date.now();
  const attemptedAt = new Date(now).toISOString();
  const nextRetryAt = new Date(now + RECIPE_SOURCE_TIMING_RETRY_DELAY_MS).toISOString();
  const outcome =
    counts.failedCount > 0 ? { status: "partial", nextRetryAt } : { status: "complete", completedAt: attemptedAt };
  const status = { version: RECIPE_IMPORTER_VERSION, ...outcome, attemptedAt, ...counts };
  getDeviceStore()?.setItem(STATUS_KEY, JSON.stringify(status));
}
