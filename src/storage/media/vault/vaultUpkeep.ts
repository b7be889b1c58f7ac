import { withMediaVaultMutationLock } from "../../locks";
import {
  isShellDirectoryMissing,
  listEntries,
  type MediaVaultDirectory,
  noteSpaceUsed,
  readFile,
  readMediaVaultCapacity,
  resolveMediaVault,
} from "./vaultDirectory";
import { isLeaseName, isSettledLease, readHashOfRestore, readProtectedHash } from "./vaultLeases";
import type { MediaVaultObject } from "./vaultObject";

export interface VaultHousekeepingResult {
  readonly completedAt: string;
  readonly removedTemporaryFiles: number;
  readonly removedUnreferencedFiles: number;
  readonly reclaimedBytes: number;
}

export interface RecipeMediaVaultStatus {
  /** Where the pictures lie; the last one means within their records. */
  readonly backend: "windows-native" | "opfs" | "indexeddb-fallback";
  readonly imageCount: number;
  readonly uniqueObjectCount: number;
  readonly usedBytes: number;
  /** Null where the device doesn't tell. */
  readonly availableBytes: number | null;
  readonly safeReserveBytes: number;
  readonly warning: string | null;
  /** This window's last clean-up. */
  readonly lastHousekeeping: VaultHousekeepingResult | null;
}

/** A file this young may belong to work that is still going on. */
const SAFE_AGE = 10 * 60 * 1000;
/** The names of all pictures begin with their hash. */
const HASH_LENGTH = 64;

let lastHousekeeping: VaultHousekeepingResult | null = null;

/**
 * Removes the files that no record shows. The records are read while nobody can change the vault: a list made earlier
 * may be old by the time a resting window goes on, and would cost the pictures saved meanwhile.
 */
export async function sweepRecipeMediaVault(
  readReferences: () => Promise<readonly MediaVaultObject[]>,
  abandoned: AbandonedPictures = {},
): Promise<VaultHousekeepingResult> {
  const now = Date.now();
  const vault = await resolveMediaVault();
  const removed = vault
    ? await withMediaVaultMutationLock(async () => sweep(vault.directory, await readReferences(), now, abandoned))
    : { removedTemporaryFiles: 0, removedUnreferencedFiles: 0, reclaimedBytes: 0 };
  lastHousekeeping = { completedAt: new Date(now).toISOString(), ...removed };
  return lastHousekeeping;
}

/** Pictures that came for a restore that has failed. They needn't wait, unless somebody else wants them. */
export interface AbandonedPictures {
  readonly hashes?: readonly string[];
  /** No restore is at work: whatever one has left is of one that was cut off. */
  readonly hasNoRestore?: boolean;
}

async function sweep(
  directory: MediaVaultDirectory,
  references: readonly MediaVaultObject[],
  now: number,
  { hashes = [], hasNoRestore }: AbandonedPictures,
) {
  const wanted = new Set(references.map(({ hash }) => hash));
  const names = (await listEntries(directory)).filter(({ isFile }) => isFile).map(({ name }) => name);
  const cutOff = hasNoRestore ? names.filter(readHashOfRestore) : [];
  const abandoned = new Set([...hashes, ...cutOff.map(readHashOfRestore)]);
  let removedTemporaryFiles = 0;
  let removedUnreferencedFiles = 0;
  let reclaimedBytes = 0;

  for (const name of names.filter(isLeaseName)) {
    const hash = cutOff.includes(name) ? null : await readProtectedHash(directory, name, now);
    if (hash && !(abandoned.has(hash) && isSettledLease(name))) {
      wanted.add(hash);
    } else {
      await directory.removeEntry(name);
      removedTemporaryFiles += 1;
    }
  }
  for (const name of names) {
    if (isLeaseName(name)) continue;
    const isTemporary = name.includes(".tmp-");
    const hash = /^([0-9a-f]{64})\.media$/.exec(name)?.[1];
    if (!isTemporary && (!hash || wanted.has(hash))) continue;
    const file = await readFile(directory, name);
    if (!file || (now - file.lastModified < SAFE_AGE && !abandoned.has(name.slice(0, HASH_LENGTH)))) continue;
    const { size } = file;
    await directory.removeEntry(name);
    noteSpaceUsed(-size);
    reclaimedBytes += size;
    if (isTemporary) removedTemporaryFiles += 1;
    else removedUnreferencedFiles += 1;
  }
  return { removedTemporaryFiles, removedUnreferencedFiles, reclaimedBytes };
}

/** `inline` counts the pictures that lie within records: what this device uses while it has no vault. */
export async function readRecipeMediaVaultStatus(
  references: readonly MediaVaultObject[],
  imageCount: number,
  inline: { uniqueObjectCount: number; usedBytes: number } = { uniqueObjectCount: imageCount, usedBytes: 0 },
): Promise<RecipeMediaVaultStatus> {
  const vault = await resolveMediaVault();
  const capacity = await readMediaVaultCapacity();
  if (!vault) {
    return { backend: "indexeddb-fallback", imageCount, ...inline, ...capacity, warning: null, lastHousekeeping };
  }
  const { availableBytes, safeReserveBytes } = capacity;
  const sizes = new Map(references.map(({ hash, byteLength }) => [hash, byteLength]));
  return {
    backend: vault.backend,
    imageCount,
    uniqueObjectCount: sizes.size,
    usedBytes: [...sizes.values()].reduce((sum, size) => sum + size, 0),
    ...capacity,
    warning:
      availableBytes !== null && availableBytes <= safeReserveBytes
        ? "Device storage is almost full. Free some space before adding more recipe images."
        : null,
    lastHousekeeping,
  };
}

/** Removes every picture of this device, as part of erasing its data. */
export async function eraseRecipeMediaVault(): Promise<void> {
  const vault = await resolveMediaVault();
  // Reporting the erase as done would leave the household's pictures behind.
  if (isShellDirectoryMissing()) {
    throw new Error(
      "This device's photos can't be reached yet, so they were not erased. Restart Provendi and try again.",
    );
  }
  if (!vault) return;
  // The platform refuses to remove a file that another window is just writing.
  await withMediaVaultMutationLock(async () => {
    for (const { name } of await listEntries(vault.directory)) {
      await vault.directory.removeEntry(name, { recursive: true });
    }
  });
  lastHousekeeping = null;
}
