import { lazy } from "../../base/lazy";
import type { ConnectedMilIngredient } from "../../catalogue/catalogueData";
import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";

// Foods that are another one under a second name, or a part of it.

/** Plain, large and free range. */
const HEN_EGGS = ["ING-000459", "ING-000728", "ING-000505"];
const EGG_WHITE_AND_YOLK = ["ING-001646", "ING-001647"];
/** Fine and in flakes. */
const SALTS = ["ING-001444", "ING-000695"];
const AQUAFABA = "ING-001408";
const CHICKPEAS = "ING-000289";

const SAME_FOOD = new Map(
  [
    { ids: [...HEN_EGGS, ...EGG_WHITE_AND_YOLK], servedBy: HEN_EGGS },
    { ids: SALTS, servedBy: SALTS },
    { ids: [AQUAFABA], servedBy: [CHICKPEAS] },
  ].flatMap(({ ids, servedBy }) => ids.map((id) => [id, servedBy] as const)),
);

/** The ingredients that serve for this one as they are; the first is the one to buy. */
export function listSameFoods(ingredientId: string | undefined): readonly string[] {
  return SAME_FOOD.get(ingredientId ?? "") ?? [];
}

/** Foods that always hold one that people may be allergic to. */
const MADE_WITH: readonly (readonly [source: string, foods: string])[] = [
  [
    "Egg",
    `Mayonnaise, Aioli, Tartare Sauce, Hollandaise Sauce, Béarnaise Sauce, Burger Sauce, Caesar Dressing,
    Thousand Island Dressing, Carbonara Sauce, Egg Noodles, Spätzle, Quiche, Egg Powder, Liquid Egg, Liquid Egg White,
    Pickled Egg, Scotch Egg, Eggnog, Egg Liqueur, Lemon Curd, Custard, Meringue, Meringue Powder, Brioche, Sponge Cake,
    Sponge Finger, Yorkshire Pudding`,
  ],
  ["Peanut", "Peanut Butter, Peanut Oil, Peanut Brittle, Peanut Butter Chips, Peanut Butter Cup, Satay Sauce"],
  ["Almond", "Ground Almonds, Almond Butter, Almond Milk, Almond Oil, Marzipan, Marzipan Sweets, Macaron"],
  ["Cashew Nut", "Cashew Butter, Cashew Milk"],
  ["Hazelnut", "Hazelnut Paste, Hazelnut Milk, Hazelnut Oil"],
  ["Pistachio", "Pistachio Paste, Pistachio Ice Cream"],
  ["Walnut", "Pickled Walnut, Walnut Oil"],
];

const getSources = lazy(
  () => new Map(MADE_WITH.flatMap(([source, foods]) => foods.split(/,\s+/).map((food) => [food, source] as const))),
);

/**
 * What a food is or is made from, besides itself: whoever takes no eggs takes no yolks and no mayonnaise. The labels
 * say what it is free of, such as "egg-free".
 */
export function listSourceFoods(
  { ingredientId, ingredientName }: ConnectedMilIngredient,
  labels: readonly string[] = [],
): readonly string[] {
  const source = getSources().get(ingredientName) ?? "";
  const held = labels.includes(`${source.toLowerCase()}-free`) ? "" : source;
  const sourceIds = [resolveConnectedMilIngredientIdentity(held), findFruit(ingredientName)].flatMap(
    (food) => food?.ingredientId ?? [],
  );
  return [...sourceIds, ...[ingredientId, ...sourceIds].flatMap(listSameFoods)];
}

/** The fruit that juice or zest comes from. */
export function findFruit(ingredientName: string): ConnectedMilIngredient | undefined {
  const [, fruit] = /^(.+) (?:Juice|Zest)$/.exec(ingredientName) ?? [];
  return fruit === undefined ? undefined : resolveConnectedMilIngredientIdentity(fruit);
}

/** Which part of a food a name speaks of: one egg gives a white and a yolk, one lemon its juice and its zest. */
export function readFoodPart(name: string): string {
  return /\b(juice|zest|white|yolk)s?$/i.exec(name)?.[1]?.toLowerCase() ?? "";
}
