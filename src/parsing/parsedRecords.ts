/** A number, a range such as "2-3", or the empty text when the line gives no amount. */
export type IngredientQuantity = number | string;

/** One ingredient as a recipe line states it. */
export interface ParsedIngredient {
  /** The catalogue's name where the line names a catalogue ingredient, else the line's own words. */
  readonly name: string;
  readonly quantity: IngredientQuantity;
  /** A canonical unit name, "each", or empty. */
  readonly unit: string;
  readonly optional: boolean;
  readonly notes: string;
  /** The line exactly as it was given. */
  readonly sourceIngredientLine: string;
  /** The part of the recipe the line stood under, such as "For The Sauce". */
  readonly component?: string;
}

/** Whole minutes above 0; a time the recipe does not give is absent. */
export interface RecipeTiming {
  readonly prepMinutes?: number;
  readonly cookMinutes?: number;
  readonly totalMinutes?: number;
}

/** The name of a line that measures something without naming it. Others look for it, so it is written one way only. */
export const UNNAMED_EXTRAS = "Optional Add-ins";
