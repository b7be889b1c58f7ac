import type { LocalRecords } from "../shell/pagePart";
import type { RecipeOccasion } from "./planRecords";
import { planList, readRecipeOccasions } from "./recipeOccasions";

declare module "../shell/pagePart" {
  interface LocalRecords {
    /** For Home, which says what there is today. */
    readonly plans: readonly RecipeOccasion[];
    readonly plansUnreadable: boolean;
  }
}

export default function readStartupPlans(): Pick<LocalRecords, "plans" | "plansUnreadable"> {
  return { plans: readRecipeOccasions(), plansUnreadable: planList.read().status === "malformed" };
}
