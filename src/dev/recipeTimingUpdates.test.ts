import { expect, test } from "vitest";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { applyTimingUpdates, readTimingUpdates } from "./recipeTimingUpdates";

const recipe = (id: string, timing?: object) => ({ id, title: id, timing }) as unknown as SavedRecipe;
const RECIPES = [recipe("soup", { prepMinutes: 10 }), recipe("bread")];
const BACKUP = new Set(["soup", "bread"]);

function apply(updates: unknown) {
  return applyTimingUpdates(RECIPES, readTimingUpdates(JSON.stringify(updates)), BACKUP);
}

const REFUSED: readonly (readonly [updates: unknown, sentence: string])[] = [
  [{ recipeId: "soup" }, "The update must be a JSON array."],
  [[{ recipeId: " " }], "Every update requires a recipe ID."],
  [[{ recipeId: "soup" }, { recipeId: "soup " }], "Duplicate recipe IDs are not allowed."],
  [[{ recipeId: "soup " }], "Unknown recipe IDs: soup "],
  [[{ recipeId: "soup", clearFields: ["title"] }], "Unknown timing field in update for soup."],
  [
    [{ recipeId: "soup", clearFields: ["cookMinutes", "cookMinutes"] }],
    "Duplicate field instruction in update for soup.",
  ],
  [
    [{ recipeId: "soup", replaceFields: ["cookMinutes"], clearFields: ["cookMinutes"], cookMinutes: 5 }],
    "A field cannot be replaced and cleared in the same update for soup.",
  ],
  ...[12.5, "15", 0, undefined].map((cookMinutes): [unknown, string] => [
    [{ recipeId: "soup", replaceFields: ["cookMinutes"], cookMinutes }],
    "Every replacement field requires a positive whole-minute value for soup.",
  ]),
];
test.each(REFUSED)("%j is refused", (updates, sentence) => {
  expect(() => apply(updates)).toThrow(sentence);
});

test("verified times replace what they name, fill gaps, and never empty a recipe", () => {
  const { recipes, ...counts } = apply([
    { recipeId: "soup", prepMinutes: 99, replaceFields: ["cookMinutes"], cookMinutes: 20, timingSource: "user" },
    { recipeId: "bread", totalMinutes: 60 },
  ]);
  expect(counts).toEqual({ changedFields: 2, changedRecipes: 2 });
  expect(recipes).toMatchObject([
    { title: "soup", timing: { prepMinutes: 10, cookMinutes: 20 }, timingSource: "user" },
    { title: "bread", timing: { totalMinutes: 60 }, timingSource: "imported-text" },
  ]);
  const clearFields = ["prepMinutes", "cookMinutes", "totalMinutes"];
  expect(apply([{ recipeId: "soup", clearFields }])).toEqual({ recipes: RECIPES, changedFields: 0, changedRecipes: 0 });
});

test("nothing is changed that the backup lacks", () => {
  expect(() => applyTimingUpdates(RECIPES, [], new Set(["soup"]))).toThrow("Recipe bread is missing");
});
