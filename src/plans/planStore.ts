import { compareNames } from "../base/order";
import { writePlanned } from "../storage/plannedWrite";
import { getLaterTime } from "./planDates";
import type { RecipeOccasion } from "./planRecords";
import { refuseTooLongPlan } from "./planSize";
import { readRecipeOccasions } from "./recipeOccasions";
import { PLANNING_SHOPPING_KEYS, planPlansChange, requireReadablePlans } from "./shopping/planShopping";

/** What became of a change, and the plans as they stand after it. */
export interface OccasionStoreResult<Status extends string> {
  readonly status: Status;
  readonly occasions: readonly RecipeOccasion[];
}

/**
 * Every change of plans: decided from what is stored, and written whole or not at all. A decision for the very same
 * plans writes nothing. Throws what to tell the user where the stored plans can't be relied on.
 */
export function commitPlanningOccasions<Result extends OccasionStoreResult<string>>(
  decide: (plans: readonly RecipeOccasion[]) => Result,
): Result {
  return writePlanned(PLANNING_SHOPPING_KEYS, () => {
    requireReadablePlans();
    const before = readRecipeOccasions();
    const result = decide(before);
    if (result.occasions === before) return { ...result, writes: [] };
    const known = new Map(before.map((plan) => [plan.id, plan]));
    for (const plan of result.occasions) {
      if (plan !== known.get(plan.id)) refuseTooLongPlan(known.get(plan.id), plan);
    }
    return { ...result, writes: planPlansChange(before, result.occasions) };
  });
}

/** One plan as it is to be, or why it stays as it is. */
type Decision = string | { readonly status: string; readonly plan: RecipeOccasion };
type StatusOf<D> = D extends { readonly status: infer Status extends string } ? Status : D extends string ? D : never;
type About<D> = D extends { readonly status: string } ? Omit<D, "status" | "plan"> : never;

/** Changes one plan. Its time of change always moves on, whatever the clocks of the household's devices say. */
export function changePlan<const D extends Decision>(
  id: string,
  decide: (plan: RecipeOccasion, plans: readonly RecipeOccasion[]) => D,
): OccasionStoreResult<StatusOf<D> | "missing"> & Partial<About<D>> {
  return commitPlanningOccasions((plans) => {
    const before = plans.find((plan) => plan.id === id);
    const decision: Decision = before ? decide(before, plans) : "missing";
    if (typeof decision === "string") return { status: decision, occasions: plans };
    const { plan, ...result } = decision;
    if (plan === before) return { ...result, occasions: plans };
    const changed = { ...plan, updatedAt: getLaterTime(before!.updatedAt) };
    return { ...result, occasions: sortPlans(plans.map((other) => (other === before ? changed : other))) };
  }) as OccasionStoreResult<StatusOf<D> | "missing"> & Partial<About<D>>;
}

export function sortPlans(plans: readonly RecipeOccasion[]): RecipeOccasion[] {
  return [...plans].sort((a, b) => compareNames(a.name, b.name));
}
