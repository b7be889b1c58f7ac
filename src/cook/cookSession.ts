import type { KeptValue } from "../shell/kept";

/** The recipe that is being cooked, or that was last chosen to be. It ends with the page. */
export interface CookSession {
  readonly recipeId: string;
  /** At least 1. */
  readonly sessionServings: number;
  readonly currentStepIndex: number;
}

export const cookSession: KeptValue<CookSession | null> = { initial: null };
