/*
 * Shows a form that places one recipe in a plan that isn't archived, and in one of its meals if it
 * is a meal plan. The chosen ids are kept as state, and the plan and meal are looked up from them
 * at each render, falling back to the first there is. Submitting hands the place and servings to
 * `planning.onAdd`; success reports its message and closes the dialog, while a failure leaves it
 * open with the reason.
 */
import { useId, useMemo, useState } from "react";
import { messageOf } from "../../base/errors";
import { compareCodeUnits, compareNames } from "../../base/order";
import { describePlannedExclusions } from "../../recipes/cookingExclusions";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import {
  ModalDialog,
  Notice,
  NumberInput,
  PrimaryButton,
  Refusal,
  SecondaryButton,
  SelectField,
  useSaving,
} from "../../shell/ui";
import { formatPlanDateLabel } from "../planDates";
import type { RecipeOccasion } from "../planRecords";
import type { RecipePlanning } from "./usePlanningAction";

type AddToPlanDialogProps = {
  planning: RecipePlanning;
  recipe: SavedRecipe;
  servings: number;
  onAdded: (message: string) => void;
  onClose: () => void;
};

/** Chooses the plan, and the meal, that a recipe goes to. */
export function AddToPlanDialog({ planning, recipe, onAdded, onClose, ...props }: AddToPlanDialogProps) {
  const id = useId();
  const plans = planning.plans.filter(({ isArchived }) => !isArchived);
  const [planId, setPlanId] = useState("");
  const [mealId, setMealId] = useState("");
  const [servings, setServings] = useState(props.servings);
  const [message, setMessage] = useState("");
  const [isSaving, save] = useSaving();
  // Covers both no choice yet and a chosen plan that has since gone from the list. It is undefined
  // only when there are no plans.
  const plan = plans.find(({ id }) => id === planId) ?? plans[0];
  // Depends on the plan object, not on `plans`, which the filter makes anew at each render.
  const meals = useMemo(() => listMeals(plan), [plan]);
  const isMealPlan = plan?.kind === "meal-plan";
  const meal = meals.find(({ id }) => id === mealId) ?? meals[0];
  const excluded =
    plan && planning.exclusions
      ? describePlannedExclusions(recipe, { ...planning.exclusions, occasion: plan })
      : undefined;
  // An occasion needs no meal, but a meal plan without any can't take a recipe.
  const canAdd = plan !== undefined && (!isMealPlan || meal !== undefined);

  const add = () =>
    save(
      async () => {
        if (!plan) return;
        // An occasion gets no `mealId`, even if its plan should list meals.
        const place = { occasionId: plan.id, mealId: isMealPlan ? meal?.id : undefined };
        // Both callbacks wait for the save, so a failed one neither reports success nor closes the
        // dialog.
        onAdded(await planning.onAdd(place, recipe, servings));
        onClose();
      },
      (error) => setMessage(messageOf(error, "The recipe could not be saved. Try again.")),
    );

  return (
    <ModalDialog
      open
      title="Add to Occasion or Meal Plan"
      onClose={onClose}
      closeDisabled={isSaving}
      footer={
        <>
          <SecondaryButton disabled={isSaving} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton type="submit" form={id} disabled={!canAdd} loading={isSaving}>
            Add
          </PrimaryButton>
        </>
      }
    >
      <form
        id={id}
        className="pv-stack"
        noValidate
        onSubmit={(event) => {
          // Keeps the browser from submitting the form itself and loading a page.
          event.preventDefault();
          if (canAdd) add();
        }}
      >
        <p>{recipe.title}</p>
        {plan ? (
          <>
            <SelectField
              label="Occasion or Meal Plan"
              value={plan.id}
              options={plans.map(({ id, name, kind }) => [id, kind === "meal-plan" ? `${name} (Meal Plan)` : name])}
              onChange={(id) => {
                setPlanId(id);
                // A meal belongs to its plan, so the choice starts over at the new plan's first
                // meal.
                setMealId("");
              }}
            />
            {isMealPlan && meal && (
              <SelectField
                label="Meal"
                value={meal.id}
                options={meals.map(({ id, date, name }) => [id, `${formatPlanDateLabel(date)} - ${name}`])}
                onChange={setMealId}
              />
            )}
            {isMealPlan && !meal && <p>Open this Meal Plan and add a named meal before placing a recipe in it.</p>}
            <label className="pv-field">
              <span>{recipe.servings ? "Servings for this occasion" : "People planned for this occasion"}</span>
              <NumberInput
                className="pv-input"
                min={1}
                step={1}
                inputMode="numeric"
                value={servings}
                onChange={(number) => setServings(Math.max(1, Math.round(Number(number)) || 1))}
              />
            </label>
            {!recipe.servings && (
              <p className="pv-body-muted">
                Quantities stay as printed until the recipe’s serving count is added in Edit.
              </p>
            )}
          </>
        ) : (
          <p>Create one first: press “Meal planner” on Home. Then add recipes here.</p>
        )}
        {excluded && <Notice tone="warning">{excluded}</Notice>}
        <Refusal>{message}</Refusal>
      </form>
    </ModalDialog>
  );
}

function listMeals(plan: RecipeOccasion | undefined) {
  // Sorts a copy, since `sort` works in place and the meals belong to the plan. Dates written as
  // year, month and day sort correctly as text; within a day meals go by name, so Dinner comes
  // before Lunch.
  return [...(plan?.meals ?? [])].sort((a, b) => compareCodeUnits(a.date, b.date) || compareNames(a.name, b.name));
}
