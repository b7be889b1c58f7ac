import { CONNECTED_MIL_ALIASES, CONNECTED_MIL_INGREDIENTS } from "../src/catalogue/catalogueTables";
import { findConnectedMilIngredientByNameOrAlias } from "../src/catalogue/identity/lookup";
import { findConnectedMilIngredientRecipeTextMatch } from "../src/catalogue/identity/recipeTextMatch";
import { compareWithSorting, type Measurement, SORTING } from "./measure";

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
    name: "10,000 recipe lines matched",
    unit: SORTING,
    atMost: 1600,
    run: () =>
      compareWithSorting(() =>
        lines.slice(0, 10_000).forEach((text) => void findConnectedMilIngredientRecipeTextMatch(text)),
      ),
  },
  {
    name: "all names and aliases looked up",
    unit: SORTING,
    atMost: 30,
    run: () => compareWithSorting(() => texts.forEach((text) => void findConnectedMilIngredientByNameOrAlias(text))),
  },
];
