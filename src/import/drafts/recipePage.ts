import type { SavedRecipe } from "../../recipes/recipeRecords";

/** What the reader of recipe pages says of a page. */
export interface RecipePageRecipe
  extends Partial<
    Pick<
      SavedRecipe,
      | "title"
      | "sourceUrl"
      | "thumbnailUrl"
      | "originalImportedText"
      | "ingredients"
      | "instructions"
      | "instructionGroups"
      | "servings"
      | "yieldNote"
      | "timing"
      | "timingSource"
      | "notes"
    >
  > {
  readonly ok: boolean;
  readonly error?: string;
  /** What speaks for it that the page holds a recipe. */
  readonly diagnostics?: {
    readonly structuredRecipeExtracted?: boolean;
    readonly recipeCardFound?: boolean;
    readonly jumpToRecipeFound?: boolean;
    readonly printRecipeFound?: boolean;
    readonly recipeConfidenceScore?: number;
  };
}

export interface RecipePageAnswer {
  readonly ok: boolean;
  readonly error?: string;
  readonly recipe?: RecipePageRecipe;
}

export interface VideoAnswer {
  readonly ok: boolean;
  readonly error?: string;
  readonly descriptionText?: string;
  readonly title?: string;
  readonly channelName?: string;
  readonly thumbnailUrl?: string;
}

/** The two readers of the web that an import needs. They answer with what went wrong, and fail only when cancelled. */
export interface WebReaders {
  readonly readRecipePage: (address: string, signal?: AbortSignal) => Promise<RecipePageAnswer>;
  readonly readVideo: (address: string, signal?: AbortSignal) => Promise<VideoAnswer>;
}
