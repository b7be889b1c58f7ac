import { isText, parseJson } from "../../base/guards";
import { keepWindowValue, readWindowValue } from "../../storage/windowStore";

const KEY = "provendi.recipe-discovery.ingredients.v1";

/** Keeps the chosen ingredients of this window while its user signs in on another page. */
export function keepSearchedIngredients(ids: readonly string[]): void {
  keepWindowValue(KEY, JSON.stringify(ids));
}

/** Gives them once. */
export function takeSearchedIngredients(): readonly string[] | null {
  const ids = parseJson(readWindowValue(KEY) ?? "");
  keepWindowValue(KEY, null);
  return Array.isArray(ids) ? ids.filter(isText) : null;
}
