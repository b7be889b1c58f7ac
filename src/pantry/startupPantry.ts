import { formatLocalIsoDate } from "../base/calendarDate";
import { readSettingsRecords } from "../settings/settings";
import type { LocalRecords } from "../shell/pagePart";
import { subtractExpiredLotStock } from "../stock/expiredStock";
import { listPackageDateReminders, type PackageDateReminder } from "../stock/packageDateReminders";
import { planPantryStockLedgerRead, readPantryStockLedger } from "../stock/stockLedger";
import { markExcludedItems } from "./excludedItems";
import { buildPantryProfileViews, selectLoadedPantryItems, viewStockItems } from "./itemViews";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { readPantryState } from "./pantryState";

declare module "../shell/pagePart" {
  interface LocalRecords {
    /** The ingredients of the loaded pantries. */
    readonly pantryItems: readonly PantryItem[];
    readonly pantryProfiles: readonly PantryProfile[];
    readonly activePantryId: string;
    readonly loadedPantryIds: readonly string[];
    /** Every ingredient that the household has stocked, edited or added, whatever pantry holds it. */
    readonly stockedIngredients: readonly PantryItem[];
    /**
     * The ingredients of the loaded pantries as recipes, and what these lack, count them: stock past its expiry date is
     * left out while the household tracks dates, and what it doesn't eat has its mark.
     */
    readonly recipePantryItems: readonly PantryItem[];
    /** The stored pantries can't be read. They stay as they are, and nobody knows what is in the house. */
    readonly pantryUnreadable: boolean;
    /** The stock ledger or the purchases can't be read. The pantries have the amounts saved with them, and none changes. */
    readonly stockUnreadable: boolean;
    /** The dates of all packages in stock, earliest first; none while the household doesn't track them. */
    readonly packageDateReminders: readonly PackageDateReminder[];
  }
}

type PantryRecords = Pick<
  LocalRecords,
  | "pantryItems"
  | "pantryProfiles"
  | "activePantryId"
  | "loadedPantryIds"
  | "stockedIngredients"
  | "recipePantryItems"
  | "packageDateReminders"
  | "pantryUnreadable"
  | "stockUnreadable"
>;

/** The pantries as the page first shows them. Where nothing can be read, these are the two built-in ones. */
export default function readStartupPantryData(): PantryRecords {
  const { value, status } = readPantryState();
  const { recipeExcludedIngredientIds } = readSettingsRecords().merged;
  const pantryItems = selectLoadedPantryItems(value);
  const stockedIngredients = viewStockItems(value);
  const packageDateReminders = readReminders(stockedIngredients);
  return {
    pantryItems,
    pantryProfiles: buildPantryProfileViews(value),
    activePantryId: value.activePantryId,
    loadedPantryIds: value.loadedPantryIds,
    stockedIngredients,
    recipePantryItems: markExcludedItems(
      subtractExpiredLotStock(pantryItems, packageDateReminders, formatLocalIsoDate()),
      recipeExcludedIngredientIds,
    ),
    packageDateReminders,
    pantryUnreadable: status === "malformed",
    stockUnreadable: readPantryStockLedger().status === "malformed",
  };
}

function readReminders(stocked: readonly PantryItem[]): readonly PackageDateReminder[] {
  const { pantryDateTrackingEnabled, pantryDateWarningDays } = readSettingsRecords().merged;
  if (!pantryDateTrackingEnabled) return [];
  const names = new Map(stocked.map(({ id, name }) => [id, name]));
  return listPackageDateReminders(planPantryStockLedgerRead().result.value, names, pantryDateWarningDays);
}
