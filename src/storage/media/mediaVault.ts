import { isQuotaError } from "../../base/errors";
import { sumOf } from "../../base/numbers";
import { withMediaVaultMutationLock } from "../locks";
import {
  type MediaVaultDirectory,
  noteSpaceUsed,
  readFile,
  readMediaVaultCapacity,
  resolveMediaVault,
  writeFile,
} from "./vault/vaultDirectory";
import { createLease, settleVaultLeases } from "./vault/vaultLeases";
import {
  describeImage,
  type ImageBytes,
  isIntact,
  isMediaVaultObject,
  type MediaVaultObject,
  openPicture,
  type Picture,
  toDataUrl,
} from "./vault/vaultObject";

/**
 * The vault keeps each picture once, in a file named by its content, and checks the content at every read. Whoever
 * saves a picture stores it here, then saves the record that shows it, then releases the leases: until then, nothing
 * but a lease tells the clean-up that the new file is wanted.
 */
export interface VaultStoreResult {
  /** One for each picture, in their order. */
  readonly objects: readonly MediaVaultObject[];
  /** False where this device has no vault: then the pictures belong into the record itself. */
  readonly storedInVault: boolean;
  readonly leaseFileNames: readonly string[];
}

export interface StreamedVaultObject {
  readonly object: MediaVaultObject;
  readonly blob: Blob;
}

/** Pictures that came back into the vault and wait for their records. */
export interface VaultRestoreSession {
  readonly restoredObjects: number;
  readonly restoredBytes: number;
  readonly verifiedObjectHashes: readonly string[];
  /** Gives the pictures up to the clean-up. */
  rollback(): Promise<void>;
  /** The records are saved: no rollback can follow. */
  finalize(): void;
}

const NO_VAULT = "The recipe media vault is not available on this device.";

/** Stores pictures: all of them, or none. */
export async function storeRecipeMediaVaultObjects(pictures: readonly Picture[]): Promise<VaultStoreResult> {
  const vault = await resolveMediaVault();
  if (!vault) return { objects: [], storedInVault: false, leaseFileNames: [] };
  const { directory } = vault;
  return withRoom(async () => {
    const objects: MediaVaultObject[] = [];
    const leases = new Map<string, string>();
    const added: MediaVaultObject[] = [];
    try {
      for (const picture of pictures) {
        const { mimeType, bytes } = await openPicture(picture);
        const object = await describeImage(bytes, mimeType);
        if (!leases.has(object.hash)) leases.set(object.hash, await createLease(directory, object.hash));
        if (await writeVerifiedVaultObject(directory, object, bytes)) added.push(object);
        objects.push(object);
      }
    } catch (error) {
      // Nobody else can have come to want them meanwhile.
      for (const { fileName, byteLength } of added) {
        await directory.removeEntry(fileName).catch(() => undefined);
        noteSpaceUsed(-byteLength);
      }
      await settleVaultLeases(directory, [...leases.values()]);
      throw error;
    }
    return { objects, storedInVault: true, leaseFileNames: [...leases.values()] };
  });
}

/** The pictures as data URLs. Fails when one of them is missing or damaged. */
export async function readRecipeMediaVaultObjects(objects: readonly MediaVaultObject[]): Promise<string[]> {
  const directory = await openVault();
  const dataUrls: string[] = [];
  for (const object of objects) dataUrls.push(toDataUrl(object.mimeType, await readVerified(directory, object)));
  return dataUrls;
}

/** Hands out the pictures one after the other, so that a backup never holds more than one of them. */
export async function* streamRecipeMediaVaultObjects(
  objects: readonly MediaVaultObject[],
): AsyncGenerator<StreamedVaultObject> {
  const directory = await openVault();
  for (const object of objects) {
    yield { object, blob: new Blob([await readVerified(directory, object)], { type: object.mimeType }) };
  }
}

/** Stores pictures while they arrive, never holding more than one of them. */
export async function restoreRecipeMediaVaultObjects(
  stream: AsyncIterable<StreamedVaultObject>,
): Promise<VaultRestoreSession> {
  const directory = await openVault();
  const leases: string[] = [];
  const verifiedObjectHashes: string[] = [];
  let restoredBytes = 0;
  let finalized = false;
  const rollback = async () => {
    if (!finalized) await releaseRecipeMediaVaultLeases(leases);
  };
  try {
    for await (const arrived of stream) {
      leases.push(await restoreObject(directory, arrived));
      verifiedObjectHashes.push(arrived.object.hash);
      restoredBytes += arrived.object.byteLength;
    }
  } catch (error) {
    await rollback();
    throw error;
  }
  return {
    restoredObjects: verifiedObjectHashes.length,
    restoredBytes,
    verifiedObjectHashes,
    rollback,
    finalize() {
      finalized = true;
      void releaseRecipeMediaVaultLeases(leases);
    },
  };
}

/** How much of these pictures isn't here yet, in bytes. */
export async function measureMissingPictures(objects: readonly MediaVaultObject[]): Promise<number> {
  const vault = await resolveMediaVault();
  const sizes = await Promise.all(
    objects.map(async ({ fileName, byteLength }) => {
      const present = vault && (await readFile(vault.directory, fileName));
      return present?.size === byteLength ? 0 : byteLength;
    }),
  );
  return sumOf(sizes);
}

/** Keeps files that records may come to need again. Returns the leases to release afterwards. */
export async function leaseVaultObjects(objects: readonly MediaVaultObject[]): Promise<string[]> {
  const directory = await openVault();
  return withMediaVaultMutationLock(async () => {
    const leases: string[] = [];
    for (const hash of new Set(objects.map((object) => object.hash))) leases.push(await createLease(directory, hash));
    return leases;
  });
}

/** Never fails, so that a saved record counts as saved: a lease that stays behind ends by itself. */
export async function releaseRecipeMediaVaultLeases(names: readonly string[]): Promise<void> {
  const vault = names.length > 0 ? await resolveMediaVault() : null;
  if (vault) await withMediaVaultMutationLock(() => settleVaultLeases(vault.directory, names)).catch(() => undefined);
}

async function openVault(): Promise<MediaVaultDirectory> {
  const vault = await resolveMediaVault();
  if (!vault) throw new Error(NO_VAULT);
  return vault.directory;
}

async function readVerified(directory: MediaVaultDirectory, object: MediaVaultObject): Promise<ImageBytes> {
  if (!isMediaVaultObject(object)) throw new Error("A recipe media reference is invalid.");
  const bytes = await readBytes(directory, object.fileName);
  if (bytes && (await isIntact(bytes, object))) return bytes;
  throw new Error("A saved recipe image is missing or failed its integrity check.");
}

async function restoreObject(directory: MediaVaultDirectory, { object, blob }: StreamedVaultObject): Promise<string> {
  if (!isMediaVaultObject(object)) throw new Error("A streamed recipe media reference is invalid.");
  const bytes = blob.size === object.byteLength ? new Uint8Array(await blob.arrayBuffer()) : null;
  if (!bytes || !(await isIntact(bytes, object)))
    throw new Error("A streamed recipe image failed its integrity check.");
  return withRoom(async () => {
    const lease = await createLease(directory, object.hash);
    try {
      await writeVerifiedVaultObject(directory, object, bytes);
    } catch (error) {
      await settleVaultLeases(directory, [lease]);
      throw error;
    }
    return lease;
  });
}

/** Changes the vault's files. On a full device it tries again once something has made way. */
async function withRoom<T>(store: () => Promise<T>): Promise<T> {
  try {
    return await withMediaVaultMutationLock(store);
  } catch (error) {
    const isFull = error instanceof VaultFull || isQuotaError(error);
    if (!isFull || !(await makeRoom())) throw error;
    return withMediaVaultMutationLock(store);
  }
}

let makeRoom = async () => false;

/** For whoever knows pictures that can go. Says whether any went. */
export function setVaultRelief(relief: typeof makeRoom): void {
  makeRoom = relief;
}

class VaultFull extends Error {}

/**
 * Writes the picture unless it is there already, and says whether there was none. What doesn't read back as it was
 * written never stays.
 */
async function writeVerifiedVaultObject(
  directory: MediaVaultDirectory,
  object: MediaVaultObject,
  bytes: ImageBytes,
): Promise<boolean> {
  const present = await readBytes(directory, object.fileName);
  if (present && (await isIntact(present, object))) return false;
  const replacedBytes = present?.length ?? 0;
  await assertVaultHasRoom(2 * object.byteLength - replacedBytes);
  const temporaryName = `${object.hash}.tmp-${crypto.randomUUID()}`;
  try {
    const written = await writeAndReadBack(directory, temporaryName, bytes, object);
    try {
      await writeAndReadBack(directory, object.fileName, written, object);
    } catch (error) {
      await directory.removeEntry(object.fileName).catch(() => undefined);
      throw error;
    }
    noteSpaceUsed(object.byteLength - replacedBytes);
    return !present;
  } finally {
    await directory.removeEntry(temporaryName).catch(() => undefined);
  }
}

async function writeAndReadBack(
  directory: MediaVaultDirectory,
  name: string,
  bytes: ImageBytes,
  object: MediaVaultObject,
): Promise<ImageBytes> {
  await writeFile(directory, name, bytes);
  const written = await readBytes(directory, name);
  if (written && (await isIntact(written, object))) return written;
  throw new Error("The recipe image write could not be verified.");
}

async function assertVaultHasRoom(bytes: number): Promise<void> {
  if (bytes <= 0) return;
  const { availableBytes, safeReserveBytes } = await readMediaVaultCapacity();
  if (availableBytes === null || availableBytes - bytes >= safeReserveBytes) return;
  throw new VaultFull(
    "Device storage is almost full. The current recipe image was kept. Free some device space and try again.",
  );
}

async function readBytes(directory: MediaVaultDirectory, name: string): Promise<ImageBytes | null> {
  const file = await readFile(directory, name);
  return file && new Uint8Array(await file.arrayBuffer());
}
