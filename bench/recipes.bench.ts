/*
 * Measures what a library of 2,000 recipes costs when some are saved, moved, deleted or compared
 * for duplicates. This runs in Node's own process on an installed device store, without a page.
 * The first figure counts recipes; the others divide one processor time by another, so that the
 * speed of the machine largely cancels out. openLibrary sets up a fresh store before the work,
 * while pickRecipes and edit choose other recipes from run to run.
 */
import { CONNECTED_MIL_INGREDIENTS } from "../src/catalogue/catalogueTables";
import { IMPORTED_RECIPES_BOOK_ID } from "../src/recipes/books/builtInRecipeBooks";
import { fileRecipes } from "../src/recipes/recipeFiling";
import type { SavedRecipe } from "../src/recipes/recipeRecords";
import { deleteSavedRecipes } from "../src/recipes/vault/deleteRecipe";
import { createDuplicateSearch } from "../src/recipes/vault/duplicateRecipes";
import { saveRecipeToVault } from "../src/recipes/vault/vaultSaves";
import { readRecipeVault } from "../src/recipes/vault/vaultStore";
import { getDeviceStore } from "../src/storage/deviceStore";
import { STORAGE_KEYS } from "../src/storage/keys";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import { createHousehold } from "./household";
import type { Measurement } from "./measure";

const RUNS = 25;

export const measurements: Measurement[] = [
  {
    name: "recipes that go through the rules when one of 2,000 is saved",
    unit: "recipes",
    atMost: 1,
    run() {
      const before = openLibrary();
      saveRecipeToVault(edit(before, 0));
      // Compares by identity, so a recipe that was built anew counts even if its content is the
      // same. The comparison goes place by place and therefore relies on a save that keeps the
      // order.
      return readRecipeVault().value.filter((recipe, at) => recipe !== before[at]).length;
    },
  },
  {
    name: "saving one recipe of 2,000",
    unit: "× serialising and writing the list bare",
    atMost: 1.5,
    run() {
      let at = 0;
      const recipes = openLibrary();
      // The yardstick: an edit, the list as JSON and one write, without any rules. It includes the
      // edit because the save below has to make one too.
      const bare = processorTime(() => {
        at += 1;
        getDeviceStore()?.setItem(STORAGE_KEYS.recipes, JSON.stringify(recipes.with(at, edit(recipes, at))));
      }, RUNS);
      // Starts the saves from the untouched list again, while `at` runs on, so they edit other
      // recipes than the bare writes did.
      openLibrary();
      return processorTime(() => saveRecipeToVault(edit(readRecipeVault().value, ++at)), RUNS) / bare;
    },
  },
  {
    name: "moving 100 of 2,000 recipes",
    unit: "× moving one",
    atMost: 15,
    run: () => compareWithOne((ids) => void fileRecipes(ids, { bookId: IMPORTED_RECIPES_BOOK_ID }, "move")),
  },
  {
    name: "deleting 100 of 2,000 recipes",
    unit: "× deleting one",
    atMost: 15,
    async run() {
      const deleteFrom = async (count: number) => {
        const times: number[] = [];
        for (let run = 0; run < 9; run += 1) {
          // The library is opened anew for each run, before the clock starts, so no run finds
          // recipes missing that an earlier one deleted.
          const ids = pickRecipes(openLibrary(), count, run);
          const start = process.cpuUsage();
          await deleteSavedRecipes(ids);
          times.push(process.cpuUsage(start).user);
        }
        // The median of nine runs.
        return times.sort((a, b) => a - b)[4]!;
      };
      return (await deleteFrom(100)) / (await deleteFrom(1));
    },
  },
  {
    name: "looking for duplicates of 2,000 recipes among 2,000",
    unit: "× of 200 among 200",
    atMost: 15,
    // Ten times as many recipes should take about ten times as long. Comparing each with each
    // would take about a hundred times as long and break the bound of 15.
    run() {
      const recipes = openLibrary();
      const timeFor = (count: number) => {
        const times: number[] = [];
        for (let run = 0; run < RUNS; run += 1) {
          // New objects in every run, with addresses on two different sites, so no added recipe
          // shares its source address with a stored one.
          const read = (site: string) =>
            recipes.slice(0, count).map((recipe) => ({ ...recipe, sourceUrl: `https://${site}.example/${recipe.id}` }));
          const [stored, added] = [read("stored"), read("added")];
          const start = process.cpuUsage();
          // The search is built once from the stored recipes and then called for each added one;
          // its building is part of the time.
          added.forEach(createDuplicateSearch(stored));
          times.push(process.cpuUsage(start).user);
        }
        return times.sort((a, b) => a - b)[Math.floor(RUNS / 2)]!;
      };
      return timeFor(2_000) / timeFor(200);
    },
  },
];

function compareWithOne(work: (ids: readonly string[]) => void): number {
  const timeFor = (count: number) => {
    let run = 0;
    openLibrary();
    // Unlike the deletions, all runs work on one library, so each has to pick recipes that the
    // runs before it left alone.
    return processorTime(() => work(pickRecipes(readRecipeVault().value, count, ++run)), RUNS);
  };
  return timeFor(100) / timeFor(1);
}

/** Recipes from all over the list, others in every run. */
function pickRecipes(recipes: readonly SavedRecipe[], count: number, run: number): string[] {
  // Steps of 20 spread 100 picks over all 2,000 recipes: run 3 takes 3, 23 and so on up to 1,983.
  // More than 100 picks from such a list would repeat some.
  return Array.from({ length: count }, (_, at) => recipes[(at * 20 + run) % recipes.length]!.id);
}

function openLibrary(): readonly SavedRecipe[] {
  installDeviceStore();
  getDeviceStore()?.setItem(STORAGE_KEYS.recipes, JSON.stringify(createHousehold().recipes(2000)));
  return readRecipeVault().value;
}

/** A recipe of the list with other ingredients, each time such as none before. */
function edit(recipes: readonly SavedRecipe[], at: number): SavedRecipe {
  const recipe = recipes[at]!;
  const ingredients = recipe.ingredients.map((row, index) => {
    // Neighbouring recipes start 20 names apart: recipe 1 begins at name 20, recipe 2 at name 40,
    // and the table starts over at its end.
    const { ingredientName } = CONNECTED_MIL_INGREDIENTS[(at * 20 + index) % CONNECTED_MIL_INGREDIENTS.length]!;
    return { ...row, name: ingredientName, originalText: `${row.quantity} g ${ingredientName}, chopped` };
  });
  return { ...recipe, ingredients };
}
