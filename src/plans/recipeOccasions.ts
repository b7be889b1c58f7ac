import { isRecord, isText } from "../base/guards";
import { compareNames } from "../base/order";
import { STORAGE_KEYS } from "../storage/keys";
import { isObjectArray, readStoredValue } from "../storage/storedValues";

/** A meal plan or an occasion, as far as recipes need to know it. */
export interface RecipeOccasion {
  readonly name: string;
  readonly items: readonly { readonly recipeId: string }[];
}

/** The household's plans by name. An unreadable list counts as none, and stays as it is. */
export function readRecipeOccasions(): RecipeOccasion[] {
  const { value } = readStoredValue<readonly object[]>(STORAGE_KEYS.recipeOccasions, [], { validate: isObjectArray });
  return value
    .filter(isRecord)
    .map(({ name, items }) => ({
      name: isText(name) ? name : "",
      items: (Array.isArray(items) ? items : []).flatMap((item) =>
        isRecord(item) && isText(item.recipeId) ? [{ recipeId: item.recipeId }] : [],
      ),
    }))
    .sort((a, b) => compareNames(a.name, b.name));
}

/** Whether a plan keeps rows on the shopping list. Plans that can't be read might. */
export function isPlanLinkedToShopping(): boolean {
  const { value, status } = readStoredValue<readonly object[]>(STORAGE_KEYS.recipeOccasions, [], {
    validate: isObjectArray,
  });
  return (
    status === "malformed" ||
    value.some((plan) => isRecord(plan) && isRecord(plan.shoppingLink) && plan.shoppingLink.active === true)
  );
}
