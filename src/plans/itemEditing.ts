import { isFilledText, isPositiveNumber } from "../base/guards";
import { createPrefixedId } from "../base/ids";
import { isSameValue } from "../base/sameValue";
import { collapseSpaces } from "../base/text";
import type { OccasionIngredientItem, OccasionRecipeItem, RecipeOccasion } from "./planRecords";
import { changePlan } from "./planStore";
import { isPlanningUnit } from "./validPlan";

interface RecipePlacement {
  readonly occasionId: string;
  readonly recipe: { readonly id: string; readonly title: string; readonly servings?: number | undefined };
  readonly servings?: number | undefined;
  readonly mealId?: string | undefined;
}

/** Plans a recipe, once for each meal or once for an occasion: there, another time only changes its servings. */
export function addRecipeToOccasion({ occasionId, recipe, mealId, ...request }: RecipePlacement) {
  return changePlan(occasionId, (plan) => {
    if (mealId !== undefined && !plan.meals?.some(({ id }) => id === mealId)) return "missing-meal";
    const servings = toServings(request.servings || recipe.servings);
    const planned = findPlannedRecipe(plan, recipe.id, mealId);
    const occasionName = plan.name;
    if (planned) {
      const change = { recipeTitle: recipe.title, servings };
      return { status: "updated", plan: changeItem(plan, planned.id, change), occasionName };
    }
    const item: OccasionRecipeItem = {
      id: createPrefixedId("occasion-recipe"),
      recipeId: recipe.id,
      recipeTitle: recipe.title,
      servings,
      addedAt: new Date().toISOString(),
      ...(mealId !== undefined && { mealId }),
    };
    return { status: "added", plan: { ...plan, items: [...plan.items, item] }, occasionName };
  });
}

/** The recipe where it is planned already: in this meal, or anywhere in an occasion. */
export function findPlannedRecipe(plan: RecipeOccasion, recipeId: string, mealId: string | undefined) {
  return plan.items.find((item) => item.recipeId === recipeId && (plan.kind !== "meal-plan" || item.mealId === mealId));
}

function toServings(servings: number | undefined): number {
  return Math.max(1, servings || 1);
}

interface ItemEdit {
  readonly occasionId: string;
  readonly occasionItemId: string;
}

/** Servings that nobody has typed stay as they are by now. */
export function updateOccasionRecipeServings({
  servings,
  ...edit
}: ItemEdit & { readonly servings: number | undefined }) {
  return changeRecipeItem(edit, servings === undefined ? {} : { servings: toServings(servings) });
}

export function updateOccasionRecipeNotes(edit: ItemEdit & { readonly notes: string }) {
  return changeRecipeItem(edit, { notes: edit.notes.trim() });
}

function changeRecipeItem({ occasionId, occasionItemId }: ItemEdit, change: Partial<OccasionRecipeItem>) {
  return changePlan(occasionId, (plan) => {
    const item = plan.items.find(({ id }) => id === occasionItemId);
    if (!item) return "missing";
    const isSame = isSameValue({ ...item, ...change }, item);
    return { status: "updated", plan: isSame ? plan : changeItem(plan, occasionItemId, change) };
  });
}

function changeItem(plan: RecipeOccasion, itemId: string, change: Partial<OccasionRecipeItem>): RecipeOccasion {
  return { ...plan, items: plan.items.map((item) => (item.id === itemId ? { ...item, ...change } : item)) };
}

export function removeRecipeFromOccasion({ occasionId, occasionItemId }: ItemEdit) {
  return changePlan(occasionId, (plan) => {
    const items = plan.items.filter(({ id }) => id !== occasionItemId);
    return items.length < plan.items.length ? { status: "removed", plan: { ...plan, items } } : "missing";
  });
}

export interface IngredientAmount {
  readonly quantity: number;
  readonly unit: string;
  readonly notes?: string | undefined;
}

interface IngredientPlacement extends IngredientAmount {
  readonly occasionId: string;
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly mealId?: string | undefined;
}

/** Plans an ingredient without a recipe, once for each meal. */
export function addOccasionIngredient({ occasionId, mealId, ...request }: IngredientPlacement) {
  return changePlan(occasionId, (plan) => {
    const meal = plan.meals?.find(({ id }) => id === mealId);
    if (!meal && (plan.kind === "meal-plan" || mealId !== undefined)) return "missing-meal";
    if (!isFilledText(request.ingredientId) || !isFilledText(request.ingredientName)) return "invalid-ingredient";
    const refusal = findAmountRefusal(request);
    if (refusal) return refusal;
    const items = plan.ingredientItems ?? [];
    const ingredientId = request.ingredientId.trim();
    const known = items.find((item) => item.ingredientId.trim() === ingredientId && item.mealId === mealId);
    if (known) return { status: "duplicate", plan, item: known };
    const item: OccasionIngredientItem = {
      id: createPrefixedId("occasion-ingredient"),
      ingredientId,
      ingredientName: collapseSpaces(request.ingredientName),
      ...toAmount(request),
      addedAt: new Date().toISOString(),
      ...(meal && { mealId: meal.id, mealDate: meal.date, mealName: meal.name }),
    };
    return { status: "added", plan: { ...plan, ingredientItems: [...items, item] }, item };
  });
}

export function updateOccasionIngredient({ occasionId, occasionItemId, ...amount }: ItemEdit & IngredientAmount) {
  return changePlan(occasionId, (plan) => {
    const before = plan.ingredientItems?.find(({ id }) => id === occasionItemId);
    if (!before) return "missing";
    if (before.consumedAt) return { status: "already-consumed", plan, item: before };
    const refusal = findAmountRefusal(amount);
    if (refusal) return refusal;
    const item = { ...before, ...toAmount(amount) };
    const ingredientItems = plan.ingredientItems!.map((other) => (other === before ? item : other));
    return { status: "updated", plan: { ...plan, ingredientItems }, item };
  });
}

/** Also one that was used: what it took from the pantry stays recorded there. */
export function removeOccasionIngredient({ occasionId, occasionItemId }: ItemEdit) {
  return changePlan(occasionId, (plan) => {
    const before = plan.ingredientItems ?? [];
    const ingredientItems = before.filter(({ id }) => id !== occasionItemId);
    return ingredientItems.length < before.length
      ? { status: "removed", plan: { ...plan, ingredientItems } }
      : "missing";
  });
}

function findAmountRefusal({ quantity, unit }: IngredientAmount) {
  if (!isPositiveNumber(quantity)) return "invalid-quantity";
  return isPlanningUnit(unit) ? undefined : "invalid-unit";
}

function toAmount({ quantity, unit, notes }: IngredientAmount) {
  return { quantity, unit: unit.trim(), ...(notes !== undefined && { notes: notes.trim() }) };
}
