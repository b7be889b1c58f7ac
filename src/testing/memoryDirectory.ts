import type { MediaVaultDirectory } from "../storage/media/vault/vaultDirectory";

type Bytes = Uint8Array<ArrayBuffer>;

interface MemoryFile {
  bytes: Bytes;
  lastModified: number;
}

/** A directory of the media vault in memory, whose files tests see, age and damage. */
export function createMemoryDirectory() {
  const files = new Map<string, MemoryFile>();
  const folders = new Set<string>();
  const written: string[] = [];
  const faults: { write: (name: string, bytes: Bytes) => Bytes | Promise<Bytes> } = { write: (_name, bytes) => bytes };

  const inner = new Map<string, MediaVaultDirectory>();

  const directory: MediaVaultDirectory & { getDirectoryHandle(name: string): Promise<MediaVaultDirectory> } = {
    async getDirectoryHandle(name) {
      if (!inner.has(name)) inner.set(name, createMemoryDirectory().directory);
      return inner.get(name)!;
    },
    async getFileHandle(name, { create = false } = {}) {
      if (!files.has(name)) {
        if (!create) throw new DOMException("No such file.", "NotFoundError");
        files.set(name, { bytes: new Uint8Array(), lastModified: Date.now() });
      }
      return {
        async getFile() {
          const { bytes, lastModified } = files.get(name)!;
          return new File([bytes], name, { lastModified });
        },
        async createWritable() {
          let content = new Uint8Array();
          return {
            async write(data) {
              content = new Uint8Array(await new Blob([content, data]).arrayBuffer());
            },
            async close() {
              written.push(name);
              files.set(name, { bytes: await faults.write(name, content), lastModified: Date.now() });
            },
          };
        },
      };
    },
    async removeEntry(name, { recursive = false } = {}) {
      if (!files.delete(name) && !(recursive && folders.delete(name))) {
        throw new DOMException("No such entry.", "NotFoundError");
      }
    },
    async *entries() {
      for (const name of [...files.keys()]) yield [name, { kind: "file" }];
      for (const name of [...folders]) yield [name, { kind: "directory" }];
    },
  };
  return {
    directory,
    files,
    folders,
    /** Every name that was written, in turn. */
    written,
    /** What a test puts between a write and its file. */
    faults,
    names: () => [...files.keys()].sort(),
    clear() {
      files.clear();
      folders.clear();
      inner.clear();
      written.length = 0;
      faults.write = (_name, bytes) => bytes;
    },
  };
}
