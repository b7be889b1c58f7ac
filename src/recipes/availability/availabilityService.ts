/*
 * Turns changes of the page's stores into work for the availability scheduler, and writes what it
 * publishes back to the kept state. Each change reads the whole situation anew and compares it by
 * identity with the last one, so parts with unchanged contents have to keep their earlier objects.
 * The scheduler's own publishes also come through here, and must be found to change nothing.
 */
import { memoizeByObject } from "../../base/memo";
import { keepUnchanged } from "../../base/reuse";
import type { LocalRecords, Page } from "../../shell/pagePart";
import { buildExcludedIngredientNames, type ExcludedIngredientNames } from "../cookingExclusions";
import { DEFAULT_MEAL_TIME } from "../mealTimes";
import { type AvailabilityInput, createAvailabilityScheduler } from "./availabilityScheduler";
import { signPantry } from "./availabilitySignatures";
import { contextRecipeIds, recipeAvailability, selectedRecipeId } from "./availabilityState";

/** Keeps the recipe cards up to date while Home or Recipes is shown. */
export default function keepRecipeAvailability(page: Page): () => void {
  const scheduler = createAvailabilityScheduler((change) =>
    page.kept.set(recipeAvailability, { ...page.kept.get(recipeAvailability), ...change }),
  );
  let input: Situation | undefined;

  const follow = () => {
    const next = readSituation(page, input);
    if (isSameSituation(next, input)) return;
    // Set before scheduling, which can publish at once and so call `follow` again. With the old
    // input still here, that call would schedule once more, without end.
    input = next;
    if (typeof next === "object") return scheduler.scheduleRecipeAvailability(next);
    scheduler.stop();
    if (next === "unread") return page.kept.set(recipeAvailability, recipeAvailability.initial);
    // Cards and counts stay as they are for the way back; only the signs of running work are taken
    // away.
    const shown = page.kept.get(recipeAvailability);
    page.kept.set(recipeAvailability, { ...shown, loading: false, progress: { ...shown.progress, phase: "idle" } });
  };

  const unsubscribe = [page.data.subscribe(follow), page.route.subscribe(follow), page.kept.subscribe(follow)];
  follow();
  return () => {
    for (const end of unsubscribe) end();
    scheduler.stop();
  };
}

/** What to work on; "away" while other screens are shown, and "unread" until the kitchen is known. */
type Situation = AvailabilityInput | "away" | "unread";

/**
 * Settings and stocked ingredients aren't waited for; a later change of them is followed like any
 * other.
 */
const NEEDED: readonly (keyof LocalRecords)[] = ["recipes", "recipePantryItems", "loadedRecipeBookIds"];

function readSituation({ data, route, kept }: Page, before: Situation | undefined): Situation {
  const {
    arrived,
    recipes,
    recipePantryItems: pantryItems,
    loadedRecipeBookIds,
    settings,
    stockedIngredients,
  } = data.getState();
  const { activeScreen: screen } = route.getState();
  if (!NEEDED.every((name) => arrived.has(name))) return "unread";
  if (screen !== "dashboard" && screen !== "recipes") return "away";
  // After "away" or "unread" there are no earlier objects to reuse. The scheduler then still finds
  // its results by signature.
  const last = typeof before === "object" ? before : undefined;
  const selected = kept.get(selectedRecipeId);
  // This array is new at each read, so it can't be compared by identity until it has been matched
  // with the last one below.
  const recipeIds = [...kept.get(contextRecipeIds), ...(selected === null ? [] : [selected])];
  return {
    screen,
    recipes,
    // The pantry is read anew with every change of its store, but most of them don't matter to recipes.
    pantryItems: last && signPantry(last.pantryItems) === signPantry(pantryItems) ? last.pantryItems : pantryItems,
    defaultServings: settings.defaultRecipeServings,
    loadedRecipeBookIds: keepUnchanged(last?.loadedRecipeBookIds, loadedRecipeBookIds),
    recipeIds: keepUnchanged(last?.recipeIds, recipeIds),
    mealTime: DEFAULT_MEAL_TIME,
    excludedNames: readExcludedNames(stockedIngredients, settings.recipeExcludedIngredientIds, last?.excludedNames),
  };
}

/** Stock changes far more often than what isn't eaten of it. */
function readExcludedNames(
  stockedIngredients: LocalRecords["stockedIngredients"],
  ids: readonly string[],
  last: ExcludedIngredientNames | undefined,
): ExcludedIngredientNames {
  const names = namesOf(stockedIngredients)(ids);
  // Names are compared as one text, so their order counts too.
  const list = ({ ingredientNamesById }: ExcludedIngredientNames) => [...ingredientNamesById].join("\n");
  return last && list(last) === list(names) ? last : names;
}

/**
 * Remembered for each stock list and, within it, for each list of ids: reading the same two
 * objects again builds nothing.
 */
const namesOf = memoizeByObject((stockedIngredients: LocalRecords["stockedIngredients"]) =>
  memoizeByObject((ids: readonly string[]) => buildExcludedIngredientNames(stockedIngredients, ids)),
);

/**
 * Compares one level deep, by identity for lists and by value for the screen, servings and meal.
 */
function isSameSituation(a: Situation, b: Situation | undefined): boolean {
  if (typeof a !== "object" || typeof b !== "object") return a === b;
  return (Object.keys(a) as (keyof AvailabilityInput)[]).every((name) => a[name] === b[name]);
}
