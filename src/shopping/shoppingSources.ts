import type { ShoppingItemSource, ShoppingListItem } from "./shoppingRecords";

/** The row's need before it is rounded to what shops sell. */
export function getNeed({ quantity, unit, neededQuantity = quantity, neededUnit = unit }: ShoppingListItem) {
  return { neededQuantity, neededUnit };
}

/** Why a row is needed. Older rows name one recipe in fields of their own. */
export function shoppingItemSources(row: ShoppingListItem): readonly ShoppingItemSource[] {
  if (row.sources && row.sources.length > 0) return row.sources;
  if (!row.linkedRecipeId) return [];
  return [
    {
      recipeId: row.linkedRecipeId,
      recipeRef: row.linkedRecipeRef || "#???",
      recipeTitle: row.linkedRecipeTitle || "Recipe",
      ...getNeed(row),
    },
  ];
}

/** A recipe stays the same source when it gets another title. */
export function shoppingSourceKey({
  occasionId,
  occasionItemId,
  recipeId,
}: Partial<Pick<ShoppingItemSource, "occasionId" | "occasionItemId" | "recipeId">>): string {
  return occasionId && occasionItemId
    ? `${occasionId}:item:${occasionItemId}`
    : `${occasionId || "recipe"}:${recipeId}`;
}

/** The keys of the recipes and planned things that a row is for; none for what somebody typed. */
export function listReasons(row: ShoppingListItem): readonly string[] {
  return (row.planningSources?.length ? row.planningSources : shoppingItemSources(row)).map(shoppingSourceKey);
}

/** The source of a package that somebody sent to the list from the pantry. */
export const SENT_PACKAGE = "pantry-send-to-shop";

/** The source of what runs low. */
export const LOW_STOCK = "low-stock";

/** The recipes and planned dishes that a row is for. What was sent or let refill is somebody's own wish. */
export const listRecipeSources = (row: ShoppingListItem): readonly ShoppingItemSource[] =>
  shoppingItemSources(row).filter(({ recipeId }) => recipeId !== SENT_PACKAGE && recipeId !== LOW_STOCK);

export const isSentPackage = ({ recipeId }: ShoppingItemSource) => recipeId === SENT_PACKAGE;

/** A row that says no more than a name. */
export function isEmptyShoppingItem(row: ShoppingListItem): boolean {
  const { quantity, neededQuantity = 0, capture } = row;
  return quantity === 0 && neededQuantity === 0 && capture === undefined && listReasons(row).length === 0;
}
