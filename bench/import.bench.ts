import { readRecipePage } from "../src/import/pages/readRecipePage";
import { findDescriptionLinks, rankDescriptionLinks } from "../src/import/video/descriptionLinks";
import { processorTime } from "../src/testing/processorTime";
import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

const listItems = (...texts: string[]) => `<ul>${texts.map((text) => `<li>${text}</li>`).join("")}</ul>`;

/** An everyday recipe, as long as most are. */
const RECIPE = `<h1>Pea soup</h1><p>Serves 4</p><h2>Ingredients</h2>
${listItems(
  "500 g frozen peas",
  "1 large onion, finely chopped",
  "2 cloves garlic, crushed",
  "1 litre vegetable stock",
  "2 tbsp olive oil",
  "100 ml double cream, plus extra to serve",
  "1 medium potato, peeled and diced",
  "a handful of fresh mint leaves",
  "1/2 tsp ground white pepper",
  "juice of half a lemon",
  "4 slices of sourdough bread",
  "sea salt, to taste",
)}
<h2>Method</h2>
${listItems(
  "Heat the oil in a large pan and fry the onion over a gentle heat until it is soft.",
  "Add the garlic and the potato and cook for 2 minutes more.",
  "Pour in the stock, bring it to the boil and simmer for 10 minutes.",
  "Add the peas and the mint, and cook for another 3 minutes.",
  "Blend the soup until smooth, then stir in the cream and the lemon juice.",
  "Season to taste with salt and pepper.",
  "Toast the bread and serve it with the soup.",
)}
<h3>Comments</h3>`;

const chatter = (count: number) =>
  Array.from({ length: count }, (_, at) => `<p>Ann: I made this ${at} times, and we loved it!</p>`).join("");

function longPage(): number {
  const time = (page: string) => processorTime(() => readRecipePage(page, "https://soups.example/"));
  const page = chatter(3000) + RECIPE + chatter(6000);
  // The first reading also loads what all others use.
  time(page);
  return time(page) / time(RECIPE);
}

function manyLinks(): number {
  const time = (count: number, times: number) => {
    const description = Array.from({ length: count }, (_, at) => `Soup ${at}: https://soups.example/recipes/${at}`);
    const rank = () => rankDescriptionLinks(findDescriptionLinks(description.join("\n")));
    return processorTime(() => void Array.from({ length: times }, rank), 7) / times;
  };
  // Ten together take as long as the large one. The first ranking also warms up the code that both use.
  time(2000, 10);
  return time(20_000, 1) / time(2000, 10);
}

export const measurements: Measurement[] = [
  { name: "a page of 9,000 lines", unit: "× its recipe alone", atMost: 3, run: longPage },
  { name: "20,000 links ranked", unit: "× 2,000 links", atMost: 15, run: manyLinks },
  {
    name: "a key in a review with 60 ingredients and a million characters of source",
    unit: "× in a short one",
    atMost: 2,
    run: async () => (await runInBrowser("import.page.tsx", ["compareKeys"]))[0] as number,
  },
];
