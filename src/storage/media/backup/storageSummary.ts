import { sha256Hex } from "../../../base/hash";
import { withMediaStore } from "../records/mediaDatabase";
import { isVaultRecord, type VaultRecord } from "../records/mediaForms";
import { collectVaultReferences, visitRecords } from "../records/mediaHousekeeping";
import type { MediaVaultObject } from "../vault/vaultObject";
import { type RecipeMediaVaultStatus, readRecipeMediaVaultStatus } from "../vault/vaultUpkeep";

/** How many pictures the household has, where they lie and how much room they take. */
export async function readRecipeMediaStorageSummary(): Promise<RecipeMediaVaultStatus> {
  const references: MediaVaultObject[] = [];
  const inlineSizes = new Map<string, number>();
  let imageCount = 0;
  await withMediaStore("readonly", { failed: "Recipe media records could not be read." }, (store) =>
    visitRecords(store, (record) => {
      references.push(...collectVaultReferences(record));
      if (!isVaultRecord(record)) return;
      imageCount += countPictures(record);
      // The pictures themselves could be more than fits into memory.
      for (const dataUrl of collectInlinePictures(record)) inlineSizes.set(sha256Hex(dataUrl), countBytes(dataUrl));
    }),
  );
  return readRecipeMediaVaultStatus(references, imageCount, {
    uniqueObjectCount: inlineSizes.size,
    usedBytes: [...inlineSizes.values()].reduce((sum, size) => sum + size, 0),
  });
}

/** The small picture beside a recipe's own doesn't count. */
function countPictures(record: VaultRecord): number {
  if (record.kind === "recipe-display-media") return 1;
  if (record.kind === "recipe-source-media") return (record.mediaObjects ?? record.imageDataUrls ?? []).length;
  const main = record.imageMediaObjects ?? record.imageDataUrls ?? [];
  const closeUps = record.recipeCloseUpMediaObjects ?? record.recipeCloseUpImageDataUrls ?? [];
  return main.length + closeUps.length;
}

function collectInlinePictures(record: VaultRecord): readonly string[] {
  if (record.kind === "recipe-source-media") return record.imageDataUrls ?? [];
  if (record.kind === "native-scan-media") {
    return [...(record.imageDataUrls ?? []), ...(record.recipeCloseUpImageDataUrls ?? [])];
  }
  return [record.imageDataUrl, record.thumbnailImageDataUrl].filter((dataUrl) => dataUrl !== undefined);
}

/** How many bytes the Base64 part of a data URL stands for. */
function countBytes(dataUrl: string): number {
  const body = dataUrl.slice(dataUrl.indexOf(",") + 1).replace(/\s+/g, "");
  const padding = body.endsWith("==") ? 2 : body.endsWith("=") ? 1 : 0;
  return Math.max(0, Math.floor((3 * body.length) / 4) - padding);
}
