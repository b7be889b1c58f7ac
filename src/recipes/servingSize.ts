import { isFilledText } from "../base/guards";
import { collapseSpaces } from "../base/text";
import { parseRecipeText } from "../parsing/recipeText";
import type { SavedRecipe } from "./recipeRecords";

const WEIGHT_OR_VOLUME = "(?:milli|mg|ml|kilo|kg|g|l|ounce|oz|pound)";

/** Older rules read the "Serving: 250 g" of web pages as 250 servings. */
export function correctServingsFromServingSizeLine(recipe: SavedRecipe): SavedRecipe {
  const { sourceType, servings, importDebug, recipeText, originalImportedText } = recipe;
  const text = isFilledText(recipeText) ? recipeText : originalImportedText;
  if (sourceType !== "website" || importDebug.userEditedServings || servings <= 0) return recipe;
  const size = new RegExp(`\\bserving ?:? ?${String(servings).replace(".", "[.,]")} ?${WEIGHT_OR_VOLUME}`, "i");
  const stated = size.test(collapseSpaces(text)) ? parseRecipeText(text).servings : undefined;
  return stated ? { ...recipe, servings: stated } : recipe;
}
