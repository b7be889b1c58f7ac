import { expect, test } from "vitest";
import { compareCost } from "../../testing/processorTime";
import { isIngredientDescriptorWord } from "./ingredientWords";
import {
  findConnectedMilIngredientRecipeTextMatch,
  findConnectedMilIngredientSpan,
  hasConnectedMilRecipeFormConflict,
} from "./recipeTextMatch";
import { buildTestCatalogue } from "./testCatalogue";

const catalogue = buildTestCatalogue(
  {
    beef: "Beef",
    beet: "Canned Beet",
    butter: "Butter",
    buttermilk: "Buttermilk",
    brownSugar: "Brown Sugar",
    chicken: "Chicken",
    chickenBreast: "Chicken Breast",
    cilantro: "Cilantro",
    cinnamon: "Ground Cinnamon",
    cream: "Cream",
    dillSeed: "Dill Seed",
    dillWeed: "Dill Weed",
    culantro: "Culantro",
    egg: "Egg",
    flavoured: "Flavoured Yoghurt",
    strawberry: "Strawberry",
    peach: "Peach",
    greenTea: "Green Tea",
    millet: "Millet",
    mustard: "Mustard",
    oil: "Olive Oil",
    onion: "Onion",
    paprika: "Paprika",
    parsley: "Parsley",
    pepper: "Pepper",
    plain: "Plain Yoghurt",
    redWine: "Red Wine",
    salt: "Salt",
    tuna: "Canned Tuna",
  },
  [
    ["oil", "Oil"],
    ["plain", "Yoghurt"],
    ["tuna", "Tuna"],
    ["plain", "Coconut Yoghurt"],
  ],
  [
    ["cream", "Cream Cheese"],
    ["cream", "Sour Cream"],
    ["mustard", "Mustard Powder"],
    ["brownSugar", "Brown Suger"],
  ],
  {
    culantro: "Fresh Herbs",
    paprika: "Spices & Seasonings",
    mustard: "Spices & Seasonings",
    onion: "Vegetables",
    pepper: "Spices & Seasonings",
  },
);

const match = (phrase: string) => findConnectedMilIngredientRecipeTextMatch(phrase, catalogue);

/** The ingredient, and the words beside it with the initial of their kind. */
function read(phrase: string): string {
  const found = match(phrase);
  if (!found) return "nothing";
  const others = found.residuals?.map(({ word, kind }) => `${word}:${kind.slice(0, 3)}`) ?? ["all"];
  return [found.identity.ingredientId, ...others].join(" ");
}

test.each([
  // The whole phrase.
  ["Brown sugars", "brownSugar all"],
  ["?!", "nothing"],
  // One ingredient among other words.
  ["chicken breast, diced", "chickenBreast diced:pre"],
  ["salt and pepper", "nothing"],
  ["salt, sea salt", "nothing"],
  ["Acme butter", "nothing"],
  ["an onion", "nothing"],
  ["2x400g tins of tuna in brine packed", "tuna 2x400g:mea tins:mea of:con in:mea brine:pre packed:pre"],
  ["heaped tbsp paprika", "paprika heaped:mea tbsp:mea"],
  ["very heaped tbsp paprika", "paprika very:pre heaped:mea tbsp:mea"],
  ["heaped bowls paprika", "nothing"],
  ["salt to taste", "salt to:pur taste:pur"],
  ["oil for frying", "oil for:pur frying:pur"],
  ["2 tbsp oil for frying", "oil 2:mea tbsp:mea for:con frying:pre"],
  ["8 fl oz cream", "cream 8:mea fl:mea oz:mea"],
  ["chicken per 2 kg", "chicken per:mea 2:mea kg:mea"],
  ["pot of 2 cups cream", "cream pot:pac of:con 2:mea cups:mea"],
  ["cream pot", "nothing"],
  ["Italian parsley", "parsley italian:pre"],
  ["Italian butter", "nothing"],
  ["sliced onion", "onion sliced:pre"],
  ["free-range, family-size chicken", "chicken free:pre range:pre family:pre size:pre"],
  ["range chicken", "nothing"],
  ["2 tablespon butter", "butter 2:mea tablespon:mea"],
  ["millet butter", "nothing"],
  // A word beside the name may make another food of it.
  ["pickled onions", "nothing"],
  ["onions, sliced and pickled", "onion sliced:pre and:con pickled:pre"],
  ["chicken-style pieces", "nothing"],
  ["chicken eggs", "nothing"],
  ["fish oil", "nothing"],
  ["onion steaks", "nothing"],
  // Free of something is another food, too, unless its aisle never holds that.
  ["dairy-free butter", "nothing"],
  ["butter without nuts", "nothing"],
  ["sliced gluten-free onion", "onion sliced:pre"],
  // Longer forms that are other ingredients.
  ["250 g cream cheese", "nothing"],
  ["cream or sour cream", "nothing"],
  // Flavours of yoghurt.
  ["Strawberry Yogurt", "flavoured all"],
  ["peach yoghurt", "flavoured all"],
  ["sunny lane yoghurt", "nothing"],
  ["2 cups nonfat yoghurt", "plain 2:mea cups:mea nonfat:pre"],
  ["oat yoghurt", "nothing"],
  ["1 cup yoghurt", "plain 1:mea cup:mea"],
  ["1 cup of yoghurt", "plain 1:mea cup:mea of:con"],
  // Powders.
  ["cinnamon powder", "cinnamon all"],
  ["paprika powder", "paprika all"],
  ["onion powder", "nothing"],
  ["mustard powder", "nothing"],
  // Misspelled words.
  ["chiken breast", "chickenBreast all"],
  ["brown suger", "nothing"],
  ["2 cups brwon sugar", "brownSugar 2:mea cups:mea"],
  ["red vine", "nothing"],
  ["canned tuma", "tuna all"],
  ["canned beef", "beef canned:pre"],
  ["fresh cilantro", "cilantro fresh:pre"],
  ["olibe oil", "nothing"],
  ["chiken breats", "nothing"],
  ["paprica", "nothing"],
  ["paprica spice", "paprika all"],
  ["paprica vegetable", "nothing"],
  ["fresh dill weed", "dillWeed fresh:pre"],
])("reads %j as %s", (phrase, expected) => {
  expect(read(phrase)).toBe(expected);
});

test("a page taken for a phrase finds nothing, and costs no more than its phrases", () => {
  const phrases = ["egg ", "paprica spice ", "butter or salted ", "1 "];
  const matchPages = () => {
    for (const phrase of phrases) expect(match(phrase.repeat(5000))).toBeUndefined();
  };
  const matchPhrases = () => {
    for (let at = 0; at < 5000; at += 1) for (const phrase of phrases) match(`${phrase}${at}`);
  };
  expect(compareCost(matchPages, matchPhrases)).toBeLessThan(5);
});

test("a match tells where the name stands", () => {
  expect(match("2 large eggs, beaten egg")).toBeUndefined();
  expect(match("2 large eggs")).toMatchObject({ words: ["2", "large", "eggs"], start: 2, length: 1 });
});

test.each([
  ["cream", "250 g cream cheese", true],
  ["cream", "sour cream or cream", true],
  ["cream", "Cream or sour cream", false],
  ["cream", "cheese", false],
  ["cream", "", false],
  ["butter", "butter cream cheese", false],
  ["constructor", "cream cheese", false],
])("%s is another ingredient in %j: %s", (id, text, expected) => {
  expect(hasConnectedMilRecipeFormConflict(id, text, catalogue)).toBe(expected);
});

test("a span is found among unknown words, unless they make another ingredient of it", () => {
  const span = (phrase: string) => findConnectedMilIngredientSpan(phrase, catalogue);
  expect(span("ACME Finest Chicken Breast 500g")).toMatchObject({
    identity: { ingredientId: "chickenBreast" },
    start: 2,
  });
  expect(span("butter ACME butter")).toMatchObject({ start: 0, length: 1 });
  expect(span("ACME chiken breast")).toBeUndefined();
  expect(span("ACME cream 500g, cheese")).toBeUndefined();
  expect(span("")).toBeUndefined();
});

test("descriptor words may be built with a hyphen", () => {
  for (const word of ["chopped", "family-size", "Greek-Style"]) expect(isIngredientDescriptorWord(word)).toBe(true);
  for (const word of ["Chopped", "-style", "size-family", "constructor"]) {
    expect(isIngredientDescriptorWord(word)).toBe(false);
  }
});
