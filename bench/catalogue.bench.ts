import { CONNECTED_MIL_ALIASES, CONNECTED_MIL_INGREDIENTS } from "../src/catalogue/catalogueTables";
import { findConnectedMilIngredientByNameOrAlias } from "../src/catalogue/identity/lookup";
import { findConnectedMilIngredientRecipeTextMatch } from "../src/catalogue/identity/recipeTextMatch";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

const names = CONNECTED_MIL_INGREDIENTS.map((row) => row.ingredientName);
const texts = [...names, ...CONNECTED_MIL_ALIASES.map((row) => row.approvedAlias)];

/** Lines as recipes write them: plain, measured and prepared, misspelled, and with words that nothing explains. */
const lines = names.flatMap((name, at) => {
  const slip = 1 + (at % (name.length - 1));
  const misspelled = name.slice(0, slip) + name.slice(slip + 1);
  return [
    name,
    `2 heaped cups finely chopped ${name}`,
    misspelled,
    `1 tbsp ${misspelled}, for serving`,
    `${name} by Acme`,
  ];
});

export const measurements: Measurement[] = [
  {
    name: "recipe lines matched",
    unit: "a second",
    atLeast: 5_000,
    run: () => countPerSecond(lines, findConnectedMilIngredientRecipeTextMatch),
  },
  {
    name: "names and aliases looked up",
    unit: "a second",
    atLeast: 200_000,
    run: () => countPerSecond(texts, findConnectedMilIngredientByNameOrAlias),
  },
];

function countPerSecond(inputs: readonly string[], work: (input: string) => unknown): number {
  const rounds = Math.ceil(10_000 / inputs.length);
  const time = processorTime(() => {
    for (let round = 0; round < rounds; round += 1) for (const input of inputs) work(input);
  });
  return (inputs.length * rounds * 1000) / time;
}
