import { isFilledText, isListOf, isRecord, isText } from "../../base/guards";
import { readBookPhotoOriginalImageUrls } from "../../recipes/pictures/displayImage";
import type { SavedRecipe } from "../../recipes/recipeRecords";

export const UNFINISHED_REVIEW = "import-review";

/** A review that is open, corrected or not. */
export interface UnfinishedReview {
  /** What the import has brought. Photos are too large to be written with every word that is typed. */
  readonly draft: SavedRecipe;
  readonly hasPhotos: boolean;
  /** What the user has changed. */
  readonly edits: Partial<SavedRecipe>;
}

export function isUnfinishedReview(value: unknown): value is UnfinishedReview {
  const draft = isRecord(value) && isRecord(value.edits) ? value.draft : undefined;
  return (
    isRecord(draft) &&
    isFilledText(draft.id) &&
    isText(draft.title) &&
    isListOf(draft.instructions, isText) &&
    isListOf(draft.ingredients, isRecord)
  );
}

export function keepReview(draft: SavedRecipe, recipe: SavedRecipe): UnfinishedReview {
  const hasPhotos = readBookPhotoOriginalImageUrls(draft).length > 0;
  const names = Object.keys(recipe) as (keyof SavedRecipe)[];
  const changed = names.filter((name) => recipe[name] !== draft[name]).map((name) => [name, recipe[name]]);
  const { originalRecipeImageUrl: _first, originalRecipeImageUrls: _all, ...withoutPhotos } = draft;
  return { draft: hasPhotos ? withoutPhotos : draft, hasPhotos, edits: Object.fromEntries(changed) };
}
