import { isFilledText } from "../../base/guards";
import { createPrefixedId } from "../../base/ids";
import { assertDataEpochCurrent, readDataEpoch } from "../../storage/dataEpoch";
import {
  readRecipeDisplayMedia,
  removeRecipeDisplayMedia,
  saveRecipeDisplayMedia,
} from "../../storage/media/records/displayMedia";
import {
  readRecipeSourceMedia,
  removeRecipeSourceMedia,
  saveRecipeSourceMedia,
} from "../../storage/media/records/sourceMedia";
import { readShownPhotos } from "../../storage/media/records/unusedPictures";
import { type Immediate, withStoredData } from "../../storage/withStoredData";
import type { SavedRecipe } from "../recipeRecords";
import { isEmbeddedImageUrl } from "./displayImage";

/** What recipes need of the records that keep one kind of their pictures. */
interface RecipeMediaOperations<Media, Pictures> {
  readonly read: (id: string) => Promise<Media | null | undefined>;
  readonly save: (id: string, pictures: Pictures) => Promise<unknown>;
  readonly remove: (id: string) => Promise<unknown>;
}

/** The picture that a recipe shows. */
export type RecipeDisplayOperations = RecipeMediaOperations<{ readonly imageDataUrl: string }, string>;
/** The photos of the page that a recipe was read from. */
export type RecipeSourceOperations = RecipeMediaOperations<
  { readonly imageDataUrls: readonly string[] },
  readonly string[]
>;

export const RECIPE_DISPLAY_MEDIA_OPERATIONS: RecipeDisplayOperations = {
  read: readRecipeDisplayMedia,
  save: saveRecipeDisplayMedia,
  remove: removeRecipeDisplayMedia,
};
export const RECIPE_SOURCE_MEDIA_OPERATIONS: RecipeSourceOperations = {
  read: readRecipeSourceMedia,
  save: saveRecipeSourceMedia,
  remove: removeRecipeSourceMedia,
};

export function hasOriginalRecipePhotos(recipe: SavedRecipe): boolean {
  const { originalRecipeMediaId, originalRecipeImageUrl, originalRecipeImageUrls = [] } = recipe;
  return [originalRecipeMediaId, originalRecipeImageUrl, ...originalRecipeImageUrls].some(isFilledText);
}

/** Files pictures under a new id and gives the id. */
export type FilePictures = <Pictures>(
  prefix: "recipe-display" | "recipe-source",
  operations: RecipeMediaOperations<unknown, Pictures>,
  pictures: Pictures,
) => Promise<string>;

/** Files the picture of a recipe from a cookbook as the photo of its page, where the recipe keeps no other. */
export async function filePagePhoto(
  recipe: SavedRecipe,
  source: RecipeSourceOperations,
  file: FilePictures,
): Promise<string | undefined> {
  const { sourceType, thumbnailUrl } = recipe;
  if (sourceType !== "book-photo" || !isEmbeddedImageUrl(thumbnailUrl) || hasOriginalRecipePhotos(recipe))
    return undefined;
  const filed = await source.read(recipe.id);
  return file("recipe-source", source, [...new Set([thumbnailUrl, ...(filed?.imageDataUrls ?? [])])]);
}

/** Stores the recipes that name the pictures, unless the device's data was erased meanwhile. */
type StoreRecipes = <Result>(store: () => Immediate<Result>) => Promise<Result>;

/** Runs work that files pictures. In the end those that it made and nothing shows are gone again. */
export async function withNewMedia<Result>(
  work: (file: FilePictures, store: StoreRecipes) => Promise<Result>,
): Promise<Result> {
  const epoch = readDataEpoch();
  const made: { readonly id: string; readonly name: string; readonly remove: (id: string) => Promise<unknown> }[] = [];
  const file: FilePictures = async (prefix, { save, remove }, pictures) => {
    const id = createPrefixedId(prefix);
    made.push({ id, name: `${prefix}:${id}`, remove });
    await save(id, pictures);
    return id;
  };
  try {
    return await work(file, (store) =>
      withStoredData(() => {
        assertDataEpochCurrent(epoch);
        return store();
      }),
    );
  } finally {
    const shown = readShownPhotos();
    // What can't be removed now is found by the clean-up of unused pictures.
    for (const { id, name, remove } of made) if (shown && !shown.has(name)) await remove(id).catch(() => undefined);
  }
}
