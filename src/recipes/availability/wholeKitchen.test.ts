import { expect, test } from "vitest";
import { calculateRecipeMatchSummary } from "../readiness";
import { pantryItem, recipeOf } from "../testing";

const STOCK = `
  Onion 1000, Garlic 100, Potato 2000, Carrot 600, Celery 300, Tomato 500, Bell Pepper 300, Spinach 200, Broccoli 300,
  Lemon 150, Apple 600, Banana 400, Frozen Peas 500, Cucumber 300, Ginger 100, Parsley 30, Basmati Rice 1000,
  Spaghetti 500, Penne 400, Red Lentils 500, Kidney Beans 410, Chickpeas 400, Chopped Tomato 800, Tomato Paste 100,
  Couscous 500, Oats 1000, Brown Bread 700, All-Purpose Flour 1000, White Sugar 1000, Brown Sugar 400, Baking Powder 100,
  Dried Yeast 20, Cocoa Powder 100, Vanilla Extract 50, Walnut 100, Raisins 200, Egg 12, Milk 2000, Butter 500,
  Cheddar 400, Parmesan 100, Greek Yoghurt 500, Double Cream 250, Chicken Breast 600, Beef Mince 500, Bacon 250,
  Hake 400, Canned Tuna 170, Pork Sausage 400, Olive Oil 500, Apple Cider Vinegar 300, Soy Sauce 150, Honey 300,
  Dijon Mustard 100, Tomato Sauce 300, Mayonnaise 300, Peanut Butter 300, Fruit Chutney 300, Coconut Milk 400,
  Red Wine 750, Paprika 40, Cumin 40, Curry Powder 50, Oregano (Dried) 10, Ground Cinnamon 30, Bay Leaf 5,
  Chilli Flakes 20, Ground Turmeric 30, Chicken Stock Cube 60, Baby Potato 0`;
const pantry = STOCK.split(",").map((entry) => {
  const [, name = "", quantity] = /^\s*(.+) (\d+)$/.exec(entry) ?? [];
  return pantryItem(name, Number(quantity));
});

/** What a cook would say of each recipe who opens these cupboards, and so what there is to buy. */
test.each<[title: string, lines: string, toBuy: string[]]>([
  [
    "Bolognese",
    `500g mince | 1 onion, finely chopped | 2 cloves garlic, crushed | 1 carrot, grated | 1 stick celery | 2 tbsp oil |
     1 tin chopped tomatoes | 2 tbsp tomato puree | 150ml red wine | 1 tsp dried oregano | 400g pasta |
     grated parmesan, to serve | salt and pepper`,
    [],
  ],
  [
    "Chicken curry",
    `500g chicken, diced | 1 large onion | thumb-sized piece of ginger | 2 tbsp curry powder | 1 can coconut milk |
     400g can chickpeas, drained | 200g spinach | 2 cups cooked rice | 1 tbsp vegetable oil | 1 red chilli`,
    ["Chilli Pepper"],
  ],
  [
    "Banana bread",
    `3 ripe bananas, mashed | 1/3 cup melted butter | 3/4 cup sugar | 1 egg, beaten | 1 tsp vanilla | 1 tsp baking soda |
     pinch of salt | 1 1/2 cups flour | 50g chopped nuts`,
    ["Baking Soda"],
  ],
  [
    "Fish pie",
    `400g white fish | 1kg potatoes, peeled | 500ml milk | 50g butter | 50g plain flour | 100g cheese, grated |
     1 cup peas | 2 eggs, hard-boiled | 1 bay leaf | freshly ground black pepper`,
    [],
  ],
  [
    "Lentil soup",
    `1 tbsp oil | 1 onion | 2 carrots | 2 sticks celery | 200g lentils | 1.2 litres stock | 1 tin tomatoes | 1 tsp cumin |
     juice of 1/2 lemon | yoghurt, to serve`,
    [],
  ],
  [
    "Pancakes",
    "1 cup flour | 1 cup milk | 1 egg | 2 tbsp sugar | 1 tbsp baking powder | 1/4 tsp salt | butter for frying | maple syrup",
    ["Maple Syrup"],
  ],
  [
    "Greek salad",
    `1 cucumber | 3 tomatoes | 1/2 red onion | 200g feta | 100g olives | 3 tbsp olive oil | 1 tbsp vinegar |
     1 tsp dried oregano`,
    ["Red Onion", "Feta", "Black Olive"],
  ],
  [
    "Chilli con carne",
    `1 lb ground beef | 1 onion, diced | 2 bell peppers | 2 cloves of garlic | 1 tsp chilli powder | 1 tsp paprika |
     1 tin of beans | 2 tins tomatoes | 1 stock cube`,
    ["Chilli Powder"],
  ],
  ["Carbonara", "350g spaghetti | 150g pancetta | 3 egg yolks | 50g parmesan | black pepper", ["Pancetta"]],
  [
    "Sausages from the oven",
    "8 sausages | 500g baby potatoes | 2 onions, cut in wedges | 2 apples | 1 tbsp mustard | 1 tbsp honey | 2 tbsp oil",
    ["Baby Potato", "Pork Sausage"],
  ],
  [
    "Chocolate cake",
    `200g butter, softened | 200g sugar | 4 large eggs | 175g self-raising flour | 50g cocoa powder | 3 tbsp milk |
     200ml cream | 1 tbsp icing sugar`,
    ["Self-Raising Flour", "Icing Sugar"],
  ],
])("%s", (_title, lines, toBuy) => {
  const recipe = recipeOf(lines.split("|").map((line) => line.trim()));
  const { missingIngredients, partialIngredients, canMakeNow } = calculateRecipeMatchSummary(recipe, pantry, 4);
  expect([...missingIngredients, ...partialIngredients].map(({ name }) => name)).toEqual(toBuy);
  expect(canMakeNow).toBe(toBuy.length === 0);
});
