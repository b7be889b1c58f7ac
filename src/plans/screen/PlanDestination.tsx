import { CalendarPlus, Check, ChevronDown } from "lucide-react";
import { memo, useEffect, useMemo, useState } from "react";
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
            {chosen && kind === "meal-plan" && !meal && (
              // Somebody else may have taken the chosen day out of the plan.
              <small>{chosen.meals?.length ? words.chooseDestination : "Add a meal first"}</small>
            )}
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
            <option value="">{words.chooseDestination}</option>
            {/* The choice itself is there before all others are. */}
            {chosen && (
              <option hidden value={toValue(chosen.id, meal?.id)}>
                {title}
              </option>
            )}
            <Options plans={plans} kind={kind} />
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

type Choice = readonly [value: string, label: string];

/** Two years of meals are thousands of choices. They come some at a time, so that nothing waits for them. */
function Options({ plans, kind }: { plans: readonly RecipeOccasion[]; kind: PlanKind }) {
  const choices = useMemo(() => listChoices(plans, kind), [plans, kind]);
  const [drawn, setDrawn] = useState(1);
  const groups = Math.ceil(choices.length / GROUP);
  useEffect(() => {
    if (drawn >= groups) return;
    const frame = requestAnimationFrame(() => setDrawn(drawn + 1));
    return () => cancelAnimationFrame(frame);
  }, [drawn, groups]);
  return Array.from({ length: Math.min(drawn, groups) }, (_, at) => (
    <OptionGroup key={at} choices={choices} from={at * GROUP} />
  ));
}

const GROUP = 150;

const OptionGroup = memo(function OptionGroup({ choices, from }: { choices: readonly Choice[]; from: number }) {
  return choices.slice(from, from + GROUP).map(([value, label]) => (
    <option key={value} value={value}>
      {label}
    </option>
  ));
});

function listChoices(plans: readonly RecipeOccasion[], kind: PlanKind): Choice[] {
  return plans
    .filter((plan) => kindOf(plan) === kind)
    .flatMap(({ id, name, meals = [] }): Choice[] => {
      if (kind === "occasion") return [[toValue(id), name]];
      if (meals.length === 0) return [[toValue(id), `${name} · Add a meal first`]];
      return meals.map((meal) => [toValue(id, meal.id), `${name} · ${describeMeal(meal)}`]);
    });
}
