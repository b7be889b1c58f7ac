import { memoizeByObject } from "../base/memo";
import type { SavedRecipe } from "./recipeRecords";

export const MEAL_TIMES = [
  "breakfast",
  "elevenses",
  "brunch",
  "lunch",
  "afternoon-tea",
  "dinner",
  "supper",
  "snacktime",
] as const;
export type MealTime = (typeof MEAL_TIMES)[number];
/** "all" stands for no choice of a meal. */
export type MealTimeFilter = MealTime | "all";

/** The meal that Home offers recipes for, and the one that takes recipes that suit no other. */
export const DEFAULT_MEAL_TIME: MealTime = "dinner";

/** How well a recipe suits a meal, by the words of its title, filing and ingredients; 0 for not at all. */
export function scoreRecipeForMealTime(recipe: SavedRecipe, mealTime: MealTimeFilter): number {
  return mealTime === "all" ? 1 : scoresOf(recipe)[mealTime];
}

export function recipeMatchesMealTime(recipe: SavedRecipe, mealTime: MealTimeFilter): boolean {
  return scoreRecipeForMealTime(recipe, mealTime) > 0;
}

/** The best for the meal first; among equals, the better dinner. */
export function sortRecipesByMealTime(recipes: readonly SavedRecipe[], mealTime: MealTimeFilter): SavedRecipe[] {
  const compare = (a: SavedRecipe, b: SavedRecipe, meal: MealTimeFilter) =>
    scoreRecipeForMealTime(b, meal) - scoreRecipeForMealTime(a, meal);
  return [...recipes].sort((a, b) => compare(a, b, mealTime) || compare(a, b, DEFAULT_MEAL_TIME));
}

type Scores = Record<MealTime, number>;

const scoresOf = memoizeByObject((recipe: SavedRecipe): Scores => {
  const text = readRecipeText(recipe);
  const scores: Scores = { ...NO_SCORES };
  const add = (points: Partial<Scores>) => {
    for (const meal of MEAL_TIMES) scores[meal] += points[meal] ?? 0;
  };
  for (const { isIn, points } of MEAL_TIME_KEYWORDS) if (isIn(text)) add(points);
  const groups = new Set(WORD_GROUPS.filter(({ words }) => words.some((isIn) => isIn(text))).map(({ name }) => name));
  for (const { of, without = "", points } of COMBINATIONS) {
    if (of.every((group) => groups.has(group)) && !groups.has(without)) add(points);
  }
  if (scores.breakfast > 0 && scores.lunch > 0) add({ brunch: 3 });
  if (MEAL_TIMES.every((meal) => scores[meal] === 0)) add({ [DEFAULT_MEAL_TIME]: 1 });
  return scores;
});

const NO_SCORES = Object.fromEntries(MEAL_TIMES.map((meal) => [meal, 0])) as Scores;

interface RecipeText {
  readonly whole: string;
  readonly words: ReadonlySet<string>;
}

function readRecipeText(recipe: SavedRecipe): RecipeText {
  const { title, category, userFolder, tags, notes, importSourceNotes, ingredients } = recipe;
  const rows = ingredients.map(({ name, component = "", notes }) => `${name} ${component} ${notes}`);
  const whole = [title, category, userFolder, ...tags, notes, importSourceNotes, ...rows].join(" ").toLowerCase();
  return { whole, words: new Set(whole.match(/[a-z0-9]+/g)) };
}

type WordTest = (text: RecipeText) => boolean;

/** Finds whole words only: "eggs" is no "egg". */
function findWord(word: string): WordTest {
  const [first = "", ...others] = word.split(/[ -]/);
  if (others.length === 0) return ({ words }) => words.has(word);
  const phrase = new RegExp(`(?<![a-z0-9])${word}(?![a-z0-9])`);
  return ({ whole, words }) => words.has(first) && phrase.test(whole);
}

/** "porridge 6" adds six points for the meal where a recipe names porridge. */
const MEAL_TIME_KEYWORDS = readKeywords({
  breakfast:
    "breakfast 8, porridge 6, oatmeal 6, overnight oats 7, granola 5, muesli 5, cereal 5, toast 4, bagel 4, pancake 5, waffle 5, french toast 7, omelette 6, omelet 6, smoothie 4, shakshuka 5",
  elevenses: "elevenses 9, coffee cake 6, rusk 5, biscuit 4, cookie 4, muffin 4, scone 4",
  brunch:
    "brunch 9, quiche 6, frittata 6, avocado toast 7, breakfast burrito 7, eggs benedict 8, pancake 3, waffle 3, omelette 3, omelet 3",
  lunch: "lunch 8, sandwich 7, wrap 7, panini 7, toastie 7, salad 5, soup 5, bowl 4, leftover 4, pita 4",
  "afternoon-tea":
    "afternoon tea 9, linner 8, scone 7, tea cake 7, cake 5, tart 5, pastry 5, biscuit 4, cookie 4, finger sandwich 6",
  dinner:
    "dinner 9, main 7, main course 9, roast 6, curry 6, stew 6, casserole 6, stir fry 6, stir-fry 6, pasta 5, rice 4, noodle 4, potato 4, chicken 4, beef 4, pork 4, lamb 4, mutton 4, fish 4, salmon 4, shrimp 4, prawn 4, seafood 4, taco 4, enchilada 5, burger 4, pizza 5, pie 3",
  supper: "supper 9, late night 6, light meal 5, toast 2, soup 2",
  snacktime:
    "snacktime 9, snack time 9, snack 7, dip 6, chips 5, nuts 5, popcorn 6, cracker 5, crackers 5, trail mix 7, energy bite 7, protein bite 7, bar 3, yoghurt 3, yogurt 3, cottage cheese 3",
});

function readKeywords(lists: Record<MealTime, string>) {
  return MEAL_TIMES.flatMap((meal) =>
    lists[meal].split(", ").map((entry) => {
      const [, word = "", points] = /^(.+) (\d+)$/.exec(entry) ?? [];
      return { isIn: findWord(word), points: { [meal]: Number(points) } };
    }),
  );
}

/** Foods that make a meal together. */
const FOODS = {
  protein: "chicken,beef,pork,lamb,mutton,fish,salmon,tuna,hake,shrimp,prawn,tofu,egg,beans,lentils,chickpeas",
  starch: "rice,pasta,noodle,potato,sweet potato,couscous,quinoa,bread,tortilla,pap,maize meal",
  vegetable:
    "vegetable,broccoli,carrot,spinach,kale,cabbage,cauliflower,peas,corn,tomato,pepper,mushroom,butternut,zucchini,courgette",
  handheld: "sandwich,wrap,panini,toastie,pita,roll,burger",
  bakedSweet: "cake,tart,pastry,cookie,biscuit,muffin,scone,pudding,dessert",
  snack: "dip,chips,nuts,popcorn,cracker,crackers,bar,trail mix,bite",
  breakfastStaple: "oats,oatmeal,granola,muesli,cereal,toast,bagel,smoothie,coffee",
};
const WORD_GROUPS = Object.entries(FOODS).map(([name, words]) => ({ name, words: words.split(",").map(findWord) }));

interface Combination {
  readonly of: readonly (keyof typeof FOODS)[];
  readonly without?: keyof typeof FOODS;
  readonly points: Partial<Scores>;
}

const COMBINATIONS: readonly Combination[] = [
  { of: ["protein", "starch"], points: { dinner: 5 } },
  { of: ["protein", "vegetable"], points: { dinner: 4 } },
  { of: ["starch", "vegetable"], without: "bakedSweet", points: { dinner: 2 } },
  { of: ["handheld"], points: { lunch: 5 } },
  { of: ["handheld", "protein"], points: { dinner: 1 } },
  { of: ["bakedSweet"], points: { "afternoon-tea": 4, snacktime: 2 } },
  { of: ["snack"], points: { snacktime: 5 } },
  { of: ["breakfastStaple"], points: { breakfast: 3 } },
];
