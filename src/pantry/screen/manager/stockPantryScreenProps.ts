import type { Costing } from "../../../prices/costing";
import type { SavedRecipe } from "../../../recipes/recipeRecords";
import type { PackageDateReminder } from "../../../stock/packageDateReminders";
import type { KitchenManagerAim } from "../../kitchenManager";
import type { PantryItem, PantryProfile } from "../../pantryRecords";

export interface StockPantryScreenProps {
  readonly aim: KitchenManagerAim;
  readonly pantryItems: readonly PantryItem[];
  readonly pantryProfiles: readonly PantryProfile[];
  readonly stockedIngredients: readonly PantryItem[];
  readonly activePantryId: string;
  readonly dateLots: readonly PackageDateReminder[];
  readonly costing: Costing;
  readonly onCostingEnabledChange: (enabled: boolean) => Promise<void>;
  readonly onImportPrices: (() => void) | undefined;
  /** The recipe whose cost is completed. */
  readonly recipe: SavedRecipe | undefined;
  readonly onClose: () => void;
}
