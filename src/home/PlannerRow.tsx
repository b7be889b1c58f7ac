import { CalendarDays, ChevronRight } from "lucide-react";
import type { RecipeOccasion } from "../plans/planRecords";
import { listTodaysRecipes } from "../plans/todaysPlan";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { SectionCard } from "../shell/ui";

type PlannerRowProps = {
  plans: readonly RecipeOccasion[];
  plansUnreadable: boolean;
  savedRecipes: readonly SavedRecipe[];
  today: string;
  onOpen: () => void;
};

/** The way to the week's meals. */
export function PlannerRow({ plans, plansUnreadable, savedRecipes, today, onOpen }: PlannerRowProps) {
  const titles = listTodaysRecipes(plans, today).flatMap(
    ({ recipeId }) => savedRecipes.find(({ id }) => id === recipeId)?.title ?? [],
  );
  const planned = titles.length > 0 ? `Today: ${titles.join(", ")}` : "Meal planner";
  return (
    <SectionCard className="pv-list-card">
      <button type="button" className="pv-row pv-planner-row" onClick={onOpen}>
        <CalendarDays />
        <span className="pv-row-text">
          <strong>{plansUnreadable ? "Your meal plans could not be read" : planned}</strong>
        </span>
        <ChevronRight />
      </button>
    </SectionCard>
  );
}
