import { isListOf, isText } from "../base/guards";
import { STORAGE_KEYS } from "../storage/keys";
import type { SubjectBackup } from "../storage/subjectBackup";
import { shoppingListStore } from "./householdRecords";
import { readSuppliesWithChecklist } from "./shopChecklist";
import { isValidSavedShopList } from "./shopGuard";
import { isHouseholdSupplyList } from "./supplyCards";
import { isShoppingTrip } from "./tripGuard";

const shoppingBackup: SubjectBackup = {
  stores: [
    {
      key: STORAGE_KEYS.shoppingItems,
      place: "shoppingItems",
      label: "shopping list data",
      isValid: shoppingListStore.isReadable,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.shoppingHistory,
      place: "shoppingHistory",
      label: "shopping history data",
      isValid: (value) => isListOf(value, isShoppingTrip),
      untouched: [],
    },
    {
      key: STORAGE_KEYS.kitchenConsumables,
      place: "householdSupplies",
      label: "household supplies",
      isValid: isHouseholdSupplyList,
      untouched: [],
      whenLeftOut: () => [],
      read: readSuppliesWithChecklist,
    },
    {
      key: STORAGE_KEYS.savedShops,
      place: "savedShops",
      label: "saved shop data",
      isValid: isValidSavedShopList,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.activeShopId,
      place: "activeShopId",
      label: "active shop selection",
      isValid: isText,
      untouched: "",
    },
  ],
};
export default shoppingBackup;
