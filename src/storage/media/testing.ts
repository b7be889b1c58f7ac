import "fake-indexeddb/auto";
import { openDB } from "idb";
import { vi } from "vitest";
import { createMemoryDirectory } from "../../testing/memoryDirectory";

/** A device for tests of media records, with its vault in memory. */
export const vault = createMemoryDirectory();

export const picture = (content: string) => `data:image/png;base64,${btoa(content)}`;

/** Damages every picture of the vault, or those of this content. */
export function damage(content?: string): void {
  for (const { bytes } of vault.files.values()) {
    if (!content || new TextDecoder().decode(bytes) === content) bytes.fill(0);
  }
}

export async function emptyDevice(): Promise<void> {
  vault.clear();
  await withRecords((records) => records.clear("media"));
}

/** What the next window finds: each test window loads its modules afresh. */
export function prepareWindow({ hasVault }: { hasVault: boolean }): void {
  vi.resetModules();
  // Newer versions of Node have locks of their own, which outlive a test's window.
  vi.stubGlobal("navigator", undefined);
  vi.stubGlobal("__provendiMediaVaultDirectoryHandle", hasVault ? vault.directory : undefined);
}

export function giveDeviceRoom(usage: number, quota: number): void {
  vi.stubGlobal("navigator", { storage: { estimate: async () => ({ usage, quota }) } });
}

/** The records as they lie in the database. */
export function readRecords(): Promise<Record<string, unknown>[]> {
  return withRecords((records) => records.getAll("media"));
}

export async function putRecords(...added: object[]): Promise<void> {
  await withRecords((records) => Promise.all(added.map((record) => records.put("media", record))));
}

/** Photos of a product as earlier releases kept them. */
export function putProductPhotos(profileId: string, photos: object): Promise<void> {
  const updatedAt = "2026-12-01T08:00:00.000Z";
  return putRecords({ id: `product-scan:${profileId}`, kind: "product-scan-media", profileId, ...photos, updatedAt });
}

async function withRecords<T>(use: (database: Awaited<ReturnType<typeof openDatabase>>) => Promise<T>): Promise<T> {
  const database = await openDatabase();
  try {
    return await use(database);
  } finally {
    database.close();
  }
}

const openDatabase = () =>
  openDB("provendi-ai-media", 1, { upgrade: (database) => database.createObjectStore("media", { keyPath: "id" }) });
