import type { BaseStockUnit } from "../catalogue/catalogueRecords";
import type { IngredientQuantity, RecipeTiming } from "../parsing/parsedRecords";

// What the household's recipe lists hold, field by field as stored.

/** One recipe. Texts without content are empty. Times are ISO 8601 texts in UTC, absent where nobody noted them. */
export interface SavedRecipe {
  readonly id: string;
  /** The number people know the recipe by, such as "#042". */
  readonly recipeRef?: string;
  readonly title: string;
  readonly sourceType: RecipeSourceType;
  readonly sourceUrl: string;
  readonly videoUrl: string;
  /** A link, or the picture itself until it has its own media record; empty from then on. */
  readonly thumbnailUrl: string;
  readonly displayImageMediaId?: string;
  /** The first of `originalRecipeImageUrls`. */
  readonly originalRecipeImageUrl?: string;
  /** Photos of the cookbook page, as links or the pictures themselves. Only recipes from photos have them. */
  readonly originalRecipeImageUrls?: readonly string[];
  readonly originalRecipeMediaId?: string;
  readonly channelName: string;
  readonly recipeText: string;
  readonly originalImportedText: string;
  readonly youtubeDescriptionText: string;
  /** One sentence on where the recipe came from. */
  readonly importSourceNotes: string;
  readonly importDebug: RecipeImportDebug;
  readonly importMode: RecipeImportMode;
  readonly yieldNote: string;
  /** The servings that the quantities are for; 0 when the source names none. */
  readonly servings: number;
  readonly timing?: RecipeTiming;
  readonly timingSource?: RecipeTimingSource;
  readonly ingredients: readonly RecipeIngredient[];
  readonly instructions: readonly string[];
  readonly instructionGroups: readonly InstructionGroup[];
  readonly tags: readonly string[];
  readonly category: string;
  /** The name of the book or chapter that the recipe is shown under. */
  readonly userFolder: string;
  readonly recipeBookPlacements?: readonly RecipeBookPlacement[];
  readonly recipeBookIds?: readonly string[];
  readonly recipeBookChapterId?: string;
  readonly occasionIds?: readonly string[];
  readonly linkedRecipeUrls: readonly string[];
  readonly notes: string;
  /** The versions of the rules that last read the recipe's text, ingredients and units. */
  readonly importerVersion?: number;
  readonly diraVersion?: number;
  readonly guscVersion?: number;
  readonly createdAt?: string;
  readonly updatedAt?: string;
}

type RecipeSourceType = "youtube" | "website" | "book-photo" | "document" | "manual" | "pasted-text";
export type RecipeImportMode = "linkedRecipe" | "youtubeDescriptionRecipe" | "videoOnly" | "manual";
export type RecipeTimingSource = "user" | "imported-text" | "structured-data" | "ocr";

/** What the import noted about the recipe, and what the user has changed since. Other members are kept as they come. */
export interface RecipeImportDebug {
  readonly manualEntry?: true;
  readonly manualPhotoOnly?: true;
  readonly manualVideoOnly?: true;
  readonly userEditedServings?: boolean;
  readonly importedServings?: number;
  readonly importedTiming?: RecipeTiming;
  readonly userEditedTimingFields?: Readonly<Partial<Record<keyof RecipeTiming, true>>>;
  /** When the user confirmed the book of an automatically read recipe. */
  readonly automaticRecipeDestinationConfirmedAt?: string;
  readonly recipeDisplayImageCleared?: boolean;
  readonly [note: string]: unknown;
}

/** One ingredient row of a recipe. */
export interface RecipeIngredient {
  /** As the recipe names it. */
  readonly name: string;
  readonly quantity: IngredientQuantity;
  /** A canonical unit name, else the recipe's own word; empty when there is none. */
  readonly unit: string;
  readonly optional: boolean;
  readonly notes: string;
  /** The part of the recipe it belongs to, such as "Sauce". */
  readonly component?: string;
  readonly sourceIngredientLine?: string;
  readonly originalText?: string;
  readonly originalQuantity?: IngredientQuantity;
  readonly originalUnit?: string;
  readonly displayQuantity?: IngredientQuantity;
  readonly displayUnit?: string;
  /** The catalogue ingredient that the row stands for, with its name and stock unit. */
  readonly ingredientId?: string;
  readonly canonicalName?: string;
  readonly canonicalPantryUnit?: BaseStockUnit;
  /** For ingredients sold in variants: "Strawberry Yoghurt", "Strawberry", and whether the recipe said so. */
  readonly displayName?: string;
  readonly variantLabel?: string;
  readonly variantSource?: "default" | "explicit";
  readonly normalizationStatus?: "normalized" | "unresolved-identity" | "needs-review";
  /** Whether the recipe needs an amount, or only that the ingredient is there. */
  readonly requirementMode?: "presence" | "quantity";
  /** The user set the amount: it is never derived again. */
  readonly userEditedQuantity?: boolean;
  /** The user typed or chose the name. */
  readonly userEditedIdentity?: boolean;
  /** The user confirmed the catalogue ingredient. */
  readonly milIdentityConfirmedByUser?: boolean;
}

/** A section of the method. It runs from its first step to the next section. */
export interface InstructionGroup {
  readonly name: string;
  readonly startIndex: number;
}

export interface RecipeBook {
  readonly id: string;
  readonly name: string;
  readonly kind: "master" | "imported" | "scanned" | "video" | "custom";
  readonly isProtected: boolean;
  readonly isEditable: boolean;
  readonly description: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}

export interface RecipeBookChapter {
  readonly id: string;
  readonly recipeBookId: string;
  readonly name: string;
  readonly group: "eatingTime" | "course" | "drinks" | "library";
  /** Lower numbers stand first in the book. */
  readonly sortOrder: number;
  readonly description: string;
}

/** One place of a recipe: a book, and perhaps a chapter of it. */
export interface RecipeBookPlacement {
  readonly bookId: string;
  readonly chapterId?: string;
}

export interface RecipeBookStructure {
  readonly books: readonly RecipeBook[];
  readonly chapters: readonly RecipeBookChapter[];
}
