import { statfsSync } from "node:fs";
import { chmod, lstat, readdir } from "node:fs/promises";
import { dirname, join } from "node:path";

/** What the server keeps is for its own user alone. */
export const PRIVATE_FOLDER = 0o700;
export const PRIVATE_FILE = 0o600;
const LEAST_FREE_BYTES = 200 * 1024 * 1024;

/** What the server keeps in its data folder. Somebody may have chosen one that holds other things, too. */
const OWN_ENTRIES = new Set(["households", "import-drafts", "ai-accounts.secret", "dev"]);

/** Closes what earlier releases, or a copy from elsewhere, left open to every user of this computer. */
export async function protectDataFolder(folder: string): Promise<void> {
  try {
    const names = await readdir(folder);
    if (names.every((name) => OWN_ENTRIES.has(name))) await chmod(folder, PRIVATE_FOLDER);
    for (const name of names) if (OWN_ENTRIES.has(name)) await protect(join(folder, name));
  } catch (error) {
    // On a foreign disk there may be nothing to set.
    if ((error as NodeJS.ErrnoException).code !== "ENOENT")
      console.warn("[Provendi] The data folder stays open.", error);
  }
}

async function protect(path: string): Promise<void> {
  const entry = await lstat(path);
  // What it leads to is its owner's affair: a folder with the rights of a file couldn't be opened any more.
  if (entry.isSymbolicLink()) return;
  const isFolder = entry.isDirectory();
  await chmod(path, isFolder ? PRIVATE_FOLDER : PRIVATE_FILE);
  for (const name of isFolder ? await readdir(path) : []) await protect(join(path, name));
}

export const NO_ROOM = "The disk of the computer that runs Provendi is nearly full. Make room there, then try again.";

/** Whether the disk has only what is needed to go on with what is there. */
export function isDiskFull(folder: string): boolean {
  return countFreeBytes(folder) < LEAST_FREE_BYTES;
}

export function countFreeBytes(folder: string): number {
  try {
    const { bavail, bsize } = statfsSync(folder);
    return bavail * bsize;
  } catch {
    return dirname(folder) === folder ? Number.POSITIVE_INFINITY : countFreeBytes(dirname(folder));
  }
}

/** Whether something failed for want of room. A quota may end it while the disk has enough. */
export function isOutOfRoom(error: unknown): boolean {
  const { code, message } = error as NodeJS.ErrnoException;
  return /^(?:ENOSPC|EDQUOT)$/.test(code ?? "") || message === "database or disk is full";
}
