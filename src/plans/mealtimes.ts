import { indexFirst } from "../base/groups";
import { collapseSpaces } from "../base/text";
import { getMealtimeKey, isValidPlanDate } from "./planGuards";
import type { RecipeOccasion } from "./planRecords";

/** The columns of a meal plan's timetable, in order. */
export function getOrderedMealtimes(plan: RecipeOccasion): string[] {
  const names = [
    ...(plan.mealtimes ?? plan.mealNames ?? []),
    ...(plan.meals ?? []).filter(({ date }) => isValidPlanDate(date)).map(({ name }) => name),
  ];
  const columns = indexFirst(names.map(collapseSpaces), getMealtimeKey);
  const first = (plan.mealtimeOrder ?? []).map(getMealtimeKey).filter((key) => columns.has(key));
  return [...new Set([...first, ...columns.keys()])].map((key) => columns.get(key)!);
}

/** The mealtimes that stand in these fields: "Lunch, dinner" are two. */
export function listTypedMealtimes(fields: readonly string[]): string[] {
  return fields.flatMap((text) => {
    const names = text.split(",").map(collapseSpaces).filter(Boolean);
    return names.length > 0 ? names : "";
  });
}
