import { lazy } from "../../base/lazy";
import { compareNames } from "../../base/order";
import { CONNECTED_MIL_PANTRY_CATALOG } from "../catalogueTables";
import { isIngredientDescriptorWord } from "./ingredientWords";
import { normalizeConnectedMilKey, singularizeConnectedMilWord } from "./keys";
import { resolveConnectedMilIngredientIdentity } from "./lookup";
import { isSingleEditTypo } from "./typoIndex";

/** An ingredient of the catalogue, offered for what somebody typed. */
export interface CatalogueIngredientSuggestion {
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly category: string;
  readonly subcategory: string;
}

/** Words that say nothing about an ingredient. */
const CATALOGUE_SUGGESTION_STOP_WORDS: ReadonlySet<string> = new Set(
  "a an and bit for from in little of or some the to with".split(" "),
);

/** The best few for the name of a recipe's row. */
export function suggestCatalogueIngredients(name: string, limit = 6): CatalogueIngredientSuggestion[] {
  return searchCatalogueIngredients(name, limit);
}

/** Every ingredient that a text may mean, best first. A printed one has no slips: Tastic is no Mastic. */
export function searchCatalogueIngredients(
  text: string,
  limit = Number.POSITIVE_INFINITY,
  { isPrinted = false } = {},
): CatalogueIngredientSuggestion[] {
  const key = normalizeConnectedMilKey(text);
  if (key === "") return [];
  const ingredientId = resolveConnectedMilIngredientIdentity(text)?.ingredientId;
  const words = listWords(key);
  const query = {
    key,
    words: new Set(words),
    singularWords: words.map(singularizeConnectedMilWord),
    ingredientId,
    isPrinted,
    namesFood: isPrinted && words.some((word) => resolveConnectedMilIngredientIdentity(word)),
  };
  return getEntries()
    .map(({ suggestion, ...name }) => ({ suggestion, score: score(name, suggestion.ingredientId, query) }))
    .filter((entry) => entry.score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, Math.max(1, limit))
    .map(({ suggestion }) => suggestion);
}

interface Query {
  readonly key: string;
  readonly words: ReadonlySet<string>;
  readonly singularWords: readonly string[];
  /** The one ingredient that the text names, if there is one. */
  readonly ingredientId: string | undefined;
  readonly isPrinted: boolean;
  /** One of its words does so by itself. */
  readonly namesFood: boolean;
}

interface Name {
  readonly key: string;
  readonly words: readonly string[];
}

function score(name: Name, ingredientId: string, query: Query): number {
  if (ingredientId === query.ingredientId) return 10_000;
  if (name.key === query.key) return 9500;
  if (query.key.length >= 2 && name.key.startsWith(query.key)) return 8500 - name.key.length;
  const wordCount = name.words.length;
  const matched = name.words.filter((word) => query.words.has(word)).length;
  if (matched > 0 && matched === wordCount) return 8300 + 99 * matched;
  if (query.isPrinted) return scorePrinted(name, matched, query);
  const isContained = name.key.length >= 3 && query.key.includes(name.key);
  if (isContained && ` ${query.key}`.includes(` ${name.key}`)) return 7600 + 20 * wordCount;
  if (matched > 0) return 500 * matched - 50 * (wordCount - matched);
  // "Mayonaise" is a slip, and there is "Ice" in every spice: such finds only serve where no word is known.
  if (name.words.some((word) => query.singularWords.some((typed) => isSlip(typed, word)))) return 100 - wordCount;
  return isContained ? wordCount : 0;
}

/** Words that many products bear, whatever they are. */
const SAYS_LITTLE: ReadonlySet<string> = new Set(
  "angel au black blue con de du english gold golden green la non pearl red royal semi silver star".split(" "),
);

/** Alone, they say that something is bread, rice or sugar. */
const COLOURS: ReadonlySet<string> = new Set(["brown", "white"]);

/** Whole words count, and one of them has to say something of the food: "English Breakfast" is no English mustard. */
function scorePrinted({ key, words }: Name, matched: number, query: Query): number {
  if (` ${query.singularWords.join(" ")} `.includes(` ${key} `)) return 7600 + 20 * words.length;
  const isTelling = (word: string, at: number) =>
    query.words.has(word) &&
    !SAYS_LITTLE.has(word) &&
    !/^\d+$/.test(word) &&
    !(query.namesFood && COLOURS.has(word)) &&
    (at === words.length - 1 || !isIngredientDescriptorWord(word));
  return words.some(isTelling) ? 500 * matched - 50 * (words.length - matched) : 0;
}

function isSlip(typed: string, word: string): boolean {
  return word.length >= 5 && isSingleEditTypo(typed, word);
}

/** The catalogue by name, so that equal scores stand in that order. */
const getEntries = lazy(() =>
  CONNECTED_MIL_PANTRY_CATALOG.map((row) => {
    const key = normalizeConnectedMilKey(row.name);
    const { ingredientId, name: ingredientName, category, subCategory: subcategory } = row;
    return { key, words: listWords(key), suggestion: { ingredientId, ingredientName, category, subcategory } };
  })
    .filter(({ key }) => key !== "")
    .sort((a, b) => compareNames(a.suggestion.ingredientName, b.suggestion.ingredientName)),
);

function listWords(key: string): string[] {
  return key.split(" ").filter((word) => word.length > 1 && !CATALOGUE_SUGGESTION_STOP_WORDS.has(word));
}
