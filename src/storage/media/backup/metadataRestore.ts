import { isFilledText, isRecord } from "../../../base/guards";
import { leaseVaultObjects, releaseRecipeMediaVaultLeases, type VaultRestoreSession } from "../mediaVault";
import { explained, withMediaStore } from "../records/mediaDatabase";
import {
  DISPLAY_PREFIX,
  MOST_SCAN_CLOSE_UPS,
  MOST_SCAN_IMAGES,
  MOST_SOURCE_IMAGES,
  SCAN_PREFIX,
  SOURCE_PREFIX,
  type VaultRecord,
} from "../records/mediaForms";
import { collectVaultReferences, tidyRecipeMedia, visitRecords } from "../records/mediaHousekeeping";
import { isMediaVaultObject, type MediaVaultObject } from "../vault/vaultObject";
import {
  isVaultRecordInScope,
  type RecipeMediaBackupScope,
  type RecipeMediaBackupSnapshot,
  readVaultRecords,
  recipeMediaVaultScopeIncludesKind,
} from "./backupSnapshot";

/** The records of a streamed backup, which take the place of the device's own: for good once finalized. */
export interface RecipeMediaMetadataRestore {
  commit(): Promise<void>;
  /** Brings the device's own records back, with their pictures. */
  rollback(): Promise<void>;
  finalize(): Promise<void>;
}

/** Checks the records of a backup against the pictures that have arrived. A failure gives those up. */
export async function beginRecipeMediaVaultMetadataRestore(
  snapshot: RecipeMediaBackupSnapshot,
  vaultRestore: VaultRestoreSession,
): Promise<RecipeMediaMetadataRestore> {
  try {
    const records = checkSnapshot(snapshot);
    assertSameHashes(snapshot.objects, vaultRestore.verifiedObjectHashes);
    const earlier = await readVaultRecords(snapshot.scope);
    // Once replaced, no record shows the earlier pictures: any window's clean-up would take them before a rollback.
    const leases = await leaseVaultObjects(earlier.flatMap(collectVaultReferences));
    return createRestore(snapshot.scope, records, earlier, leases, vaultRestore);
  } catch (error) {
    await vaultRestore.rollback();
    throw error;
  }
}

function createRestore(
  scope: RecipeMediaBackupScope,
  records: readonly VaultRecord[],
  earlier: readonly VaultRecord[],
  leases: readonly string[],
  vaultRestore: VaultRestoreSession,
): RecipeMediaMetadataRestore {
  let committed = false;
  let complete = false;

  async function commit(): Promise<void> {
    if (complete) throw new Error("The recipe media restore transaction is already complete.");
    try {
      await replaceRecords(scope, records);
      committed = true;
    } catch (error) {
      await rollback().catch((rollbackError: unknown) => {
        const message = "Recipe media metadata failed to commit and its rollback also failed.";
        throw new AggregateError([error, rollbackError], message);
      });
      throw error;
    }
  }

  async function rollback(): Promise<void> {
    if (complete) return;
    complete = true;
    if (committed) {
      await replaceRecords(scope, earlier).catch((cause: unknown) => {
        throw new Error("Recipe media restore metadata could not be rolled back.", { cause });
      });
    }
    await vaultRestore.rollback();
    await releaseRecipeMediaVaultLeases(leases);
  }

  async function finalize(): Promise<void> {
    if (complete) return;
    if (!committed) throw new Error("Recipe media restore metadata must commit before it can be finalized.");
    complete = true;
    vaultRestore.finalize();
    await releaseRecipeMediaVaultLeases(leases);
    await tidyRecipeMedia();
  }

  return { commit, rollback, finalize };
}

async function replaceRecords(scope: RecipeMediaBackupScope, records: readonly VaultRecord[]): Promise<void> {
  const messages = {
    failed: "Recipe media restore metadata could not be saved.",
    interrupted: "Recipe media restore metadata was interrupted.",
  };
  const restoredAt = new Date().toISOString();
  await withMediaStore("readwrite", messages, async (store) => {
    const replaced: string[] = [];
    const note = (record: unknown) => {
      if (isVaultRecordInScope(record, scope)) replaced.push(record.id);
    };
    await explained(() => visitRecords(store, note), "Recipe media restore metadata could not be read.");
    for (const id of replaced) await store.delete(id);
    for (const record of records) {
      await store.put(record.kind === "recipe-display-media" ? { ...record, restoredAt } : record);
    }
  });
}

/** The records of a streamed backup, ready to be put beside the device's own once all pictures have arrived. */
export function readArrivedRecords(
  snapshot: RecipeMediaBackupSnapshot,
  { verifiedObjectHashes }: VaultRestoreSession,
): readonly VaultRecord[] {
  const records = checkSnapshot(snapshot);
  assertSameHashes(snapshot.objects, verifiedObjectHashes);
  return records;
}

/** The records as the database keeps them. Throws when the backup doesn't hold together. */
function checkSnapshot({ schemaVersion, scope, records, objects }: RecipeMediaBackupSnapshot): VaultRecord[] {
  const isKnownScope = scope === "saved-recipes" || scope === "all-recipe-media";
  if (schemaVersion !== 1 || !isKnownScope || !Array.isArray(records) || !Array.isArray(objects)) {
    throw new Error("The streamed recipe media backup metadata is invalid.");
  }
  const sizes = new Map<string, number>();
  for (const object of objects) {
    if (!isMediaVaultObject(object) || sizes.has(object.hash)) {
      throw new Error("The streamed recipe media backup contains an invalid or duplicate object descriptor.");
    }
    sizes.set(object.hash, object.byteLength);
  }
  const checked = new Map<string, VaultRecord>();
  for (const record of records) {
    if (!isRecord(record) || !recipeMediaVaultScopeIncludesKind(scope, record.kind)) {
      throw new Error("The streamed recipe media backup contains a record outside its declared scope.");
    }
    const stored = toStoredRecord(record, sizes);
    if (checked.has(stored.id)) throw new Error("The streamed recipe media backup repeats a logical record.");
    checked.set(stored.id, stored);
  }
  return [...checked.values()];
}

function toStoredRecord(record: Record<string, unknown>, sizes: ReadonlyMap<string, number>): VaultRecord {
  const { kind, recipeId, mediaId, updatedAt } = record;
  const take = (list: unknown, most: number): MediaVaultObject[] => {
    const isKnown = (object: unknown) => isMediaVaultObject(object) && sizes.get(object.hash) === object.byteLength;
    if (Array.isArray(list) && list.length <= most && list.every(isKnown)) return list;
    throw new Error("The streamed recipe media backup contains an invalid logical media reference.");
  };
  if (kind === "recipe-source-media") {
    const mediaObjects = take(record.mediaObjects, MOST_SOURCE_IMAGES);
    if (!isFilledText(recipeId) || !isFilledText(updatedAt) || mediaObjects.length === 0) {
      throw new Error("The streamed recipe source metadata is incomplete.");
    }
    return { id: SOURCE_PREFIX + recipeId, kind, recipeId, updatedAt, mediaObjects };
  }
  if (kind === "recipe-display-media") {
    const [mediaObject] = take([record.mediaObject], 1);
    const [thumbnail] = record.thumbnailMediaObject === undefined ? [] : take([record.thumbnailMediaObject], 1);
    if (!isFilledText(mediaId) || !isFilledText(updatedAt)) {
      throw new Error("The streamed recipe display metadata is incomplete.");
    }
    const pictures = { mediaObject, ...(thumbnail && { thumbnailMediaObject: thumbnail }) };
    return { id: DISPLAY_PREFIX + mediaId, kind, mediaId, updatedAt, ...pictures };
  }
  const main = take(record.imageMediaObjects, MOST_SCAN_IMAGES);
  const closeUps = take(record.recipeCloseUpMediaObjects, MOST_SCAN_CLOSE_UPS);
  if (!isFilledText(mediaId) || !isFilledText(updatedAt) || main.length + closeUps.length === 0) {
    throw new Error("The streamed native scan metadata is incomplete.");
  }
  return {
    id: SCAN_PREFIX + mediaId,
    kind: "native-scan-media",
    mediaId,
    updatedAt,
    ...(main.length > 0 && { imageMediaObjects: main }),
    ...(closeUps.length > 0 && { recipeCloseUpMediaObjects: closeUps }),
  };
}

function assertSameHashes(objects: readonly MediaVaultObject[], verifiedHashes: readonly string[]): void {
  const verified = new Set(verifiedHashes);
  if (objects.length === verified.size && objects.every(({ hash }) => verified.has(hash))) return;
  throw new Error("Recipe media metadata cannot commit until every streamed vault object is verified.");
}
