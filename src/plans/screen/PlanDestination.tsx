import { CalendarPlus, Check, ChevronDown } from "lucide-react";
import { memo, useDeferredValue } from "react";
import { RECIPE_DRAG_DATA_TYPE } from "../../recipes/screen/organizer/RecipeDestination";
import { DestinationArea, SecondaryButton, SelectionActionBar } from "../../shell/ui";
import type { PlanKind, RecipeOccasion } from "../planRecords";
import { describeMeal, kindOf, PLAN_WORDS } from "./planTexts";
import type { Planner } from "./usePlanner";

type PlanDestinationProps = {
  planner: Planner;
  /** Takes the recipe that is dropped here, once a destination is chosen. */
  onDrop: ((recipeId: string) => void) | undefined;
};

/** The occasion or meal that recipes are put into, beside the list of them. */
export function PlanDestination({ planner, onDrop }: PlanDestinationProps) {
  const { kind, plan, meal, plans } = planner;
  const words = PLAN_WORDS[kind];
  const chosen = plan && kindOf(plan) === kind ? plan : undefined;
  const title = meal ? describeMeal(meal) : (chosen?.name ?? words.chooseDestination);
  return (
    <DestinationArea
      label={words.add}
      title={words.add.toUpperCase()}
      hint="Choose the destination, then tap a recipe’s + or drag it here."
      dragType={RECIPE_DRAG_DATA_TYPE}
      onDrop={onDrop}
    >
      <div className="pv-destination-place">
        <div className="pv-destination-choice">
          <CalendarPlus />
          <span>
            <strong>{title}</strong>
            {meal && <small>{chosen?.name}</small>}
            {chosen && kind === "meal-plan" && !meal && <small>Add a meal first</small>}
          </span>
          <ChevronDown />
          <select
            aria-label={words.destination}
            value={chosen ? toValue(chosen.id, meal?.id) : ""}
            onChange={(event) => {
              const [planId = "", mealId = ""] = event.target.value.split(SEPARATOR);
              planner.choosePlace(kind, { planId, mealId });
            }}
          >
            <Options plans={useDeferredValue(plans)} kind={kind} />
          </select>
        </div>
      </div>
      {chosen?.shoppingLink?.active && <p>Shopping updates automatically.</p>}
      {chosen && (
        <SelectionActionBar inPlace>
          <SecondaryButton onClick={planner.returnToPlan}>
            <Check />
            {words.view}
          </SecondaryButton>
        </SelectionActionBar>
      )}
    </DestinationArea>
  );
}

const SEPARATOR = "\u001F";
const toValue = (planId: string, mealId = "") => `${planId}${SEPARATOR}${mealId}`;

/** Two years of meals are thousands of choices: they are drawn anew only when a plan changes. */
const Options = memo(function Options({ plans, kind }: { plans: readonly RecipeOccasion[]; kind: PlanKind }) {
  const ofKind = plans.filter((plan) => kindOf(plan) === kind);
  return (
    <>
      <option value="">{PLAN_WORDS[kind].chooseDestination}</option>
      {ofKind.map(({ id, name, meals }) => {
        if (kind === "occasion") {
          return (
            <option key={id} value={toValue(id)}>
              {name}
            </option>
          );
        }
        return meals?.length ? (
          meals.map((meal) => (
            <option key={meal.id} value={toValue(id, meal.id)}>
              {name} · {describeMeal(meal)}
            </option>
          ))
        ) : (
          <option key={id} value={toValue(id)}>
            {name} · Add a meal first
          </option>
        );
      })}
    </>
  );
});
