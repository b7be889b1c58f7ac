import { readFileSync } from "node:fs";

// Prints measured household portions of foods: `tsx scripts/catalogue/measures.ts carrot raw`. They come from the
// public-domain USDA National Nutrient Database for Standard Reference, release 28.
const TABLE = new URL("householdMeasures.tsv", import.meta.url);

const words = process.argv.slice(2).map((word) => word.toLowerCase());
const portions = new Map<string, string[]>();
for (const row of readFileSync(TABLE, "utf8").split("\n").slice(1)) {
  const [, food = "", amount, measure, grams] = row.split("\t");
  if (!words.every((word) => food.toLowerCase().includes(word))) continue;
  portions.set(food, [...(portions.get(food) ?? []), `${amount} ${measure} ${grams} g`]);
}
// Short names are the plain foods.
for (const [food, measures] of [...portions].sort(([a], [b]) => a.length - b.length).slice(0, 25)) {
  console.log(`${food}: ${measures.join("; ")}`);
}
