import type { PlannedRecipeLink } from "../plans/planRecords";
import type { KeptValue } from "../shell/kept";

/** The recipe that is being cooked, or that was last chosen to be. It ends with the page. */
export interface CookSession {
  readonly recipeId: string;
  /** At least 1. */
  readonly sessionServings: number;
  readonly currentStepIndex: number;
  /** Where the recipe is planned, when it is cooked from there. */
  readonly planning?: PlannedRecipeLink | undefined;
}

export const cookSession: KeptValue<CookSession | null> = { initial: null };
