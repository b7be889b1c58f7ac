import {
  readRecipeMediaVaultObjects,
  releaseRecipeMediaVaultLeases,
  streamRecipeMediaVaultObjects,
} from "../mediaVault";
import { type MediaVaultObject, openPicture } from "../vault/vaultObject";
import { type MediaMessages, withMediaStore } from "./mediaDatabase";
import type { VaultRecord } from "./mediaForms";
import { scheduleRecipeMediaHousekeeping } from "./mediaHousekeeping";

// What the kinds of media records have in common.

/** Null for an empty name, and where no sound record of the kind is found. */
export async function readMediaRecord<Kind>(
  prefix: string,
  name: string,
  isKind: (value: unknown) => value is Kind,
  failed: string,
): Promise<Kind | null> {
  if (!name) return null;
  const record = await withMediaStore("readonly", { failed }, (store) => store.get(prefix + name));
  return isKind(record) ? record : null;
}

export async function removeMediaRecord(prefix: string, name: string, failed: string): Promise<void> {
  if (name) await withMediaStore("readwrite", { failed }, (store) => store.delete(prefix + name));
}

/** A record that is ready to be saved: its pictures lie in the vault under leases, or within it. */
export interface PreparedRecord<Kind extends VaultRecord = VaultRecord> {
  readonly record: Kind;
  readonly isInline: boolean;
  readonly leaseFileNames: readonly string[];
}

/** While the record isn't saved, the leases stay. */
export async function savePreparedRecord(
  { record, leaseFileNames }: PreparedRecord,
  messages: MediaMessages,
): Promise<void> {
  await withMediaStore("readwrite", messages, (store) => store.put(record));
  await releaseRecipeMediaVaultLeases(leaseFileNames);
  scheduleRecipeMediaHousekeeping();
}

/** Pictures as data URLs, from the vault or as the record holds them. */
export async function readPictures(
  objects: readonly MediaVaultObject[] | undefined,
  dataUrls: readonly string[] = [],
): Promise<readonly string[]> {
  return objects ? readRecipeMediaVaultObjects(objects) : dataUrls;
}

/** The same as files. */
export async function readPhotoFiles(
  objects: readonly MediaVaultObject[] | undefined,
  dataUrls: readonly string[] = [],
): Promise<readonly Blob[]> {
  const photos: Blob[] = [];
  if (objects) for await (const { blob } of streamRecipeMediaVaultObjects(objects)) photos.push(blob);
  for (const dataUrl of objects ? [] : dataUrls) {
    const { bytes, mimeType } = await openPicture(dataUrl);
    photos.push(new Blob([bytes], { type: mimeType }));
  }
  return photos;
}
