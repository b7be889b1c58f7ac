import type { PurchaseMethod } from "../catalogue/catalogueRecords";
import type { PlanningSource } from "../plans/planRecords";

/** One row of the household's shopping list. */
export interface ShoppingListItem {
  readonly id: string;
  readonly name: string;
  /** The amount still to buy, in `unit`. */
  readonly quantity: number;
  readonly unit: string;
  /** It lies in the trolley. */
  readonly checked: boolean;
  /** What lies there, for rows whose need may change meanwhile. */
  readonly taken?: TakenPurchase;
  readonly notes: string;
  /** The id of the catalogue's ingredient or of the household's own. */
  readonly ingredientId?: string;
  /** The first source in the form of older rows, which have no `sources`. */
  readonly linkedRecipeId?: string;
  readonly linkedRecipeTitle?: string;
  readonly linkedRecipeRef?: string;
  /** Why the row is needed. */
  readonly sources?: readonly ShoppingItemSource[];
  /** Meal planning keeps this row. Nobody else changes what it asks for. */
  readonly planningSources?: readonly PlanningSource[];
  /** What is needed, before it is rounded to what shops sell. */
  readonly neededQuantity?: number;
  readonly neededUnit?: string;
  /** What to buy for it. */
  readonly buyQuantity?: number;
  readonly buyUnit?: string;
  /** The one package size to buy, and how many. It counts only while `isPackageRounded`. */
  readonly packageCount?: number;
  readonly packageLabel?: string;
  readonly packageSize?: number;
  readonly packageUnit?: string;
  readonly isPackageRounded?: boolean;
  /** Shown in place of the plain need, such as "Needed: 2 large (~300 g)". */
  readonly shoppingNeededLabel?: string;
  /** How to buy what shops weigh. */
  readonly shoppingPracticalLabel?: string;
  readonly purchaseMethod?: PurchaseMethod;
  /** A row without a class is food. */
  readonly inventoryClass?: "food" | "kitchen-consumable" | "other" | "ignore";
  readonly classificationSource?: "shopping-list" | "mil-match" | "user" | "receipt-ocr";
  readonly householdSupplyId?: string;
  readonly kitchenConsumableId?: string;
  readonly capture?: ShoppingItemCapture;
}

/** What was taken from the shelf when a row was ticked. */
export interface TakenPurchase {
  readonly quantity: number;
  readonly unit: string;
  /** As the list said it: "Buy: 1 carton / 12". */
  readonly label: string;
  /** The keys of the recipes and planned things that it was taken for. */
  readonly reasons: readonly string[];
}

/** One reason why a row is needed. */
export interface ShoppingItemSource {
  readonly recipeId: string;
  readonly recipeRef: string;
  readonly recipeTitle: string;
  /** All that the recipe asks for, not only what was short. */
  readonly neededQuantity: number;
  readonly neededUnit: string;
  readonly neededDisplayLabel?: string;
  readonly occasionId?: string;
  readonly occasionName?: string;
  readonly occasionItemId?: string;
  readonly mealId?: string;
  readonly mealName?: string;
  readonly occasionDate?: string;
}

/** The product that a row stands for, as far as the list itself uses it. The rest is kept as it comes. */
export interface ShoppingItemCapture {
  readonly matchedIngredientId?: string;
  readonly productGroupId?: string;
  readonly productProfileId?: string;
  /** The brand; empty for what has none. */
  readonly originalProductName?: string;
  readonly packageCount?: number;
  /** The size of one package. */
  readonly packageQuantity?: number;
  readonly packageUnit?: string;
}
