import { readStorageEstimate, requestPersistentStorage } from "./deviceSpace";

/** What the vault needs of its directory. The platform's own directories have it, and so does the Windows shell's. */
export interface MediaVaultDirectory {
  getFileHandle(name: string, options?: { create?: boolean }): Promise<MediaVaultFile>;
  removeEntry(name: string, options?: { recursive?: boolean }): Promise<void>;
  entries?(): AsyncIterable<[string, { readonly kind: "file" | "directory" }]>;
}

interface MediaVaultFile {
  getFile(): Promise<File>;
  createWritable(): Promise<{ write(content: BufferSource | string): Promise<void>; close(): Promise<void> }>;
}

/** A directory that may hold others. */
interface ParentDirectory extends MediaVaultDirectory {
  getDirectoryHandle?(name: string, options?: { create?: boolean }): Promise<MediaVaultDirectory>;
}

export interface MediaVault {
  readonly backend: "windows-native" | "opfs";
  readonly directory: MediaVaultDirectory;
}

/** What the Windows shell sets in the page. */
interface ShellProperties {
  /** The shell will hand over a directory. */
  __provendiMediaVaultBridgeInstalled?: boolean;
  __provendiMediaVaultDirectoryHandle?: MediaVaultDirectory;
  __provendiMediaVaultCapacity?: { availableBytes?: unknown; safeReserveBytes?: unknown };
}

const READY_EVENT = "provendi-media-vault-ready";
const LONGEST_WAIT = 2_000;
const shell = globalThis as ShellProperties;

let found: Promise<MediaVault | null> | undefined;

/** The vault of this device, or null while it has none: then pictures stay within their records. */
export async function resolveMediaVault(): Promise<MediaVault | null> {
  found ??= findMediaVault();
  const vault = await found;
  if (vault || !shell.__provendiMediaVaultDirectoryHandle) return vault;
  found = findMediaVault();
  return found;
}

/** Whether the shell keeps this device's pictures and has not handed over their directory yet. */
export function isShellDirectoryMissing(): boolean {
  return shell.__provendiMediaVaultBridgeInstalled === true && !shell.__provendiMediaVaultDirectoryHandle;
}

async function findMediaVault(): Promise<MediaVault | null> {
  if (isShellDirectoryMissing()) await waitForShellDirectory();
  const directory = shell.__provendiMediaVaultDirectoryHandle;
  if (directory) return { backend: "windows-native", directory };
  // At its next start the shell has its directory in time, and would miss whatever was put anywhere else.
  if (isShellDirectoryMissing()) return null;
  try {
    // Older iPhones offer the area without letting pages write into it.
    if (!("createWritable" in FileSystemFileHandle.prototype)) return null;
    const root = await navigator.storage.getDirectory();
    requestPersistentStorage();
    return {
      backend: "opfs",
      directory: await root.getDirectoryHandle("provendi-ai-media-vault-v1", { create: true }),
    };
  } catch {
    return null;
  }
}

/** A directory for other files of the app, or null where this device can't write any. */
export async function openStagingDirectory(name: string): Promise<MediaVaultDirectory | null> {
  const vault = await resolveMediaVault();
  if (!vault) return null;
  const parent: ParentDirectory =
    vault.backend === "opfs" ? await navigator.storage.getDirectory() : (vault.directory as ParentDirectory);
  return (await parent.getDirectoryHandle?.(name, { create: true })) ?? null;
}

function waitForShellDirectory(): Promise<void> {
  return new Promise((resolve) => {
    const stop = () => {
      clearTimeout(timer);
      window.removeEventListener(READY_EVENT, stop);
      resolve();
    };
    const timer = setTimeout(stop, LONGEST_WAIT);
    window.addEventListener(READY_EVENT, stop);
  });
}

/** Null when there is no such file. */
export async function readFile(directory: MediaVaultDirectory, name: string): Promise<File | null> {
  try {
    return await (await directory.getFileHandle(name)).getFile();
  } catch (error) {
    if ((error as { name?: unknown } | null)?.name === "NotFoundError") return null;
    throw error;
  }
}

/** Writes a file whole, in place of whatever it held. */
export async function writeFile(directory: MediaVaultDirectory, name: string, content: BufferSource | string) {
  const writable = await (await directory.getFileHandle(name, { create: true })).createWritable();
  await writable.write(content);
  await writable.close();
}

export async function listEntries(directory: MediaVaultDirectory): Promise<{ name: string; isFile: boolean }[]> {
  const entries: { name: string; isFile: boolean }[] = [];
  if (!directory.entries) return entries;
  for await (const [name, { kind }] of directory.entries()) entries.push({ name, isFile: kind === "file" });
  return entries;
}

const LEAST_RESERVE = 50 * 1024 * 1024;

/** How much room is left, in bytes and null where nobody knows, and how much of it stays free. */
export async function readMediaVaultCapacity(): Promise<{ availableBytes: number | null; safeReserveBytes: number }> {
  const { availableBytes, safeReserveBytes } = shell.__provendiMediaVaultCapacity ?? {};
  if (typeof availableBytes === "number") {
    const reserve = typeof safeReserveBytes === "number" ? Math.max(0, safeReserveBytes) : reserveOf(availableBytes);
    return { availableBytes: Math.max(0, availableBytes), safeReserveBytes: reserve };
  }
  const estimate = await readStorageEstimate();
  if (!estimate || estimate.quota <= 0) return { availableBytes: null, safeReserveBytes: LEAST_RESERVE };
  const { usage, quota } = estimate;
  return { availableBytes: Math.max(0, quota - usage), safeReserveBytes: reserveOf(quota) };
}

/** Keeps the shell's count of free bytes right between its own counts. */
export function noteSpaceUsed(bytes: number): void {
  const capacity = shell.__provendiMediaVaultCapacity;
  if (typeof capacity?.availableBytes === "number") {
    capacity.availableBytes = Math.max(0, capacity.availableBytes - bytes);
  }
}

function reserveOf(bytes: number): number {
  return Math.max(LEAST_RESERVE, Math.floor(0.05 * bytes));
}
