import { compareRecipeReadingAnswers } from "../src/ai/reading/recipeComparison";
import { runInBrowser } from "./browser";
import { compareWithSorting, type Measurement, SORTING } from "./measure";

const FOODS = ["onion", "butter", "carrot", "potato", "leek", "flour", "milk", "sugar", "salt"];

/** A long list as one reader has it: each misses other rows, and words some in its own way. */
const readAs = (reader: number) => ({
  status: "success" as const,
  actualModelId: `${reader}`,
  answer: {
    recipeName: "Stew",
    yieldText: null,
    prepMinutes: 10,
    cookMinutes: 20,
    totalMinutes: 30,
    servings: 4,
    ingredients: Array.from({ length: 180 }, (_, at) => at)
      .filter((at) => at % 17 !== reader)
      .map((at) => ({
        component: "",
        sourceLine: `${at + 1} g ${FOODS[at % FOODS.length]}${at % 5 === reader ? ", fresh" : ""}`,
      })),
    instructions: Array.from({ length: 180 }, (_, at) => ({
      component: "",
      text: `Stir in ${FOODS[at % 9]} number ${at}.`,
    })),
    notes: [],
  },
});

export const measurements: Measurement[] = [
  {
    name: "180 ingredients and as many steps of six readers put side by side",
    unit: SORTING,
    atMost: 200,
    run: () => {
      const readings = Array.from({ length: 6 }, (_, reader) => readAs(reader));
      return compareWithSorting(() => void compareRecipeReadingAnswers(readings, readAs(7).answer), 3);
    },
  },
  {
    name: "a key in an import with 180 compared rows below it",
    unit: "× without them",
    atMost: 1.5,
    run: async () => (await runInBrowser("secondOpinion.page.tsx", ["compareKeys"]))[0] as number,
  },
];
