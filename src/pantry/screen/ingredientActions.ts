import type { PackageDateReminder } from "../../stock/packageDateReminders";
import type { PantryItem } from "../pantryRecords";

/** What an action that was saved at once, or refused, has to say. */
export interface ActionResult {
  readonly ok: boolean;
  readonly message: string;
}

export interface PantryPlace {
  readonly id: string;
  readonly name: string;
}

/** Where an ingredient is kept, and what the screen that shows it can do about that. */
export interface IngredientPlacing {
  /** The pantries that hold the ingredient. */
  readonly pantryLocations?: readonly PantryPlace[];
  /** The pantries that it may be added or moved to. */
  readonly pantryOptions?: readonly PantryPlace[];
  readonly pantryMembershipAction?: "add" | "move";
  readonly onMoveToPantry?: (pantryId: string) => Promise<ActionResult>;
  readonly onDeleteIngredient?: (ingredientId: string) => Promise<ActionResult>;
  readonly onSaved?: (ingredient: PantryItem) => void;
}

/** The dates of an ingredient's packages, and what takes one away. */
export interface IngredientDates {
  readonly pantryDateLots?: readonly PackageDateReminder[];
  readonly onRemovePantryDate?: (transactionId: string) => Promise<ActionResult>;
}
