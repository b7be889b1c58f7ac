import { isOneOf } from "../../../base/guards";
import { withMediaStore } from "../records/mediaDatabase";
import { isVaultRecord, type VaultRecord } from "../records/mediaForms";
import { visitRecords } from "../records/mediaHousekeeping";
import type { MediaVaultObject } from "../vault/vaultObject";

/**
 * What a streaming backup says of the household's pictures before it carries them: the records, which only refer to
 * the vault, and every picture that they use, once.
 */
export interface RecipeMediaBackupSnapshot {
  readonly schemaVersion: 1;
  readonly scope: RecipeMediaBackupScope;
  readonly records: readonly RecipeMediaBackupRecord[];
  readonly objects: readonly MediaVaultObject[];
}

export type RecipeMediaBackupScope = "saved-recipes" | "all-recipe-media";

export type RecipeMediaBackupRecord =
  | {
      readonly kind: "recipe-source-media";
      readonly recipeId: string;
      readonly updatedAt: string;
      readonly mediaObjects: readonly MediaVaultObject[];
    }
  | {
      readonly kind: "recipe-display-media";
      readonly mediaId: string;
      readonly updatedAt: string;
      readonly mediaObject: MediaVaultObject;
      readonly thumbnailMediaObject?: MediaVaultObject;
    }
  | {
      readonly kind: "native-scan-media";
      readonly mediaId: string;
      readonly updatedAt: string;
      readonly imageMediaObjects: readonly MediaVaultObject[];
      readonly recipeCloseUpMediaObjects: readonly MediaVaultObject[];
    };

export async function readRecipeMediaVaultBackupSnapshot({
  includeNativeScans,
}: {
  includeNativeScans: boolean;
}): Promise<RecipeMediaBackupSnapshot> {
  const scope = includeNativeScans ? "all-recipe-media" : "saved-recipes";
  const records = (await readVaultRecords(scope)).map(toBackupRecord);
  const objects = new Map<string, MediaVaultObject>();
  for (const object of records.flatMap(recipeMediaVaultObjectsForLogicalRecord)) {
    const known = objects.get(object.hash) ?? object;
    if (known.byteLength !== object.byteLength || known.fileName !== object.fileName) {
      throw new Error("Recipe media contains conflicting integrity descriptors for the same object.");
    }
    objects.set(object.hash, known);
  }
  return { schemaVersion: 1, scope, records, objects: [...objects.values()] };
}

const SCOPES: Record<RecipeMediaBackupScope, readonly unknown[]> = {
  "saved-recipes": ["recipe-source-media", "recipe-display-media"],
  "all-recipe-media": ["recipe-source-media", "recipe-display-media", "native-scan-media"],
};

/** What a backup may say of each photo set, by the ids of their records. Those that can't be read as a whole are left out. */
export async function readSoundBackupRecords(): Promise<ReadonlyMap<string, RecipeMediaBackupRecord>> {
  const records = new Map<string, RecipeMediaBackupRecord>();
  for (const record of await readVaultRecords("all-recipe-media")) {
    try {
      records.set(record.id, toBackupRecord(record));
    } catch {
      // Its pictures couldn't be moved into the vault: they are damaged.
    }
  }
  return records;
}

export function recipeMediaVaultScopeIncludesKind(scope: RecipeMediaBackupScope, kind: unknown): boolean {
  return isOneOf(kind, SCOPES[scope]);
}

export function recipeMediaVaultObjectsForLogicalRecord(record: RecipeMediaBackupRecord): readonly MediaVaultObject[] {
  switch (record.kind) {
    case "recipe-source-media":
      return record.mediaObjects;
    case "recipe-display-media":
      return record.thumbnailMediaObject ? [record.mediaObject, record.thumbnailMediaObject] : [record.mediaObject];
    case "native-scan-media":
      return [...record.imageMediaObjects, ...record.recipeCloseUpMediaObjects];
  }
}

/** The sound records of the kinds in scope, by their keys. */
export function readVaultRecords(scope: RecipeMediaBackupScope): Promise<VaultRecord[]> {
  return withMediaStore("readonly", { failed: "Recipe media records could not be read." }, async (store) => {
    const records: VaultRecord[] = [];
    await visitRecords(store, (record) => {
      if (isVaultRecordInScope(record, scope)) records.push(record);
    });
    return records;
  });
}

export function isVaultRecordInScope(record: unknown, scope: RecipeMediaBackupScope): record is VaultRecord {
  return isVaultRecord(record) && recipeMediaVaultScopeIncludesKind(scope, record.kind);
}

function toBackupRecord(record: VaultRecord): RecipeMediaBackupRecord {
  const { kind, updatedAt } = record;
  if (kind === "recipe-source-media" && record.mediaObjects) {
    return { kind, recipeId: record.recipeId, updatedAt, mediaObjects: record.mediaObjects };
  }
  if (kind === "recipe-display-media" && record.mediaObject) {
    const { mediaId, mediaObject, thumbnailMediaObject } = record;
    return { kind, mediaId, updatedAt, mediaObject, ...(thumbnailMediaObject && { thumbnailMediaObject }) };
  }
  if (kind === "native-scan-media") {
    const { mediaId, imageMediaObjects = [], recipeCloseUpMediaObjects = [] } = record;
    const isMoved =
      (imageMediaObjects.length > 0 || !record.imageDataUrls?.length) &&
      (recipeCloseUpMediaObjects.length > 0 || !record.recipeCloseUpImageDataUrls?.length);
    if (isMoved) return { kind, mediaId, updatedAt, imageMediaObjects, recipeCloseUpMediaObjects };
  }
  throw new Error("Recipe media must finish its one-time vault migration before a streaming backup can begin.");
}
