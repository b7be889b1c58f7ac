import { CONNECTED_MIL_RETIRED_INGREDIENTS } from "../../src/catalogue/catalogueData";
import { type Food, type FoodSource, ID_RANGE, readFoods } from "../../src/catalogue/data/readFoods";

/** Puts a number before every ingredient that has none yet. A number is given once and never moves. */
export function giveIds(sources: readonly FoodSource[]): FoodSource[] {
  const read = sources.map((source) => ({ source, foods: readFoods(source).foods }));
  const retired = CONNECTED_MIL_RETIRED_INGREDIENTS.map((row) => Number(row.retiredIngredientId.slice("ING-".length)));
  const taken = new Set([...retired, ...read.flatMap(({ foods }) => foods.map((food) => food.number))]);
  return read.map(({ source, foods }) => giveIdsFromRange(source, foods, taken));
}

function giveIdsFromRange({ file, text }: FoodSource, foods: readonly Food[], taken: Set<number>): FoodSource {
  const [, first, last] = ID_RANGE.exec(text) ?? [];
  const lines = text.split("\n");
  let next = Number(first);
  for (const food of foods) {
    if (food.number !== 0) continue;
    while (taken.has(next)) next++;
    if (!(next <= Number(last))) throw new Error(`${file}: no number is left between ${first} and ${last}`);
    taken.add(next);
    lines[food.line - 1] = `${String(next).padStart(4, "0")} ${lines[food.line - 1]}`;
  }
  return { file, text: lines.join("\n") };
}
