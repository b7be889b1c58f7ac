import type { PackageSize, StockUnit } from "./catalogueRecords";

// The rows of the built-in catalogue, its data version and its retired ids. The tables stand in catalogueTables.ts:
// this module is small enough for the first page.

/** Names the release of the catalogue data and of the availability rules reading it; a release of either renames it. */
export const RECIPE_AVAILABILITY_DATA_VERSION = "dira-data-2027-01-03-other-languages-v62";

/** An id that is no longer used and the id that stands for it now. */
export interface ConnectedMilRetiredIngredient {
  readonly retiredIngredientId: string;
  readonly canonicalIngredientId: string;
  readonly reason: string;
  readonly lastReviewed: string;
}

export const CONNECTED_MIL_RETIRED_INGREDIENTS: readonly ConnectedMilRetiredIngredient[] = [
  {
    retiredIngredientId: "ING-001603",
    canonicalIngredientId: "ING-001257",
    reason: "Two ids of one ingredient were merged.",
    lastReviewed: "2026-07-25",
  },
];

const redirects = new Map(
  CONNECTED_MIL_RETIRED_INGREDIENTS.map((row) => [row.retiredIngredientId, row.canonicalIngredientId]),
);

/** The id that stands for an ingredient today. Whatever is no retired id comes back unchanged. */
export function resolveConnectedMilIngredientId<Id extends string | null | undefined>(id: Id): Id | string {
  return id ? followRedirects(id, redirects) : id;
}

/** The end of a chain of redirects; in a circle, the first id met again. */
export function followRedirects(id: string, redirects: ReadonlyMap<string, string>): string {
  const visited = new Set<string>();
  let current = id;
  while (!visited.has(current)) {
    visited.add(current);
    current = redirects.get(current) ?? current;
  }
  return current;
}

/** A unit as the tables write it. */
export type CatalogueUnit = "gram" | "kg" | "ml" | "litre" | "each";

/** One built-in ingredient. Its id is stored in households for good. */
export interface ConnectedMilIngredient {
  /** "ING-" and six digits. */
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly category: string;
  readonly subcategory: string;
  readonly defaultPantryUnit: CatalogueUnit;
  readonly defaultRecipeUnit: CatalogueUnit;
  readonly shoppingPackageLabel: string;
  readonly shoppingPackageSize: number;
  readonly shoppingPackageUnit: CatalogueUnit;
  readonly isMasterIngredient: boolean;
  readonly isCustomIngredientAllowed: boolean;
  /** Households are taken to have it at all times. */
  readonly defaultAlwaysInStock?: boolean;
  /** Nobody keeps it as stock, such as tap water. */
  readonly householdNonStock?: boolean;
  readonly storageLocationSuggestion?: string;
  readonly notes?: string;
  readonly identityComplete: boolean;
  readonly aliasReviewed: boolean;
  readonly unitReviewed: boolean;
  readonly weightReviewed: boolean;
  /** The three package fields may serve as a package rule. */
  readonly packageReviewed: boolean;
  readonly densityReviewed: boolean;
  readonly dietaryReviewed: boolean;
  readonly diraReady: boolean;
  readonly needsReview: boolean;
  readonly sourceConfidence: string;
  readonly lastReviewed: string;
  readonly reviewNotes: string;
  readonly milVersion: string;
  readonly ingredientStatus: "active" | "retired";
  readonly createdAt: string;
  readonly updatedAt: string;
  readonly deprecatedByIngredientId?: string;
}

/** What the rows about an ingredient share. They are joined by id; the name is there for people reading the data. */
interface IngredientRow {
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly sourceConfidence: string;
  readonly lastReviewed: string;
  readonly reviewNotes?: string;
}

export interface ConnectedMilAlias extends IngredientRow {
  readonly approvedAlias: string;
  readonly aliasType: string;
  readonly region?: string;
  /** Only such aliases find their ingredient; the others are notes for the curators. */
  readonly safeAutoMatch: boolean;
}

/** A term that must not be taken for the ingredient. All decisions have the same effect. */
export interface ConnectedMilConflict extends IngredientRow {
  readonly conflictTerm: string;
  readonly conflictType: string;
  readonly decision: "relatedNotExact" | "neverMatch" | "cautionOnly" | "requiresUserApproval";
  readonly reason: string;
}

/** A unit word as recipes and till slips write it. */
export interface ConnectedMilUnitToken {
  readonly rawToken: string;
  readonly canonicalToken: string;
  readonly tokenType: string;
  readonly normalisedBaseUnit: "gram" | "ml" | "each";
  readonly displayUnit: string;
  readonly isCountUnit: boolean;
  readonly isPackageLabel: boolean;
  readonly notes?: string;
}

/** A package in which shops sell the ingredient. */
export interface ConnectedMilPackageRule extends IngredientRow {
  readonly packageLabel: string;
  readonly packageSize: number;
  readonly packageUnit: CatalogueUnit;
  /** 1 for the usual package, 2 for a second choice. */
  readonly packagePriority?: number;
  readonly roundingBehaviour: "buyEnoughToCoverShortage" | "buyEnough" | "roundUpToPackage";
  readonly region?: string;
}

/** What cups and spoons of the ingredient hold in one physical form. */
export interface ConnectedMilCupSpoonWeight extends IngredientRow {
  readonly form: string;
  readonly oneCup?: number;
  readonly halfCup?: number;
  readonly quarterCup?: number;
  readonly tablespoon?: number;
  readonly teaspoon?: number;
  readonly unit: "gram" | "ml";
  readonly isDefault?: boolean;
  readonly reviewNotes: string;
}

/** What one piece of the ingredient weighs, counted in one form (each, slice, clove, can ...). */
export interface ConnectedMilDefaultWeight extends IngredientRow {
  readonly formOrUnit: string;
  readonly smallWeight?: number;
  readonly mediumWeight?: number;
  readonly largeWeight?: number;
  readonly defaultWeight: number;
  readonly weightUnit: "gram" | "ml";
  readonly reviewNotes: string;
}

/** What an ingredient starts with when it becomes a pantry item. */
export interface ConnectedMilPantryCatalogItem {
  readonly id: string;
  readonly ingredientId: string;
  readonly name: string;
  readonly category: string;
  readonly subCategory: string;
  readonly defaultPantryUnit: StockUnit;
  readonly defaultPurchaseUnit: StockUnit;
  readonly preferredDisplayUnit: StockUnit;
  readonly unitType: "weight" | "volume" | "count";
  readonly commonPurchaseSize?: number;
  readonly commonPurchaseUnit: StockUnit;
  readonly packageLabel: string;
  readonly packageSizes: readonly PackageSize[];
  readonly storageLocationSuggestion: "pantry" | "fridge" | "freezer";
  readonly defaultAlwaysInStock?: boolean;
}
