import { getCatalogueItems } from "../src/pantry/catalogueItems";
import type { PantryItem } from "../src/pantry/pantryRecords";
import { countAvailabilityFilters } from "../src/recipes/availability/availabilityFilters";
import { createAvailabilityScheduler } from "../src/recipes/availability/availabilityScheduler";
import { buildExcludedIngredientNames } from "../src/recipes/cookingExclusions";
import type { FrameworkRecipe } from "../src/recipes/recipeCards";
import type { SavedRecipe } from "../src/recipes/recipeRecords";
import { normalizeSavedRecipe } from "../src/recipes/savedRecipe";
import { filterByReadiness, searchRecipes } from "../src/recipes/screen/recipeList";
import { sortFrameworkRecipes } from "../src/recipes/screen/recipeSorting";
import { recipeOf } from "../src/recipes/testing";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "readiness of 2,000 recipes after one pantry change",
    unit: "× the first time",
    atMost: 0.2,
    run() {
      const work = openKitchen(createRecipes());
      const [item, ...others] = createPantry(2000);
      const first = processorTime(() => work([item!, ...others]), 1);
      return processorTime(() => work([{ ...item!, quantity: 1 }, ...others]), 1) / first;
    },
  },
  {
    name: "readiness of 2,000 recipes against 4,000 pantry items",
    unit: "× against 400",
    atMost: 1.5,
    run: () => measureAgainst(4000) / measureAgainst(400),
  },
  {
    name: "searching, sorting and counting the list meanwhile",
    unit: "of all the work",
    atMost: 0.25,
    run() {
      let listTime = 0;
      const followList = (cards: readonly FrameworkRecipe[]) => {
        listTime += processorTime(() => {
          countAvailabilityFilters(cards);
          filterByReadiness(searchRecipes(sortFrameworkRecipes(cards), "a"), "ready");
        }, 1);
      };
      const work = openKitchen(createRecipes(), followList);
      const pantry = createPantry(2000);
      const total = processorTime(() => work(pantry), 1);
      return listTime / total;
    },
  },
];

function measureAgainst(items: number): number {
  const times = Array.from({ length: 3 }, () => {
    const work = openKitchen(createRecipes());
    const pantry = createPantry(items);
    return processorTime(() => work(pantry), 1);
  });
  return Math.min(...times);
}

const NOTHING_EXCLUDED = buildExcludedIngredientNames([], []);
const FRAME_MS = 16;

/** Works out all recipes against a pantry, frame by frame, as the page does. It never comes to be idle. */
function openKitchen(
  recipes: readonly SavedRecipe[],
  followList: (cards: readonly FrameworkRecipe[]) => void = () => {},
) {
  installDeviceStore();
  const frames: (() => void)[] = [];
  const readClock = performance.now.bind(performance);
  let idleTime = 0;
  Object.assign(globalThis, {
    requestAnimationFrame: (work: () => void) => frames.push(work),
    cancelAnimationFrame() {},
    requestIdleCallback() {},
    cancelIdleCallback() {},
  });
  const scheduler = createAvailabilityScheduler(({ recipes: cards }) => cards && followList(cards));
  return (pantryItems: readonly PantryItem[]) => {
    performance.now = () => readClock() + idleTime;
    scheduler.scheduleRecipeAvailability({
      screen: "recipes",
      recipes,
      pantryItems,
      defaultServings: 6,
      loadedRecipeBookIds: ["imported-recipes"],
      recipeIds: [],
      mealTime: "dinner",
      excludedNames: NOTHING_EXCLUDED,
    });
    for (const work of frames) {
      const start = readClock();
      work();
      idleTime += Math.max(0, FRAME_MS - (readClock() - start));
    }
    frames.length = 0;
    performance.now = readClock;
  };
}

/** Recipes as the page reads them from the store. Together they ask for every ingredient of the catalogue. */
function createRecipes(): SavedRecipe[] {
  const names = Array.from(getCatalogueItems().values(), ({ name }) => name);
  const lines = names.map((name, at) => `${1 + (at % 5)} ${["tbsp", "cups", "kg"][at % 3]} ${name}, chopped`);
  const rows = normalizeSavedRecipe(recipeOf(lines)).ingredients;
  const recipe = normalizeSavedRecipe(recipeOf([]));
  const recipes = Array.from({ length: 2000 }, (_, at) => {
    const ingredients = Array.from({ length: 12 }, (_, row) => rows[(at * 7 + row * 131) % rows.length]!);
    return {
      ...recipe,
      id: `recipe-${at}`,
      recipeRef: `#${at + 100}`,
      title: `Dish ${(at * 7919) % 2000}`,
      ingredients,
    };
  });
  return JSON.parse(JSON.stringify(recipes));
}

/** The catalogue's ingredients, most of them in stock, and then what the household added itself. */
function createPantry(count: number): PantryItem[] {
  const templates = [...getCatalogueItems().values()];
  return Array.from({ length: count }, (_, at) => {
    const item = { ...templates[at % templates.length]!, quantity: at % 4 === 0 ? 0 : 2000 };
    return at < templates.length ? item : { ...item, id: `pantry-custom-${at}`, name: `${item.name} of ours` };
  });
}
