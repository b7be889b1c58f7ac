import { RECIPE_AVAILABILITY_DATA_VERSION } from "../../catalogue/catalogueData";
import type { PantryItem } from "../../pantry/pantryRecords";
import { type ExcludedIngredientNames, findExcludedIngredientsInRecipe } from "../cookingExclusions";
import { holdsExcluded } from "../exclusions";
import { type MealTimeFilter, recipeMatchesMealTime, sortRecipesByMealTime } from "../mealTimes";
import { hasNamedIngredient, NOTHING_MISSING } from "../readiness";
import { recipeIsInRecipeBooks } from "../recipeBooks";
import { buildCachedFrameworkRecipe, buildFrameworkRecipe, type FrameworkRecipe } from "../recipeCards";
import type { SavedRecipe } from "../recipeRecords";
import {
  type CachedAvailability,
  canKeepAvailability,
  readRecipeAvailabilityCache,
  saveRecipeAvailabilityCache,
} from "./availabilityCache";
import type { RecipeMatchSummary } from "./availabilityRecords";
import { signPantry, signRecipe } from "./availabilitySignatures";
import type { RecipeAvailabilityState } from "./availabilityState";
import { createRecipeAvailabilityPantryIndex } from "./pantryIndex";

/** What decides which recipes have cards, and what these say. */
export interface AvailabilityInput {
  readonly screen: "dashboard" | "recipes";
  readonly recipes: readonly SavedRecipe[];
  readonly pantryItems: readonly PantryItem[];
  readonly defaultServings: number;
  readonly loadedRecipeBookIds: readonly string[];
  /** Recipes in use. They have cards whatever book they are in. */
  readonly recipeIds: readonly string[];
  readonly mealTime: MealTimeFilter;
  /** What the household doesn't eat. */
  readonly excludedNames: ExcludedIngredientNames;
}

// A frame has 16 ms, and drawing needs its share of them.
const RECIPES_A_FRAME = 4;
const FRAME_BUDGET_MS = 8;
/** Screens draw anew and sort their lists, which takes far longer than the recipes of a frame. */
const PUBLISH_INTERVAL_MS = 500;
/** A short pass ends before this: then what is shown changes once, with no half-filled list in between. */
const PATIENCE_MS = 100;

/**
 * Works out how ready the recipes of a screen are, a few in each frame, and publishes their cards and how far it is.
 * A result is used again while its recipe and the pantry stay as they are, also after the next start.
 */
export function createAvailabilityScheduler(publish: (change: Partial<RecipeAvailabilityState>) => void) {
  const results: Results = new Map();
  let cached: Cache | undefined = canKeepAvailability() ? undefined : new Map();
  let isReading = false;
  /** What waits until the kept results are read. */
  let wanted: AvailabilityInput | undefined;
  let frame = 0;
  let shownScreen: AvailabilityInput["screen"] | undefined;
  /** When unfinished work may be shown; 0 is at once. */
  let publishAt = 0;
  let callOffSave = () => {};

  /** Goes on with this input from where it is. */
  function scheduleRecipeAvailability(input: AvailabilityInput): void {
    stop();
    wanted = input;
    if (cached) begin(input, cached);
    else void readKept();
  }

  async function readKept(): Promise<void> {
    if (isReading) return;
    isReading = true;
    cached = await readRecipeAvailabilityCache();
    if (wanted) begin(wanted, cached);
  }

  function begin(input: AvailabilityInput, cached: Cache): void {
    adoptResults(results, cached, input);
    const inReach = input.recipes.filter(createReachTest(input));
    const isShown = (recipe: SavedRecipe) =>
      input.screen === "recipes" || recipeMatchesMealTime(recipe, input.mealTime);
    const targets = inReach.filter(isShown);
    const others = inReach.filter((recipe) => !isShown(recipe));
    const isKnown = (recipe: SavedRecipe) => isCurrent(results.get(recipe.id)?.entry, recipe, input);
    const sortUnknown = (recipes: readonly SavedRecipe[]) =>
      sortRecipesByMealTime(
        recipes.filter((recipe) => !isKnown(recipe)),
        input.mealTime,
      );
    const shownFirst = sortUnknown(targets);
    const pending = [...shownFirst, ...sortUnknown(others)];
    const waiting = new Map(shownFirst.map((recipe) => [recipe.id, listCardsUntilKnown(recipe, input)]));
    let next = 0;
    publishAt = shownScreen === input.screen ? Math.min(publishAt || Infinity, performance.now() + PATIENCE_MS) : 0;
    shownScreen = input.screen;

    const publishState = (phase: "preparing" | "calculating") => {
      const loading = waiting.size > 0;
      if (loading && performance.now() < publishAt) return;
      publishAt = loading ? performance.now() + PUBLISH_INTERVAL_MS : 0;
      const done = targets.length - waiting.size;
      const cards = targets.flatMap(({ id }) => waiting.get(id) ?? results.get(id)?.card ?? []);
      publish({
        loading,
        progress: { done, total: targets.length, phase: loading ? phase : "idle" },
        dashboardRecipes: cards,
        readyForOtherMeals:
          next < pending.length ? undefined : others.filter(({ id }) => isOffered(results.get(id)?.card)).length,
        ...(input.screen === "recipes" && { recipes: cards }),
      });
    };

    const calculateSome = () => {
      const frameEnd = performance.now() + FRAME_BUDGET_MS;
      const last = Math.min(next + RECIPES_A_FRAME, pending.length);
      const wasLoading = waiting.size > 0;
      do {
        const recipe = pending[next]!;
        results.set(recipe.id, calculate(recipe, input));
        waiting.delete(recipe.id);
        next += 1;
      } while (next < last && performance.now() < frameEnd);
      // What follows the recipes shown is told once, at its end.
      if (wasLoading || next === pending.length) publishState("calculating");
      goOn();
    };

    const goOn = () => {
      if (next < pending.length) frame = requestAnimationFrame(calculateSome);
      else saveResults(input);
    };

    publishState("preparing");
    goOn();
  }

  function saveResults(input: AvailabilityInput): void {
    const entries = input.recipes.flatMap((recipe) => {
      const entry = results.get(recipe.id)?.entry;
      return entry && isCurrent(entry, recipe, input) ? entry : [];
    });
    if (entries.length === cached?.size && entries.every((entry) => cached?.get(entry.recipeId) === entry)) return;
    callOffSave = saveRecipeAvailabilityCache(entries, () => {
      cached = new Map(entries.map((entry) => [entry.recipeId, entry]));
    });
  }

  function stop(): void {
    wanted = undefined;
    cancelAnimationFrame(frame);
    callOffSave();
  }

  return { scheduleRecipeAvailability, stop };
}

type Results = Map<string, AvailabilityResult>;
type Cache = ReadonlyMap<string, CachedAvailability>;

interface AvailabilityResult {
  readonly entry: CachedAvailability;
  readonly card: FrameworkRecipe;
  /** What the card was looked through for. */
  readonly excludedNames: ExcludedIngredientNames;
}

/** A card says from the start what isn't eaten of it: nothing is in colour first and grey a moment later. */
function toResult(
  entry: CachedAvailability,
  card: FrameworkRecipe,
  { excludedNames }: AvailabilityInput,
): AvailabilityResult {
  return { entry, card: markCard(card, excludedNames), excludedNames };
}

/** What the household doesn't eat isn't offered for another meal either. */
const isOffered = (card: FrameworkRecipe | undefined) => card?.canMakeNow === true && !holdsExcluded(card);

function markCard(card: FrameworkRecipe, excludedNames: ExcludedIngredientNames): FrameworkRecipe {
  const excludedIngredientNames = findExcludedIngredientsInRecipe(card.source, excludedNames);
  return excludedIngredientNames.length > 0 ? { ...card, excludedIngredientNames } : card;
}

/** Forgets recipes that are gone, and gives a card to each one whose readiness is known already. */
function adoptResults(results: Results, cached: Cache, input: AvailabilityInput): void {
  const ids = new Set(input.recipes.map(({ id }) => id));
  for (const id of results.keys()) if (!ids.has(id)) results.delete(id);
  for (const recipe of input.recipes) {
    const known = results.get(recipe.id);
    const entry = known?.entry ?? cached.get(recipe.id);
    const isShown = known?.card.source === recipe && known.excludedNames === input.excludedNames;
    if (!entry || isShown || !isCurrent(entry, recipe, input)) continue;
    results.set(recipe.id, toResult(entry, buildCard(recipe, entry.matchSummary, input), input));
  }
}

function createReachTest({ loadedRecipeBookIds, recipeIds }: AvailabilityInput) {
  const inUse = new Set(recipeIds);
  return (recipe: SavedRecipe) => inUse.has(recipe.id) || recipeIsInRecipeBooks(recipe, loadedRecipeBookIds);
}

function isCurrent(entry: CachedAvailability | undefined, recipe: SavedRecipe, input: AvailabilityInput): boolean {
  return (
    entry?.recipeSignature === signRecipe(recipe, input.defaultServings) &&
    entry.pantrySignature === signPantry(input.pantryItems) &&
    entry.availabilityDataVersion === RECIPE_AVAILABILITY_DATA_VERSION
  );
}

function calculate(recipe: SavedRecipe, input: AvailabilityInput): AvailabilityResult {
  const { recipes, pantryItems, defaultServings } = input;
  const describe = (card: FrameworkRecipe, availabilityDataVersion: string): AvailabilityResult => {
    const entry = {
      recipeId: recipe.id,
      recipeSignature: signRecipe(recipe, defaultServings),
      pantrySignature: signPantry(pantryItems),
      availabilityDataVersion,
      matchSummary: card.matchSummary,
    };
    return toResult(entry, card, input);
  };
  try {
    const index = createRecipeAvailabilityPantryIndex(pantryItems);
    const card = buildFrameworkRecipe(recipe, recipes, pantryItems, defaultServings, index);
    return describe(card, RECIPE_AVAILABILITY_DATA_VERSION);
  } catch (error) {
    const { id, title } = recipe;
    console.warn("[Provendi] Recipe availability calculation failed", { id, title, error });
    const summary = summarizeUnknown(recipe, "needs-text", "Availability review needed");
    // With this version it is never current, so the next run tries again.
    return describe(buildCard(recipe, summary, input), `${RECIPE_AVAILABILITY_DATA_VERSION}:calculation-error`);
  }
}

/** The Recipes screen shows every recipe at once, Home only those whose readiness is known. */
function listCardsUntilKnown(recipe: SavedRecipe, input: AvailabilityInput): readonly FrameworkRecipe[] {
  if (input.screen === "dashboard") return [];
  const summary = hasNamedIngredient(recipe)
    ? summarizeUnknown(recipe, "unknown", "Calculating")
    : summarizeUnknown(recipe, "needs-text", "Needs recipe text");
  return [markCard(buildCard(recipe, summary, input), input.excludedNames)];
}

function summarizeUnknown(
  recipe: SavedRecipe,
  availability: "unknown" | "needs-text",
  statusLabel: string,
): RecipeMatchSummary {
  const hasStructuredIngredients = hasNamedIngredient(recipe);
  return {
    ...NOTHING_MISSING,
    availability,
    statusLabel,
    hasStructuredIngredients,
    availabilityFilter: "all",
    canMakeNow: false,
  };
}

function buildCard(recipe: SavedRecipe, summary: RecipeMatchSummary, { recipes, defaultServings }: AvailabilityInput) {
  return buildCachedFrameworkRecipe(recipe, recipes, summary, defaultServings);
}
