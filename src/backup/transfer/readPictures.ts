import type { SavedRecipe } from "../../recipes/recipeRecords";
import { readRecipeMediaVaultObjects } from "../../storage/media/mediaVault";
import { readRecipeDisplayMedia } from "../../storage/media/records/displayMedia";
import { readSourceRecord } from "../../storage/media/records/sourceMedia";
import { resolveMediaVault } from "../../storage/media/vault/vaultDirectory";
import { type HeldPictures, holdPictures, listPictures } from "./recipeCollection";

/**
 * The pictures of recipes, read one after the other. Those that are damaged or gone are no reason to keep all others
 * back: `incomplete` has the ids under which some are missing.
 */
export async function readRecipePictures(recipes: readonly SavedRecipe[]) {
  const { sources, displays } = listPictures(recipes);
  const sourceMedia: Record<string, HeldPictures> = {};
  const displayMedia: Record<string, HeldPictures> = {};
  const incomplete = new Set<string>();
  for (const id of sources) {
    const record = await readUnlessDamaged(readSourceRecord(id));
    const { mediaObjects = [], imageDataUrls = [], updatedAt = "" } = record ?? {};
    const pictures = [...imageDataUrls];
    for (const object of mediaObjects) {
      pictures.push(...((await readUnlessDamaged(readRecipeMediaVaultObjects([object]))) ?? []));
    }
    if (pictures.length > 0) sourceMedia[id] = holdPictures({ recipeId: id, imageDataUrls: pictures, updatedAt });
    if (pictures.length === 0 || pictures.length < mediaObjects.length) incomplete.add(id);
  }
  for (const id of displays) {
    const media = await readUnlessDamaged(readRecipeDisplayMedia(id));
    if (media) displayMedia[id] = holdPictures(media);
    else incomplete.add(id);
  }
  return { sourceMedia, displayMedia, incomplete };
}

async function readUnlessDamaged<Found>(reading: Promise<Found>): Promise<Found | null> {
  try {
    return await reading;
  } catch (error) {
    // Without a vault none can be read: a file that lacks them all would be worth little.
    if (!(await resolveMediaVault())) throw error;
    return null;
  }
}
