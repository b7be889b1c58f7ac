import {
  choiceSetting,
  LockedSetting,
  pagePartSetting,
  switchSetting,
  tickSetting,
} from "../../../settings/screen/fields";
import type { SettingRows } from "../../../settings/screen/settingsGroups";
import { DateTracking } from "./DateTracking";
import { ShownPantries } from "./ShownPantries";

const pantryRows: SettingRows = {
  pantry: {
    "startup-pantries": ShownPantries,
    "view-mode": choiceSetting(
      "pantryViewMode",
      [
        ["default", "Image cards"],
        ["list", "Clickable list"],
      ],
      () => "Pantry view preference saved.",
    ),
    "page-search": pagePartSetting("pantryShowSearch"),
    "page-enough": pagePartSetting("pantryShowEnough"),
    "page-low-stock": pagePartSetting("pantryShowLowStock"),
    "page-empty": pagePartSetting("pantryShowEmpty"),
    "page-categories": pagePartSetting("pantryShowCategoryFilters"),
    "readiness-status": tickSetting("pantryShowReadinessStatus", "Pantry page readiness status preference saved."),
    "date-tracking": DateTracking,
    "card-name": LockedSetting,
    "card-photo": LockedSetting,
    "card-stock-status": switchSetting("pantryCardDisplay", "showStockStatus", "Pantry card display saved."),
    "card-current-stock": switchSetting("pantryCardDisplay", "showCurrentStock", "Pantry card display saved."),
  },
};
export default pantryRows;
