import { isText } from "../base/guards";
import { STORAGE_KEYS } from "../storage/keys";
import type { SubjectBackup } from "../storage/subjectBackup";
import { shopList } from "./savedShops";
import { readSuppliesWithChecklist, supplyList } from "./shopChecklist";
import { shoppingList } from "./shoppingList";
import { tripList } from "./shoppingTrips";

const shoppingBackup: SubjectBackup = {
  stores: [
    {
      key: STORAGE_KEYS.shoppingItems,
      place: "shoppingItems",
      label: "shopping list data",
      isValid: Array.isArray,
      list: shoppingList,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.shoppingHistory,
      place: "shoppingHistory",
      label: "shopping history data",
      isValid: Array.isArray,
      list: tripList,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.kitchenConsumables,
      place: "householdSupplies",
      label: "household supplies",
      isValid: Array.isArray,
      list: supplyList,
      untouched: [],
      whenLeftOut: () => [],
      read: readSuppliesWithChecklist,
    },
    {
      key: STORAGE_KEYS.savedShops,
      place: "savedShops",
      label: "saved shop data",
      isValid: Array.isArray,
      list: shopList,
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
