import { CalendarDays, ChevronRight } from "lucide-react";
import type { RecipeOccasion } from "../plans/planRecords";
import { listTodaysIngredients, listTodaysRecipes } from "../plans/todaysPlan";
import type { Exclusions } from "../recipes/exclusions";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { useCode } from "../shell/frame/useCode";
import { SectionCard } from "../shell/ui";

type PlannerRowProps = {
  plans: readonly RecipeOccasion[];
  plansUnreadable: boolean;
  savedRecipes: readonly SavedRecipe[];
  today: string;
  exclusions: Exclusions;
  onOpen: () => void;
};

/** The way to the week's meals. */
export function PlannerRow({ plans, plansUnreadable, savedRecipes, today, exclusions, onOpen }: PlannerRowProps) {
  const dishes = plans.flatMap((plan) =>
    listTodaysRecipes([plan], today).flatMap(({ recipeId }) => {
      const recipe = savedRecipes.find(({ id }) => id === recipeId);
      return recipe ? { recipe, plan } : [];
    }),
  );
  const names = [
    ...dishes.map(({ recipe }) => recipe.title),
    ...listTodaysIngredients(plans, today).map(({ ingredientName }) => ingredientName),
  ];
  const planned = names.length > 0 ? `Today: ${names.join(", ")}` : "Meal planner";
  return (
    <SectionCard className="pv-list-card">
      <button type="button" className="pv-row pv-planner-row" onClick={onOpen}>
        <CalendarDays />
        <span className="pv-row-text">
          <strong>{plansUnreadable ? "Your meal plans could not be read" : planned}</strong>
          {dishes.length > 0 && <ExcludedToday dishes={dishes} exclusions={exclusions} />}
        </span>
        <ChevronRight />
      </button>
    </SectionCard>
  );
}

type ExcludedTodayProps = {
  dishes: readonly { readonly recipe: SavedRecipe; readonly plan: RecipeOccasion }[];
  exclusions: Exclusions;
};

const loadRules = async () => ({ default: (await import("../recipes/cookingExclusions")).findRecipeExclusions });

/** Says that a dish of today holds what isn't eaten. Its rules read the catalogue, which Home doesn't wait for. */
function ExcludedToday({ dishes, exclusions }: ExcludedTodayProps) {
  const { code: find } = useCode(loadRules);
  const isExcluded = dishes.some(({ recipe, plan }) => find?.(recipe, { ...exclusions, occasion: plan }).length);
  return isExcluded && <small>Excluded ingredients</small>;
}
