import type { ConnectedMilIngredient } from "../catalogueData";
import type { CatalogueIndex } from "./catalogueIndex";
import { normalizeConnectedMilKey } from "./keys";
import { resolveConnectedMilIngredientKey } from "./lookup";

// Whoever asks for egg-free mayonnaise may be ill from any other. Food that a text wants free of something is only ever
// a kind that the catalogue has under such a name, or food that never holds it.

interface Avoided {
  readonly words: readonly string[];
  /** How the catalogue's names say that food is free of it. */
  readonly kinds: readonly string[];
  /** Where food stands that never holds it, by category and subcategory. */
  readonly freeAisles: RegExp;
}

const PLANTS = "Fruit|Vegetables|Herbs|Mushrooms|Rice|Pulses";
const FROM_PLANTS = `${PLANTS}|Nuts|.*(?:Flours|Sugars|Cooking Oils|Coconut|Tofu|Plant-Based Milk|/ Milk & Dairy$|(?:Whole|Ground) Spices)`;
const FROM_MILK = "Dairy & Eggs / (?:Butter|Cheese|Cream|Yoghurt)";
const RAW_MEAT = "Meat, Poultry & Deli / (?:Beef|Chicken Cuts|Lamb|Pork|Turkey)|Seafood / Fish";

const AVOIDED: readonly Avoided[] = [
  { words: ["dairy", "milk", "casein"], kinds: ["dairy free", "vegan"], freeAisles: inAisles(FROM_PLANTS, RAW_MEAT) },
  { words: ["lactose"], kinds: ["lactose free"], freeAisles: inAisles(FROM_PLANTS, RAW_MEAT) },
  { words: ["egg"], kinds: ["egg free", "vegan"], freeAisles: inAisles(FROM_PLANTS, FROM_MILK, RAW_MEAT) },
  { words: ["gluten", "wheat"], kinds: ["gluten free"], freeAisles: inAisles(PLANTS, "Nuts", FROM_MILK, RAW_MEAT) },
  { words: ["meat", "vegetarian"], kinds: ["vegetarian", "vegan"], freeAisles: inAisles(FROM_PLANTS, FROM_MILK) },
  { words: ["vegan", "plant-based"], kinds: ["vegan", "plant based"], freeAisles: inAisles(FROM_PLANTS) },
  ...["nut", "peanut", "soy", "soya", "sesame", "fish", "shellfish", "sugar", "alcohol", "yeast", "grain"].map(
    (word) => ({ words: [word], kinds: [`${word} free`], freeAisles: inAisles(PLANTS) }),
  ),
  // What it is free of, only the shop knows.
  { words: ["free-from"], kinds: [], freeAisles: inAisles(PLANTS) },
];

function inAisles(...patterns: readonly string[]): RegExp {
  return new RegExp(`^(?:${patterns.join("|")})`);
}

const isLabel = (word: string) => /^(?:veg|plant|free)/.test(word);
const ALL_WORDS = AVOIDED.flatMap(({ words }) => words);
const LABEL = `(?:${ALL_WORDS.filter(isLabel).join("|").replaceAll("-", "[- ]")})s?`;
const SUBSTANCE = `(?:(?:added|tree) )?(?:${ALL_WORDS.filter((word) => !isLabel(word)).join("|")})s?`;
/** «gluten- and dairy», «egg, milk or nuts» */
const SUBSTANCES = `${SUBSTANCE}(?:-?(?:,| ?/| and| or| &)+ ?${SUBSTANCE})*`;
const FREE_FROM = [
  `${SUBSTANCES}(?:[- ]?free(?![- ](?:from|of|range))|less)`,
  `free[- ](?:from|of) (?:any )?${SUBSTANCES}`,
  `(?:without|with no|no|non)[- ](?:any )?${SUBSTANCES}(?! added)`,
  LABEL,
];
const WORDING = new RegExp(`(?<![\\w-])(?:${FREE_FROM.join("|")})(?![\\w-])`, "gi");
const EACH_SUBSTANCE = new RegExp(SUBSTANCE, "gi");
const MAY_SAY_SO = /free|less|without|\bnon?\b|vegan|vegetarian|based/i;

export interface FreeFrom {
  /** What the food is to be free of, as one writes it before a name: "egg-free", "vegan". */
  readonly labels: readonly string[];
  /** The text without the words for it. */
  readonly rest: string;
}

/** What a text wants its food to be free of: «mayonnaise without egg», «gluten- and dairy-free flour», «vegan stock». */
export function readFreeFrom(text: string): FreeFrom | undefined {
  const found = MAY_SAY_SO.test(text) ? text.match(WORDING) : null;
  if (!found) return undefined;
  const labels = found.flatMap((wording) => wording.match(EACH_SUBSTANCE)?.map(toLabel) ?? toWord(wording));
  return { labels: [...new Set(labels)], rest: text.replace(WORDING, " ").replace(/ +/g, " ").trim() };
}

const toWord = (wording: string) =>
  wording
    .toLowerCase()
    .replace(" ", "-")
    .replace(/^(?:added|tree)-|s$/g, "");
const toLabel = (substance: string) => `${toWord(substance)}-free`;

const DOUGHS = inAisles(
  "Pasta",
  "Baking & Bakery / (?:Breads|Flatbreads|Doughs|Biscuits|Cakes)",
  "Grains & Starches / Whole Grains",
  "Beverages / Beer",
);
const GRAINS_WITHOUT_GLUTEN =
  /gluten-free|rice|corn|glass|buckwheat|quinoa|millet|sorghum|amaranth|meringue|macaro?on\b/i;

/** Whether an ingredient is a dough or a grain with gluten. */
export function holdsGluten({ category, subcategory, ingredientName }: ConnectedMilIngredient): boolean {
  return DOUGHS.test(`${category} / ${subcategory}`) && !GRAINS_WITHOUT_GLUTEN.test(ingredientName);
}

/** Whether a text wants food without gluten, and the ingredient is a dough or a grain that holds it. */
export function holdsUnwantedGluten(text: string, food: ConnectedMilIngredient): boolean {
  return (
    holdsGluten(food) && (readFreeFrom(text)?.labels.some((label) => /^(?:gluten|wheat)-free$/.test(label)) ?? false)
  );
}

/** The catalogue's food that is free of all that the labels say, by the name and the ordinary food of that name. */
export function findFreeKind(
  labels: readonly string[],
  name: string,
  ordinary: ConnectedMilIngredient,
  index: CatalogueIndex,
): ConnectedMilIngredient | undefined {
  const names = [name, normalizeConnectedMilKey(ordinary.ingredientName)];
  const avoided = labels.flatMap(
    (label) => AVOIDED.find(({ words }) => words.includes(label.replace(/-free$/, ""))) ?? [],
  );
  const kinds = avoided.map((row) =>
    row.kinds.flatMap((kind) =>
      names.flatMap((food) => resolveConnectedMilIngredientKey(`${kind} ${food}`, index) ?? []),
    ),
  );
  return [ordinary, ...kinds.flat()].find((food) =>
    avoided.every(
      ({ freeAisles }, at) => kinds[at]!.includes(food) || freeAisles.test(`${food.category} / ${food.subcategory}`),
    ),
  );
}
