import { readPageContent } from "../../src/import/pages/pageContent";
import type { RecipeTiming } from "../../src/parsing/parsedRecords";
import { parseDurationMinutes } from "../../src/parsing/recipeTimes";

/** The times of the first recipe that a page describes for search engines. */
export function findRecipeTiming(html: string): RecipeTiming | undefined {
  for (const recipe of readPageContent(html).recipes) {
    const times = Object.entries({
      prepMinutes: parseDurationMinutes(recipe.prepTime),
      cookMinutes: parseDurationMinutes(recipe.cookTime),
      totalMinutes: parseDurationMinutes(recipe.totalTime),
    }).filter(([, minutes]) => minutes !== undefined);
    if (times.length > 0) return Object.fromEntries(times);
  }
  return undefined;
}
