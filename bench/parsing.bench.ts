import { expandIngredientLine } from "../src/parsing/compoundLines";
import { parseIngredientLine } from "../src/parsing/ingredientLine";
import { parseRecipeText } from "../src/parsing/recipeText";
import { processorTime } from "../src/testing/processorTime";
import { compareWithSorting, type Measurement, SORTING } from "./measure";

const LINES = `250g plain flour, plus extra for dusting
1 x 400g tin chopped tomatoes
4 garlic cloves, crushed
a thumb-sized piece of ginger, peeled and grated
juice of ½ lemon
2 tbsp crème fraîche
sea salt and freshly ground black pepper
225g/8oz self-raising flour
3 large free-range eggs, beaten
1 (14.5 ounce) can diced tomatoes, undrained
1/4 cup extra-virgin olive oil
1 lb. boneless, skinless chicken breasts, cut into 1-inch pieces
1 cup (125g) all-purpose flour (spooned & leveled)
2 tsp. vanilla extract
1/2 cup chopped walnuts (optional)
1 medium yellow onion, diced (about 1 cup)
Salt and pepper to taste
1,5 kg potatoes, peeled
125 ml (½ cup) chutney
500 g boerewors
Red chilli powder - 1 tsp
2 medium size onions, finely sliced
1 tsp cumin seeds (jeera)
4-5 cloves
2 cups milk or 1 cup cream`.split("\n");

const METHOD = `Heat the oil in a large pan and fry the onion until soft.
Add the garlic and spices and cook for 2 minutes more.
Pour in the stock, bring to the boil and simmer for 20 minutes.`;

/** A recipe of about so many characters, with every ingredient line different. */
function writeRecipe(length: number, separator: string): string {
  const recipe = ["Ingredients:"];
  for (let size = 0, at = 0; size < length / 2; at += 1) {
    const line = `${LINES[at % LINES.length]} ${at}`;
    recipe.push(line);
    size += line.length;
  }
  recipe.push("Method:");
  for (let size = 0, at = 0; size < length / 2; at += 1) {
    recipe.push(`${at + 1}. ${METHOD.replaceAll("\n", " ")}`);
    size += METHOD.length;
  }
  return recipe.join(separator);
}

const readLines = (read: (line: string) => unknown) => () => {
  const readThousand = () => {
    for (let round = 0; round < 1000 / LINES.length; round += 1) for (const line of LINES) read(line);
  };
  // The engine compiles the many rules while they first run, which takes the longer the busier the machine is.
  for (let round = 0; round < 10; round += 1) readThousand();
  return compareWithSorting(readThousand);
};

const growth = (separator: string) => () => {
  const [small = 1, large = 1] = [20_000, 40_000].map((length) => {
    const recipe = writeRecipe(length, separator);
    return processorTime(() => parseRecipeText(recipe));
  });
  return large / small;
};

const PAGE = `Home
Our best chicken dinners
Jump to recipe
Sunday stew with dumplings, 45 minutes
I made this for my sister and she asked for the recipe at once.
Tess says:
I used 2 onions and a tin of beans, and it was lovely!
Related: Lemon cake
Sugar 12 g`.split("\n");

/** A recipe in the middle of a page of so many other lines, each of them different. */
function writePage(lines: number): string {
  const around = (from: number) =>
    Array.from({ length: lines / 2 }, (_, at) => `${PAGE[at % PAGE.length]} ${from + at}`).join("\n");
  return [around(0), writeRecipe(2000, "\n"), around(lines)].join("\n");
}

const pageGrowth = () => {
  const [small = 1, large = 1] = [1000, 2000].map((lines) => {
    const page = writePage(lines);
    return processorTime(() => parseRecipeText(page));
  });
  return large / small;
};

/** The slowest reading of a text that repeats one character. */
function slowestRepeat(read: (text: string) => unknown): number {
  const characters = [..." \n1aoxé.,;:-–/&()[]*#'\"½✓"];
  return Math.max(...characters.map((character) => compareWithSorting(() => read(character.repeat(100_000)), 1)));
}

export const measurements: Measurement[] = [
  { name: "1,000 ingredient lines read", unit: SORTING, atMost: 170, run: readLines(parseIngredientLine) },
  { name: "... and taken apart", unit: SORTING, atMost: 170, run: readLines(expandIngredientLine) },
  { name: "a recipe of 40 KB", unit: "× one of 20 KB", atMost: 2.5, run: growth("\n") },
  { name: "the same as one line", unit: "× one of 20 KB", atMost: 2.5, run: growth(" ") },
  { name: "a recipe on a page of 2,000 lines", unit: "× one of 1,000", atMost: 2.5, run: pageGrowth },
  {
    name: "100 KB of one character, as a line",
    unit: SORTING,
    atMost: 800,
    run: () => slowestRepeat(parseIngredientLine),
  },
  { name: "... and as a recipe", unit: SORTING, atMost: 800, run: () => slowestRepeat(parseRecipeText) },
];
