import type { PackageSize, PurchaseRule } from "../catalogue/catalogueRecords";

/** The stored document: which pantries there are, what each holds, and how the household keeps an ingredient. */
export interface PantryState {
  readonly schemaVersion: 3;
  readonly stock: readonly PantryStockItem[];
  readonly profiles: readonly PantryProfileRecord[];
  readonly activePantryId: string;
  readonly loadedPantryIds: readonly string[];
  /** Pantries that earlier versions made by themselves and that no device may bring back. */
  readonly retiredBuiltInPantryProfileIds?: readonly string[];
  readonly updatedAt: string;
}

/** How an ingredient is bought, and what it looks like. */
interface Purchase {
  readonly package: string;
  /** Of one package. Without package sizes it is 0: anything else would come back as the only one. */
  readonly size: number;
  readonly defaultPurchaseUnit?: string;
  readonly commonPurchaseSize?: number;
  readonly commonPurchaseUnit?: string;
  readonly packageLabel?: string;
  readonly packageSizes?: readonly PackageSize[];
  readonly purchaseRule?: PurchaseRule;
  readonly roundShoppingToPackageSize?: boolean;
  readonly imageUrl?: string;
}

/** One ingredient that the household has stocked, edited or added. */
export interface PantryStockItem extends Purchase {
  readonly id: string;
  /** The catalogue's id; absent for an ingredient that the household added. */
  readonly ingredientId?: string;
  readonly customName?: string;
  readonly customCategory?: string;
  readonly customSubCategory?: string;
  readonly isCustom: boolean;
  /** What the last save expected. The truth is the replay of the stock ledger. */
  readonly quantity: number;
  readonly unit: string;
  readonly minimumStock: number;
  /** The ingredient counts as there, whatever its quantity. */
  readonly alwaysInStock?: boolean;
  readonly storageLocation: StorageLocation;
  readonly notes: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}

export const STORAGE_LOCATIONS = ["pantry", "fridge", "freezer", "other"] as const;
export type StorageLocation = (typeof STORAGE_LOCATIONS)[number];

/** One pantry as stored. */
export interface PantryProfileRecord {
  readonly id: string;
  readonly name: string;
  readonly ingredientIds: readonly string[];
  readonly customCategoryPaths?: readonly CategoryPath[];
  readonly createdAt?: string;
  readonly updatedAt?: string;
  /** The time of creation wasn't recorded, but set when older data was taken over. */
  readonly createdAtWasInferred?: true;
  /** What the household decided about purchases and this pantry. Kept as it comes. */
  readonly receiptMembershipOverrides?: readonly unknown[];
}

export interface CategoryPath {
  readonly category: string;
  readonly subCategory: string;
}

/** One ingredient of a pantry as screens and rules see it: the catalogue's entry under the household's own settings. */
export interface PantryItem extends Purchase {
  readonly id: string;
  readonly name: string;
  readonly category: string;
  readonly subCategory: string;
  readonly quantity: number;
  readonly unit: string;
  readonly minimumStock?: number;
  /** Absent is not false: the ingredient's own default then counts. */
  readonly alwaysInStock?: boolean;
  /** False asks for its removal from the pantry. */
  readonly availableInPantry?: boolean;
  /** The household doesn't eat it: recipes take it only where they name it. Worked out at each read, never stored. */
  readonly isExcluded?: true;
  readonly defaultPantryUnit: string;
  readonly preferredDisplayUnit: string;
  readonly unitType: "weight" | "volume" | "count";
  readonly unitSystem: string;
  readonly storageLocation: string;
  readonly state: string;
  readonly notes: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}

/** One pantry with its ingredients, as screens and rules see it. */
export interface PantryProfile {
  readonly id: string;
  /** The stored name. Screens show `getPantryProfileDisplayName`. */
  readonly name: string;
  readonly items: readonly PantryItem[];
  readonly customCategoryPaths?: readonly CategoryPath[];
  readonly createdAt?: string;
  readonly updatedAt?: string;
  readonly createdAtWasInferred?: true;
}
