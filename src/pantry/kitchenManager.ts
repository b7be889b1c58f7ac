import type { KeptValue } from "../shell/kept";
import type { ScreenId } from "../shell/navigation/screens";

export type ManagerTask = "stock-control" | "cost-pricing" | "recipe-search" | "create-pantry";

/** What the Kitchen Manager is opened for. */
export interface KitchenManagerAim {
  readonly task?: ManagerTask;
  /** The pantry to begin with. */
  readonly pantryId?: string;
  readonly category?: string;
  readonly subCategory?: string;
  /** The ingredients that are ticked for the task from the start. */
  readonly tickedIds?: readonly string[];
  /** Hears of a pantry that is made there. */
  readonly onPantryCreated?: (id: string) => void;
  /** Only what the cost of this recipe still lacks. */
  readonly recipe?: PricedRecipe;
}

export interface PricedRecipe {
  readonly id: string;
  readonly servings: number;
  /** Opens the recipe's editor, for what no price can help. */
  readonly onReview: (() => void) | undefined;
}

/** The open Kitchen Manager, with the screen that it lies over. */
export const openedManager: KeptValue<{ readonly aim: KitchenManagerAim; readonly over: ScreenId } | null> = {
  initial: null,
  resetBy: "any",
};
