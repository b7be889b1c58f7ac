import { uniqueTrimmedStrings } from "../base/guards";
import { createPrefixedId } from "../base/ids";
import { isSameValue } from "../base/sameValue";
import { collapseSpaces } from "../base/text";
import { findClashes, joinEdits } from "../sync/service/formEdits";
import { byText, type JoiningRules } from "../sync/service/sharedStore";
import { changePlanDates, createMeals, type DateRefusal, type DateRequest } from "./dateChange";
import { countPlanDays, getPlanRange, listPlanDays } from "./planDates";
import { isValidMealNames, isValidMealtimeList, isValidPlanDate } from "./planGuards";
import { DEFAULT_MEAL_NAMES, MAX_PLANNING_RANGE_DAYS, type PlanKind, type RecipeOccasion } from "./planRecords";
import { changePlan, commitPlanningOccasions, sortPlans } from "./planStore";

/** The dates of a plan make sense only together. */
export const PLAN_DETAILS: JoiningRules = {
  lists: { excludedIngredientIds: byText },
  together: [["startDate", "endDate"]],
};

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
  /** What the form was opened with. What it has left alone stays as it is stored by now. */
  readonly madeFrom?: PlanDetails | undefined;
}

/** What people change of a plan in a form. */
export interface PlanDetails {
  readonly name: string;
  readonly startDate?: string | undefined;
  readonly endDate?: string | undefined;
  readonly excludedIngredientIds: readonly string[];
}

export function readPlanDetails(plan: RecipeOccasion): PlanDetails {
  const { start, end } = getPlanRange(plan);
  return { name: plan.name, startDate: start, endDate: end, excludedIngredientIds: plan.excludedIngredientIds ?? [] };
}

/** Refused where the form changes what somebody else has changed. */
function joinDetails({ madeFrom: opened, ...edit }: Partial<PlanDetails> & Edit, plan: RecipeOccasion) {
  if (!opened) return edit;
  const newest = readPlanDetails(plan);
  // An older meal plan may have no dates. Its form proposes some, which nobody has stored yet.
  const isUndated = plan.kind === "meal-plan" && newest.startDate === undefined;
  const madeFrom = isUndated ? { ...opened, startDate: undefined, endDate: undefined } : opened;
  const edits = { newest, edited: { ...opened, ...edit }, madeFrom };
  return findClashes(edits, PLAN_DETAILS).length > 0 ? "stale" : { ...edit, ...joinEdits(edits, PLAN_DETAILS) };
}

interface NameEdit extends Edit {
  readonly name: string;
  readonly excludedIngredientIds?: readonly string[] | undefined;
}

export function renameRecipeOccasion(edit: NameEdit) {
  return changePlan(edit.occasionId, (plan, plans) => {
    const details = joinDetails(edit, plan);
    if (details === "stale") return details;
    const renamed = renamePlan(plan, { ...edit, ...details }, plans);
    return typeof renamed === "string" ? renamed : { status: "updated", plan: renamed };
  });
}

/** Name, dates and exclusions of a meal plan in one change. Its columns stay as they are. */
export function updateMealPlanDetails(edit: NameEdit & DateRequest) {
  return changePlan(edit.occasionId, (plan, plans) => {
    if (plan.kind !== "meal-plan") return "missing";
    const details = joinDetails(edit, plan);
    if (details === "stale") return details;
    const renamed = renamePlan(plan, { ...edit, ...details }, plans);
    if (typeof renamed === "string") return renamed;
    const dated = changePlanDates(renamed, { ...edit, ...details }, { keepsMeals: edit.mealNames === undefined });
    return typeof dated === "string" ? dated : { status: "updated", plan: dated };
  });
}

function renamePlan(plan: RecipeOccasion, edit: NameEdit, plans: readonly RecipeOccasion[]) {
  const name = collapseSpaces(edit.name);
  if (name === "") return "empty";
  // Two devices may have given their plans one name before they met. Each can be changed all the same.
  if (name !== plan.name && isNameTaken(name, plans, plan)) return "duplicate";
  const { excludedIngredientIds: ids } = edit;
  return { ...plan, name, ...(ids && { excludedIngredientIds: uniqueTrimmedStrings(ids) }) };
}

/** Given a function, changes the exclusions as they are by now: several ticks may be on their way. */
export function updateRecipeOccasionExclusions(edit: {
  readonly occasionId: string;
  readonly excludedIngredientIds: readonly string[] | ((ids: readonly string[]) => readonly string[]);
}) {
  return changePlan(edit.occasionId, (plan) => {
    if (plan.isArchived) return "missing";
    const { excludedIngredientIds: ids } = edit;
    const excludedIngredientIds = uniqueTrimmedStrings(
      typeof ids === "function" ? ids(plan.excludedIngredientIds ?? []) : ids,
    );
    const isSame = isSameValue(excludedIngredientIds, plan.excludedIngredientIds ?? []);
    return { status: "updated", plan: isSame ? plan : { ...plan, excludedIngredientIds } };
  });
}

/** Without dates an occasion loses its own. A meal plan always has both. */
export function updateRecipeOccasionDates(edit: Edit & DateRequest) {
  return changePlan(edit.occasionId, (plan) => {
    const { startDate, endDate, mealNames } = edit;
    const details = joinDetails({ ...edit, startDate, endDate }, plan);
    if (details === "stale") return details;
    const dated = changePlanDates(plan, { ...details, mealNames });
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
