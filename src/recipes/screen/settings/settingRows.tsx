/*
 * Assigns a component to each recipe setting. Apart from the startup books and the locked rows,
 * factories build them from the name of a settings field, most of them with a message about saving
 * as well. The table holds no state of its own.
 */
import {
  choiceSetting,
  LockedSetting,
  pagePartSetting,
  switchSetting,
  tickSetting,
} from "../../../settings/screen/fields";
import type { SettingRows } from "../../../settings/screen/settingsGroups";
import { RECIPE_SORT_OPTIONS } from "../recipeSorting";
import { StartupBooks } from "./StartupBooks";

/**
 * Shared by the five card switches, which all name a field inside the same recipeCardDisplay
 * setting.
 */
const CARD_SAVED = "Recipe card display saved.";

/**
 * The sort options are cut down to pairs of value and label, the form that the view choice writes
 * out by hand; "as const" keeps each pair a tuple. The estimated cost is the one switch with a
 * further test, which is true while costing is turned off.
 */
const recipeRows: SettingRows = {
  recipes: {
    "startup-recipe-books": StartupBooks,
    sort: choiceSetting(
      "recipeSortMode",
      RECIPE_SORT_OPTIONS.map(({ value, label }) => [value, label] as const),
      () => "Recipe sort preference saved.",
    ),
    view: choiceSetting(
      "recipeViewMode",
      [
        ["default", "Image cards"],
        ["list", "Clickable list"],
      ],
      () => "Recipe view preference saved.",
    ),
    "page-search": pagePartSetting("recipeShowSearch"),
    "page-add-recipe": pagePartSetting("recipeShowAddRecipe"),
    "page-exclude": pagePartSetting("recipeShowExclude"),
    "page-needs-review": pagePartSetting("recipeShowNeedsReview"),
    "readiness-status": tickSetting("recipeShowReadinessStatus", "Recipe page readiness status preference saved."),
    "card-name": LockedSetting,
    "card-photo": LockedSetting,
    "card-availability": switchSetting("recipeCardDisplay", "showAvailability", CARD_SAVED),
    "card-cooking-time": switchSetting("recipeCardDisplay", "showCookingTime", CARD_SAVED),
    "card-servings": switchSetting("recipeCardDisplay", "showServings", CARD_SAVED),
    "card-favourite": switchSetting("recipeCardDisplay", "showFavouriteMarker", CARD_SAVED),
    "card-estimated-cost": switchSetting(
      "recipeCardDisplay",
      "showEstimatedCost",
      CARD_SAVED,
      (settings) => !settings.costingEnabled,
    ),
  },
};
export default recipeRows;
