import { uniqueTrimmedStrings } from "../base/guards";
import { createPrefixedId } from "../base/ids";
import { isSameValue } from "../base/sameValue";
import { collapseSpaces } from "../base/text";
import { changePlanDates, createMeals, type DateRefusal, type DateRequest } from "./dateChange";
import { countPlanDays, listPlanDays } from "./planDates";
import { isValidMealNames, isValidMealtimeList, isValidPlanDate } from "./planGuards";
import { DEFAULT_MEAL_NAMES, MAX_PLANNING_RANGE_DAYS, type PlanKind, type RecipeOccasion } from "./planRecords";
import { changePlan, commitPlanningOccasions, isStale, sortPlans } from "./planStore";

// Each operation answers with a status, and changes nothing unless it is the one of success.

export interface NewPlan extends DateRequest {
  readonly kind?: PlanKind;
  readonly mealtimes?: readonly string[];
  readonly excludedIngredientIds?: readonly string[];
}

export type CreateRefusal = "empty" | "duplicate" | Exclude<DateRefusal, "meals-outside-range">;

/** Creates an occasion or a meal plan; a meal plan with a meal for every day and mealtime. */
export function createRecipeOccasion(name: string, plan: NewPlan = {}) {
  return commitPlanningOccasions((plans) => {
    const created = buildPlan(collapseSpaces(name), plan, plans);
    if (typeof created === "string") return { status: created, occasions: plans };
    return { status: "created" as const, occasions: sortPlans([...plans, created]), occasion: created };
  });
}

function buildPlan(name: string, request: NewPlan, plans: readonly RecipeOccasion[]): RecipeOccasion | CreateRefusal {
  const { kind, mealNames, mealtimes, excludedIngredientIds } = request;
  const [startDate, endDate] = [request.startDate?.trim(), request.endDate?.trim()];
  if (name === "") return "empty";
  if (![startDate, endDate].every((date) => date === undefined || isValidPlanDate(date))) return "invalid-date";
  if (startDate && endDate && startDate > endDate) return "invalid-range";
  const columns = mealtimes?.map(collapseSpaces) ?? DEFAULT_MEAL_NAMES.filter((known) => mealNames?.includes(known));
  if (mealNames || mealtimes) {
    const isValid = mealtimes
      ? !mealNames && isValidMealtimeList(mealtimes) && mealtimes.length > 0
      : isValidMealNames(mealNames);
    if (kind !== "meal-plan" || !isValid) return "invalid-meals";
    if (!startDate || !endDate) return "invalid-date";
    if (countPlanDays(startDate, endDate) > MAX_PLANNING_RANGE_DAYS) return "range-too-long";
  }
  if (isNameTaken(name, plans)) return "duplicate";
  const now = new Date().toISOString();
  return {
    id: createPrefixedId("recipe-occasion"),
    name,
    items: [],
    createdAt: now,
    updatedAt: now,
    ...(excludedIngredientIds && { excludedIngredientIds: uniqueTrimmedStrings(excludedIngredientIds) }),
    ...(kind && { kind }),
    ...(startDate && { startDate }),
    ...(endDate && { endDate }),
    ...(mealtimes && { mealtimes: columns }),
    ...(mealNames && { mealNames: columns }),
    ...(kind === "meal-plan" && {
      meals: startDate && endDate && columns.length > 0 ? createMeals(listPlanDays(startDate, endDate), columns) : [],
    }),
  };
}

interface Edit {
  readonly occasionId: string;
  /** The plan's time of change when the form was filled. */
  readonly expectedUpdatedAt?: string | undefined;
}

interface NameEdit extends Edit {
  readonly name: string;
  readonly excludedIngredientIds?: readonly string[] | undefined;
}

export function renameRecipeOccasion(edit: NameEdit) {
  return changePlan(edit.occasionId, (plan, plans) => {
    const renamed = renamePlan(plan, edit, plans);
    return typeof renamed === "string" ? renamed : { status: "updated", plan: renamed };
  });
}

/** Name, dates and exclusions of a meal plan in one change. Its columns stay as they are. */
export function updateMealPlanDetails(edit: NameEdit & DateRequest) {
  return changePlan(edit.occasionId, (plan, plans) => {
    if (plan.kind !== "meal-plan") return "missing";
    const renamed = renamePlan(plan, edit, plans);
    if (typeof renamed === "string") return renamed;
    const dated = changePlanDates(renamed, edit, { keepsMeals: edit.mealNames === undefined });
    return typeof dated === "string" ? dated : { status: "updated", plan: dated };
  });
}

function renamePlan(plan: RecipeOccasion, edit: NameEdit, plans: readonly RecipeOccasion[]) {
  const name = collapseSpaces(edit.name);
  if (isStale(plan, edit.expectedUpdatedAt)) return "stale";
  if (name === "") return "empty";
  if (isNameTaken(name, plans, plan)) return "duplicate";
  const { excludedIngredientIds: ids } = edit;
  return { ...plan, name, ...(ids && { excludedIngredientIds: uniqueTrimmedStrings(ids) }) };
}

export function updateRecipeOccasionExclusions({
  occasionId,
  expectedUpdatedAt,
  ...request
}: Edit & { readonly excludedIngredientIds: readonly string[] }) {
  return changePlan(occasionId, (plan) => {
    if (plan.isArchived) return "missing";
    if (isStale(plan, expectedUpdatedAt)) return "stale";
    const excludedIngredientIds = uniqueTrimmedStrings(request.excludedIngredientIds);
    const isSame = isSameValue(excludedIngredientIds, plan.excludedIngredientIds ?? []);
    return { status: "updated", plan: isSame ? plan : { ...plan, excludedIngredientIds } };
  });
}

/** Without dates an occasion loses its own. A meal plan always has both. */
export function updateRecipeOccasionDates({ occasionId, expectedUpdatedAt, ...request }: Edit & DateRequest) {
  return changePlan(occasionId, (plan) => {
    if (isStale(plan, expectedUpdatedAt)) return "stale";
    const dated = changePlanDates(plan, request);
    return typeof dated === "string" ? dated : { status: "updated", plan: dated };
  });
}

export function deleteRecipeOccasion(occasionId: string) {
  return commitPlanningOccasions((plans) => {
    const occasions = plans.filter(({ id }) => id !== occasionId);
    if (occasions.length === plans.length) return { status: "missing" as const, occasions: plans };
    return { status: "deleted" as const, occasions };
  });
}

/** Whether another plan of either kind has the name, whatever its case. */
function isNameTaken(name: string, plans: readonly RecipeOccasion[], self?: RecipeOccasion): boolean {
  return plans.some((plan) => plan !== self && plan.name.toLowerCase() === name.toLowerCase());
}
