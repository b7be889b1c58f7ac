import { isRecord } from "../../../base/guards";
import { isMediaVaultObject, isMediaVaultObjectList, type MediaVaultObject } from "../vault/vaultObject";
import { type AbandonedPictures, sweepRecipeMediaVault, type VaultHousekeepingResult } from "../vault/vaultUpkeep";
import { type MediaStore, withMediaStore } from "./mediaDatabase";
import {
  MOST_SCAN_CLOSE_UPS,
  MOST_SCAN_IMAGES,
  MOST_SOURCE_IMAGES,
  PENDING_PREFIXES,
  PRODUCT_PREFIX,
} from "./mediaForms";

/** Removes the pictures from the vault that no record shows. */
export function runRecipeMediaHousekeeping(abandoned?: AbandonedPictures): Promise<VaultHousekeepingResult> {
  const readReferences = () =>
    withMediaStore("readonly", { failed: "Recipe media references could not be read." }, async (store) => {
      const references: MediaVaultObject[] = [];
      await visitRecords(store, (record) => references.push(...collectVaultReferences(record)));
      return references;
    });
  return sweepRecipeMediaVault(readReferences, abandoned);
}

/** The same after work that is done whether or not the clean-up succeeds. */
export async function tidyRecipeMedia(abandoned?: AbandonedPictures): Promise<void> {
  await runRecipeMediaHousekeeping(abandoned).catch((error) =>
    console.warn("[Provendi] Pictures that nothing uses are left to the next clean-up.", error),
  );
}

let timer: ReturnType<typeof setTimeout> | undefined;

/** Cleans up once no picture has been saved for two seconds. */
export function scheduleRecipeMediaHousekeeping(): void {
  clearTimeout(timer);
  timer = setTimeout(tidyRecipeMedia, 2_000);
}

const HEAVY_PREFIXES = [PRODUCT_PREFIX, ...Object.values(PENDING_PREFIXES)];

/**
 * Shows every record that may refer to the vault, whoever it belongs to, one at a time. Product photos and the pages of
 * an unfinished scan lie within their records and are the bulk of the store, so they are not even read.
 */
export async function visitRecords(
  store: MediaStore<"readonly" | "readwrite">,
  visit: (record: unknown) => void,
): Promise<void> {
  for (const key of await store.getAllKeys()) {
    if (!HEAVY_PREFIXES.some((prefix) => key.startsWith(prefix))) visit(await store.get(key));
  }
}

/** Every picture of the vault that a record of any kind refers to. */
export function collectVaultReferences(record: unknown): MediaVaultObject[] {
  if (!isRecord(record)) return [];
  return [
    ...[record.mediaObject, record.thumbnailMediaObject].filter(isMediaVaultObject),
    ...takeList(record.mediaObjects, MOST_SOURCE_IMAGES),
    ...takeList(record.imageMediaObjects, MOST_SCAN_IMAGES),
    ...takeList(record.recipeCloseUpMediaObjects, MOST_SCAN_CLOSE_UPS),
  ];
}

function takeList(value: unknown, most: number): readonly MediaVaultObject[] {
  return isMediaVaultObjectList(value, most) ? value : [];
}
