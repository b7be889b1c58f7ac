import { memoizeByObject } from "../base/memo";
import { isCustomPantryIngredient } from "../catalogue/display/templates";
import { findConnectedMilIngredientById } from "../catalogue/identity/lookup";
import type { PantryItem } from "../pantry/pantryRecords";
import type { PantryMatchConfidence } from "./availabilityRecords";
import {
  type AvailablePantryItems,
  getIngredientIdentityKey,
  indexFirst,
  isPantryItemAlwaysInStock,
  matchPantryItemByIngredientName,
  splitAvailablePantryItems,
} from "./pantryMatching";
import { readItemStock } from "./stockComparison";

/** A pantry list made ready for many recipes. */
export interface RecipeAvailabilityPantryIndex extends AvailablePantryItems {
  readonly pantryItems: readonly PantryItem[];
  readonly availableById: ReadonlyMap<string, PantryItem>;
  readonly uncheckedById: ReadonlyMap<string, PantryItem>;
  /** What the household added itself, by the identity key of its name. */
  readonly customByNormalizedName: ReadonlyMap<string, PantryItem>;
}

export const createRecipeAvailabilityPantryIndex = memoizeByObject(
  (pantryItems: readonly PantryItem[]): RecipeAvailabilityPantryIndex => {
    const { available, unchecked } = splitAvailablePantryItems(pantryItems);
    const custom = pantryItems.filter(
      (item) => isCustomPantryIngredient(item) && !findConnectedMilIngredientById(item.id),
    );
    return {
      pantryItems,
      available,
      unchecked,
      availableById: indexFirst(available, ({ id }) => id),
      uncheckedById: indexFirst(unchecked, ({ id }) => id),
      customByNormalizedName: indexFirst(custom, ({ name }) => getIngredientIdentityKey(name)),
    };
  },
);

export interface PantryFind {
  readonly item?: PantryItem | undefined;
  readonly confidence: PantryMatchConfidence;
  /** The pantry lists the item as there. */
  readonly isAvailable: boolean;
}

/** The item that serves an ingredient: by its id, else by its name, and one that is there before one that isn't. */
export function findPantryItem(name: string, ingredientId: string, pantry: RecipeAvailabilityPantryIndex): PantryFind {
  const found = findNamedItem(name, ingredientId, pantry);
  if (found.item && found.isAvailable && isInStock(found.item)) return found;
  const standIn = findOtherEggs(ingredientId, pantry);
  return standIn ? { item: standIn, confidence: "normalized", isAvailable: true } : found;
}

function findNamedItem(name: string, ingredientId: string, pantry: RecipeAvailabilityPantryIndex): PantryFind {
  const { available, unchecked, availableById, uncheckedById } = pantry;
  const item = availableById.get(ingredientId);
  if (item) return { item, confidence: "normalized", isAvailable: true };
  const absent = uncheckedById.get(ingredientId);
  if (absent) return { item: absent, confidence: "normalized", isAvailable: false };
  const named = matchPantryItemByIngredientName(name, available);
  if (named.item) return { ...named, isAvailable: true };
  return { ...matchPantryItemByIngredientName(name, unchecked), isAvailable: false };
}

/** Plain, large and free range: to a cook they are all eggs. */
const HEN_EGG_IDS = ["ING-000459", "ING-000728", "ING-000505"];
const EGG_PART_IDS = ["ING-001646", "ING-001647"];

/** The eggs to take where those named, or their whites or yolks, aren't there: the kind that there is most of. */
function findOtherEggs(ingredientId: string, { availableById }: RecipeAvailabilityPantryIndex): PantryItem | undefined {
  if (!HEN_EGG_IDS.includes(ingredientId) && !EGG_PART_IDS.includes(ingredientId)) return undefined;
  return HEN_EGG_IDS.flatMap((id) => availableById.get(id) ?? [])
    .filter(isInStock)
    .sort((a, b) => readItemStock(b).quantity - readItemStock(a).quantity)[0];
}

function isInStock(item: PantryItem): boolean {
  return isPantryItemAlwaysInStock(item) || readItemStock(item).quantity > 0;
}
