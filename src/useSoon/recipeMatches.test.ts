import { expect, test } from "vitest";
import type { PantryItem } from "../pantry/pantryRecords";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { ownPantryItem, pantryItem, recipeOf } from "../recipes/testing";
import type { PackageDateReminder } from "../stock/packageDateReminders";
import { findUseSoonRecipeMatches } from "./recipeMatches";

const TODAY = "2027-03-05";
const [YESTERDAY, TOMORROW] = ["2027-03-04", "2027-03-06"];

/** A package of an item that is due, by its expiry date or its best-before date. */
function dated(
  { id, name, unit }: PantryItem,
  quantity: number,
  dates: Pick<PackageDateReminder, "expiryDate" | "bestBeforeDate">,
): PackageDateReminder {
  const date = dates.bestBeforeDate ?? dates.expiryDate!;
  return {
    transactionId: `${id} ${date}`,
    ingredientId: id,
    ingredientName: name,
    productName: "",
    quantity,
    unit,
    dateKind: dates.bestBeforeDate ? "best-before" : "expiry",
    date,
    daysUntil: date < TODAY ? -1 : 1,
    status: "warning",
    occurredAt: "",
    ...dates,
  };
}

const recipe = (title: string, lines: readonly string[]) => recipeOf(lines, { id: title, title });

function find(pantryItems: readonly PantryItem[], lots: readonly PackageDateReminder[], recipes: SavedRecipe[]) {
  const question = { lots, allDateLots: lots, pantryItems, recipes, today: TODAY, servings: 4 };
  return findUseSoonRecipeMatches(question).map((match) => [
    match.recipe.source.title,
    match.recipe.availabilityFilter,
    ...match.ingredients.map(({ name, reviewBestBefore }) => name + (reviewBestBefore ? "?" : "")),
  ]);
}

test("of 1 kg that has expired in part, the rest makes a recipe ready; expired stock counts off once", () => {
  const mince = pantryItem("Beef Mince", 1000);
  const lots = [dated(mince, 400, { expiryDate: YESTERDAY }), dated(mince, 600, { expiryDate: TOMORROW })];
  const recipes = [recipe("Bolognese", ["600 g beef mince"]), recipe("Feast", ["700 g beef mince"])];
  expect(find([mince], lots, recipes)).toEqual([
    ["Bolognese", "ready", "Beef Mince"],
    ["Feast", "one-away", "Beef Mince"],
  ]);
});

test("nobody is led to food that has expired, though the recipe would use up something else", () => {
  const [mince, milk] = [pantryItem("Beef Mince", 500), pantryItem("Milk", 1000)];
  const lots = [dated(mince, 500, { expiryDate: YESTERDAY }), dated(milk, 1000, { expiryDate: TOMORROW })];
  const recipes = [
    recipe("Moussaka", ["500 g beef mince", "200 ml milk"]),
    recipe("Pancakes", ["200 ml milk", "1 kg plain flour"]),
    recipe("Milk rice", ["500 ml milk"]),
    recipe("Toast", ["2 slices bread"]),
  ];
  expect(find([mince, milk], lots, recipes)).toEqual([
    ["Milk rice", "ready", "Milk"],
    ["Pancakes", "one-away", "Milk"],
  ]);
});

test("a recipe uses what readiness finds for it: lemons give their juice, eggs their yolks, own names their item", () => {
  const lemons = pantryItem("Lemon", 500);
  const eggs = pantryItem("Eggs", 6);
  const sauce = ownPantryItem("Ouma's sauce", 300, "g");
  const lots = [lemons, eggs, sauce].map((item) => dated(item, item.quantity, { expiryDate: TOMORROW }));
  const recipes = [
    recipe("Lemonade", ["juice of 1 lemon"]),
    recipe("Custard", ["3 egg yolks"]),
    recipe("Braai", ["100 g Ouma's sauce"]),
  ];
  const found = find([lemons, eggs, sauce], lots, recipes).map(([title, , ...names]) => [title, ...names]);
  expect(found.sort()).toEqual([
    ["Braai", "Ouma's sauce"],
    ["Custard", eggs.name],
    ["Lemonade", "Lemon"],
  ]);
});

test("past its best-before date food still counts, to be looked at first", () => {
  const yoghurt = pantryItem("Plain Yoghurt", 500);
  const lots = [dated(yoghurt, 500, { bestBeforeDate: YESTERDAY, expiryDate: "2027-03-12" })];
  expect(find([yoghurt], lots, [recipe("Raita", ["200 g plain yoghurt"])])).toEqual([
    ["Raita", "ready", "Plain Yoghurt?"],
  ]);
});
