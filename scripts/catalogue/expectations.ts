// What recipes and stored kitchens rely on. The rows that must stay as they are stand in keptRows.jsonl.

/** Ingredients that follow one another in the tables. */
export const NEIGHBOURS = [
  ["00 Flour", "10-Minute Wholegrain Rice", "2 Minute Noodles Beef"],
  ["All Bran", "All-Purpose Flour", "All-Purpose Seasoning", "Allspice"],
  ["Brötchen", "Brown Bread"],
];

/** Ingredients and what recipes also call them. */
export const EXPECTED_PHRASES: Record<string, string[]> = {
  "All-Purpose Flour": ["flour", "plain flour"],
  "White Sugar": ["sugar"],
  "Sunflower Oil": ["oil", "vegetable oil"],
  "Sponge Finger": ["lady fingers", "ladyfingers"],
  Okra: ["ladies' fingers", "lady's fingers"],
  "Chicken Drumstick": ["drumsticks"],
  "Bell Pepper": ["peppers"],
  "Onion Soup Powder": ["brown onion soup"],
  "Pickled Beetroot": ["pickled beets"],
  "Chicken Stock Cube": ["chicken powder"],
  "Lemon Leaf": ["lemon leaves", "naartjie leaves"],
  "Instant Noodles": ["2 minute noodles"],
  "Sugar Beans": ["beans"],
  Milk: ["milk", "full cream milk", "whole milk"],
  "Whole Chicken": ["chicken"],
  "Chicken Thigh": ["chicken thigh"],
  "Chicken Breast": ["chicken breasts"],
  "Chicken Stock": ["chicken broth"],
  Tomato: ["tomato"],
  Sweetcorn: ["mielies"],
  Quiche: ["quiches"],
  "Chopped Tomato": ["chopped tomatoes"],
  "Cherry Tomato": ["cherry tomatoes"],
  Onion: ["brown-onion"],
  "Yellow Pepper": ["yellow pepper"],
  "Flavoured Yoghurt": ["flavored yogurt", "flavored yoghurt", "fruit yoghurt", "strawberry yoghurt"],
  Garlic: ["garlic clove"],
  Water: ["tap water", "boiling water", "ice water", "bottled water", "mineral water", "still water"],
  Egg: ["large eggs", "free range eggs", "free-range eggs"],
  "Egg White": ["free range egg whites"],
  "Egg Yolk": ["free-range egg yolks"],
  "Ground Cinnamon": ["cinnamon powder", "cinnamon"],
  "Basil (Dried)": ["dried basil"],
  "Coriander Leaf": ["cilantro", "coriander"],
  "Spring Onion": ["scallions", "green onions"],
  Courgette: ["zucchini", "baby marrow"],
  Eggplant: ["aubergine", "brinjal"],
  "Double Cream": ["heavy cream", "double cream"],
  "Salt and Pepper": ["salt & pepper"],
};

/** Everyday words that must find some ingredient. */
export const KNOWN_WORDS =
  "ginger, spinach, celery, raisins, nuts, orange, mayonnaise, yoghurt, sour cream, cream cheese, cheddar cheese, bay leaf, curry leaf, sesame seed, red wine, beer, beef, sparkling water".split(
    ", ",
  );

/** Words of recipes that are no ingredient, and flavours that only the yoghurt rule may make. */
export const UNKNOWN_WORDS =
  "to taste, garnish, optional, strawberry yoghurt, seasoning to taste, cup, tablespoon, tbsp, gram, kg, handful, pinch, and, or, with, of, for, fresh, chopped, large, dried, ground, sliced, packet, tin, can, jar, slice, bunch".split(
    ", ",
  );
