import { useEffect, useState } from "react";
import { readPantryProfiles } from "../../pantry/pantryReaders";
import { listHoldingPantries } from "../../pantry/viewedPantry";
import { readSettingsRecords } from "../../settings/settings";
import { readActiveShopId, readSavedShops } from "../../shopping/savedShops";
import type { SavedShop } from "../../shopping/shopRecords";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";
import { listCostingPantryIds } from "../costingPantries";
import { findOwnCurrency } from "../ownCurrency";
import { PRICE_KEYS, readIngredientPriceLedger } from "../priceLedger";
import type { PriceLedgerEntry } from "../priceRecords";

/** What an opened ingredient shows of prices. */
export interface PriceReading {
  readonly priceHistory: readonly PriceLedgerEntry[];
  readonly unreadable: boolean;
  readonly currency: string;
  /** Nobody has chosen that currency yet, nor paid in it: it is only where settings begin. */
  readonly isCurrencyOpen: boolean;
  /** Estimates stand in for prices: costing is on for this ingredient. */
  readonly usesEstimates: boolean;
  readonly shops: readonly SavedShop[];
  readonly activeShopId: string;
}

const KEYS = [...PRICE_KEYS, STORAGE_KEYS.savedShops, STORAGE_KEYS.activeShopId, STORAGE_KEYS.householdSettings];

/** The recorded prices and all that goes with them, whichever screen opened the ingredient and window changed them. */
export function usePriceReading(ingredientId: string): PriceReading {
  const [reading, setReading] = useState(() => readPrices(ingredientId));
  useEffect(() => followStoredKeys(KEYS, () => setReading(readPrices(ingredientId))), [ingredientId]);
  return reading;
}

function readPrices(ingredientId: string): PriceReading {
  const ledger = readIngredientPriceLedger();
  const settings = readSettingsRecords().merged;
  const pantries = readPantryProfiles().value;
  const holding = listHoldingPantries(pantries, ingredientId).map(({ id }) => id);
  const costed = listCostingPantryIds(settings, pantries);
  return {
    priceHistory: ledger.value,
    unreadable: ledger.status === "malformed",
    currency: settings.costingCurrency,
    isCurrencyOpen: findOwnCurrency() === undefined,
    usesEstimates:
      settings.costingUseCheckersReferencePrices &&
      costed.length > 0 &&
      (holding.length === 0 || holding.some((id) => costed.includes(id))),
    shops: readSavedShops().value,
    activeShopId: readActiveShopId().value,
  };
}
