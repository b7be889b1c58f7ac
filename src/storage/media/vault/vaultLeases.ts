import { type MediaVaultDirectory, readFile, writeFile } from "./vaultDirectory";

/**
 * A lease keeps a file from being cleaned away until the record that shows it is saved. It is an empty file whose name
 * tells the time and the hash. A released one is settled: that protects the file a while longer.
 */
const LEASE = /^\.lease-(\d+)-[0-9a-f-]+-([0-9a-f]{64})$/;
const SETTLED_LEASE = /^\.settled-lease-([0-9a-f]{64})$/;
const LEASE_LIFETIME = 24 * 60 * 60 * 1000;
const SETTLED_LIFETIME = 10 * 60 * 1000;

/** Leases of a restore say so: after a sudden end, the next start knows whose pictures have come for nothing. */
const LEASE_OF_RESTORE = /^\.lease-\d+-0-/;
let isRestoring = false;

export async function withLeasesOfRestore<Result>(restore: () => Promise<Result>): Promise<Result> {
  isRestoring = true;
  try {
    return await restore();
  } finally {
    isRestoring = false;
  }
}

/** The hash that a restore's lease protects; nothing for any other file. */
export function readHashOfRestore(name: string): string | undefined {
  return LEASE_OF_RESTORE.test(name) ? LEASE.exec(name)?.[2] : undefined;
}

/** Returns the lease's name. Callers hold the vault's lock, as for all changes. */
export async function createLease(directory: MediaVaultDirectory, hash: string): Promise<string> {
  const name = `.lease-${Date.now()}-${isRestoring ? "0-" : ""}${crypto.randomUUID()}-${hash}`;
  await directory.getFileHandle(name, { create: true });
  return name;
}

/** Never fails: a lease that stays behind ends by itself. */
export async function settleVaultLeases(directory: MediaVaultDirectory, names: readonly string[]): Promise<void> {
  for (const name of names) {
    const hash = LEASE.exec(name)?.[2];
    if (!hash) continue;
    try {
      await writeFile(directory, `.settled-lease-${hash}`, String(Date.now()));
      await directory.removeEntry(name);
    } catch {}
  }
}

export function isLeaseName(name: string): boolean {
  return name.startsWith(".lease-") || name.startsWith(".settled-lease-");
}

export const isSettledLease = (name: string) => SETTLED_LEASE.test(name);

/** The hash that a lease still protects, or null once the lease has ended. */
export async function readProtectedHash(
  directory: MediaVaultDirectory,
  name: string,
  now: number,
): Promise<string | null> {
  const lease = LEASE.exec(name);
  if (lease) return now - Number(lease[1]) < LEASE_LIFETIME ? lease[2]! : null;
  const settledHash = SETTLED_LEASE.exec(name)?.[1];
  if (!settledHash) return null;
  const settledAt = Number(await (await readFile(directory, name))?.text());
  return now - settledAt < SETTLED_LIFETIME ? settledHash : null;
}
