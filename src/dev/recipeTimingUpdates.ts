import { areDistinct, isOneOf, isRecord, isText } from "../base/guards";
import { mapChanged } from "../base/reuse";
import type { RecipeTiming } from "../parsing/parsedRecords";
import type { RecipeTimingSource, SavedRecipe } from "../recipes/recipeRecords";
import { normalizeRecipeTiming } from "../recipes/recipeTimings";

export const RECIPE_TIMING_FIELDS = ["prepMinutes", "cookMinutes", "totalMinutes"] as const;
type TimingField = (typeof RECIPE_TIMING_FIELDS)[number];

/** Times that somebody has verified against a recipe's source. */
interface RecipeTimingUpdate {
  readonly recipeId: string;
  /** These take the update's value; all others keep theirs, and only gaps are filled. */
  readonly replaceFields: readonly TimingField[];
  readonly clearFields: readonly TimingField[];
  readonly minutes: Readonly<Partial<Record<TimingField, number>>>;
  readonly timingSource?: RecipeTimingSource;
}

/** Reads the text that the developer has edited. Throws the sentence that refuses it. */
export function readTimingUpdates(text: string): RecipeTimingUpdate[] {
  const list: unknown = JSON.parse(text);
  if (!Array.isArray(list)) throw new Error("The update must be a JSON array.");
  const rows = list.map((row) => (isRecord(row) ? row : {}));
  const ids = rows.map(({ recipeId }) => String(recipeId ?? "").trim());
  if (ids.includes("")) throw new Error("Every update requires a recipe ID.");
  if (!areDistinct(ids)) throw new Error("Duplicate recipe IDs are not allowed.");
  return rows.map((row) => {
    const recipeId = String(row.recipeId);
    const [replaceFields, clearFields] = [row.replaceFields, row.clearFields].map((names) => {
      const fields: unknown[] = names === undefined ? [] : [names].flat();
      if (fields.every((name) => isOneOf(name, RECIPE_TIMING_FIELDS))) return fields;
      throw new Error(`Unknown timing field in update for ${recipeId}.`);
    }) as [TimingField[], TimingField[]];
    if (!areDistinct(replaceFields) || !areDistinct(clearFields)) {
      throw new Error(`Duplicate field instruction in update for ${recipeId}.`);
    }
    if (replaceFields.some((name) => clearFields.includes(name))) {
      throw new Error(`A field cannot be replaced and cleared in the same update for ${recipeId}.`);
    }
    const given = RECIPE_TIMING_FIELDS.flatMap((name) =>
      isWholeMinutes(row[name]) ? [[name, row[name]] as const] : [],
    );
    const minutes: RecipeTimingUpdate["minutes"] = Object.fromEntries(given);
    if (replaceFields.some((name) => minutes[name] === undefined)) {
      throw new Error(`Every replacement field requires a positive whole-minute value for ${recipeId}.`);
    }
    const timingSource = isText(row.timingSource) ? { timingSource: row.timingSource as RecipeTimingSource } : {};
    return { recipeId, replaceFields, clearFields, minutes, ...timingSource };
  });
}

function isWholeMinutes(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) > 0;
}

/**
 * Puts the times into the recipes as they stand. Every recipe has to be in the backup, so that nothing is changed that
 * couldn't be had back.
 */
export function applyTimingUpdates(
  recipes: readonly SavedRecipe[],
  updates: readonly RecipeTimingUpdate[],
  backupIds: ReadonlySet<string>,
) {
  const ids = new Set(recipes.map(({ id }) => id));
  const unknown = updates.filter(({ recipeId }) => !ids.has(recipeId)).map(({ recipeId }) => recipeId);
  if (unknown.length > 0) throw new Error(`Unknown recipe IDs: ${unknown.join(", ")}`);
  const missing = recipes.find(({ id }) => !backupIds.has(id));
  if (missing) throw new Error(`Recipe ${missing.id} is missing from the pre-change backup.`);
  const byRecipe = new Map(updates.map((update) => [update.recipeId, update]));
  let changedFields = 0;
  let changedRecipes = 0;
  const changed = mapChanged(recipes, (recipe) => {
    const update = byRecipe.get(recipe.id);
    const timing = update && normalizeRecipeTiming(updateTiming(recipe.timing ?? {}, update));
    if (!timing) return recipe;
    const fields = RECIPE_TIMING_FIELDS.filter((name) => timing[name] !== recipe.timing?.[name]).length;
    if (fields === 0) return recipe;
    changedFields += fields;
    changedRecipes += 1;
    const [own, given] = [recipe.timingSource, update.timingSource];
    const source = update.replaceFields.length > 0 ? given || own : own || given;
    return { ...recipe, timing, timingSource: source || "imported-text" };
  });
  return { recipes: changed, changedFields, changedRecipes };
}

function updateTiming(timing: RecipeTiming, { replaceFields, clearFields, minutes }: RecipeTimingUpdate): RecipeTiming {
  const fields = RECIPE_TIMING_FIELDS.filter((name) => !clearFields.includes(name)).flatMap((name) => {
    const value = replaceFields.includes(name) ? minutes[name] : timing[name] || minutes[name];
    return value ? [[name, value] as const] : [];
  });
  return Object.fromEntries(fields);
}
