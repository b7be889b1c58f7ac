import type { PantryItem } from "../../pantry/pantryRecords";
import type { IngredientQuantity } from "../../parsing/parsedRecords";

// What is known of a recipe's ingredients in the loaded pantries, and what screens and shopping are told of it.

/** One recipe at a number of servings, row by row against the pantries. */
export interface RecipeAvailabilitySnapshot {
  readonly recipeId: string;
  readonly recipeTitle: string;
  /** The servings that the amounts are for; 0 for a recipe that prints none. */
  readonly targetServings: number;
  /** Every ingredient row of the recipe in its order, with all pantry items that stand for it. */
  readonly sourceIngredientMatches: readonly SourceIngredientMatch[];
  /** The rows as people read them: those that need the same pantry item are one. */
  readonly ingredients: readonly IngredientAvailability[];
  readonly summary: RecipeAvailabilitySummary;
}

interface SourceIngredientMatch {
  readonly sourceIndex: number;
  readonly matchedPantryItems: readonly PantryItem[];
}

/** From the best to the worst. "incompatible-unit" means that the row can't be compared. */
export type IngredientAvailabilityStatus = "available" | "optional" | "partial" | "incompatible-unit" | "missing";

/** How a name or id found its pantry item. */
export type PantryMatchConfidence = "normalized" | "exact" | "alias" | "unknown";

export interface IngredientAvailability {
  readonly recipeIngredientName: string;
  /** What the recipe asks for, at the servings chosen. */
  readonly requiredQuantity: IngredientQuantity;
  readonly requiredUnit: string;
  /** The same in `pantryUnit`. */
  readonly convertedRequiredQuantity?: number;
  readonly pantryQuantity: number;
  /** Which part of the food is used, such as the juice of a lemon; empty for all of it. */
  readonly part: string;
  /** The unit in which the two are compared; empty when there is none. */
  readonly pantryUnit: string;
  readonly shortageQuantity?: number;
  readonly shortageUnit?: string;
  readonly optional: boolean;
  readonly notes: string;
  /** The recipe's rows that this one stands for, by their place in the recipe. */
  readonly sourceIndexes: readonly number[];
  /** The parts of the recipe that need it, such as "Sauce". */
  readonly sourceComponents: readonly string[];
  readonly ingredientRole: IngredientRole;
  readonly ingredientImportance: IngredientImportance;
  readonly ingredientImportanceConfidence: ImportanceConfidence;
  readonly ingredientImportanceReasons: readonly string[];
  readonly substitutionCandidates: readonly string[];
  readonly status: IngredientAvailabilityStatus;
  readonly confidence: PantryMatchConfidence;
  /** The explanation that screens show. */
  readonly matchReason: string;
  /** What the user has to decide: which ingredient is meant, or how much of it. */
  readonly reviewReason?: "identity" | "unit";
  readonly matchedPantryItem?: PantryItem;
  /** "unchecked" when the pantry lists the item as not there. */
  readonly pantryPresence?: "available" | "unchecked";
}

export type IngredientRole =
  | "primary"
  | "supporting"
  | "seasoning"
  | "garnish"
  | "cooking-medium"
  | "binder"
  | "structure"
  | "liquid"
  | "sweetener"
  | "leavening"
  | "sauce"
  | "filling"
  | "topping"
  | "flexible"
  | "unknown";

export type IngredientImportance = "critical" | "important" | "recommended" | "optional";

export type ImportanceConfidence = "low" | "medium" | "high";

/** Counts of the rows, the optional ones apart. */
export interface RecipeAvailabilitySummary {
  readonly requiredIngredientCount: number;
  readonly availableCount: number;
  readonly partialCount: number;
  readonly missingCount: number;
  readonly incompatibleCount: number;
  readonly optionalCount: number;
  readonly optionalMissingCount: number;
  /** The required rows that stand in the way of cooking. */
  readonly blockingIngredients: readonly IngredientAvailability[];
  /** 0 to 100. */
  readonly readinessScore: number;
  readonly readinessLabel: "Ready" | "Nearly Ready" | "Missing Items" | "Not Ready";
}

/** How ready a recipe is, as all screens show it and shopping uses it. */
export interface RecipeMatchSummary {
  readonly availability: RecipeAvailability;
  readonly availabilityFilter: AvailabilityFilter;
  /** 0 to 100. */
  readonly matchPercentage: number;
  readonly missingCount: number;
  /** What shopping adds: what is missing, then what is short. */
  readonly missingIngredients: readonly MissingIngredientLine[];
  readonly partialIngredients: readonly MissingIngredientLine[];
  /** The same lines by cause: no pantry has the ingredient, or there isn't enough of it. */
  readonly missingFromPantryIngredients: readonly MissingIngredientLine[];
  readonly insufficientStockIngredients: readonly MissingIngredientLine[];
  /** False for a recipe without a named ingredient. */
  readonly hasStructuredIngredients: boolean;
  readonly canMakeNow: boolean;
  readonly statusLabel: string;
}

type RecipeAvailability = "needs-text" | "unknown" | "available" | "partial" | "missing";

/** How many ingredients a recipe is away from cooking. "all" stands for one that nobody can tell it of yet. */
export type AvailabilityFilter = "all" | "ready" | "one-away" | "two-away" | "three-away" | "four-plus";

/** What a screen asks for; "more-than-two" takes in the last two groups. */
export type WantedAvailabilityFilter = AvailabilityFilter | "more-than-two";

export type AvailabilityFilterCounts = Readonly<Record<WantedAvailabilityFilter, number>>;

/** One line to buy. */
export interface MissingIngredientLine {
  readonly name: string;
  /** The id of the pantry item. */
  readonly ingredientId?: string;
  /** Empty when the amount has to be decided; `originalQuantity` then says what the recipe asks for. */
  readonly quantity: IngredientQuantity;
  readonly unit: string;
  /** What the recipe asks for in all. */
  readonly originalQuantity?: IngredientQuantity;
  readonly originalUnit?: string;
  readonly originalText?: string;
  readonly optional: boolean;
  readonly notes: string;
}
