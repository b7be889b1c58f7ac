import { DOWNLOAD_LIFETIME_MS } from "../shell/dataTools/downloadFile";
import {
  listEntries,
  type MediaVaultDirectory,
  openStagingDirectory,
  readFile,
} from "../storage/media/vault/vaultDirectory";

const STAGING_DIRECTORY = "provendi-backup-staging-v1";

/** Writes a file piece by piece, so that it never has to fit into memory. Null where this device can't. */
export async function writeStagedFile(
  writeAll: (write: (text: string) => Promise<void>) => Promise<void>,
): Promise<File | null> {
  const directory = await openStagingDirectory(STAGING_DIRECTORY);
  if (!directory) return null;
  await removeOldFiles(directory);
  const name = `${crypto.randomUUID()}.partial`;
  try {
    const handle = await directory.getFileHandle(name, { create: true });
    const writable = await handle.createWritable();
    await writeAll((text) => writable.write(text));
    await writable.close();
    return await handle.getFile();
  } catch (error) {
    await directory.removeEntry(name).catch(() => undefined);
    throw error;
  }
}

export async function removeOldStagedFiles(): Promise<void> {
  const directory = await openStagingDirectory(STAGING_DIRECTORY);
  if (directory) await removeOldFiles(directory);
}

/** Other files may still be on their way to the user's downloads. */
async function removeOldFiles(directory: MediaVaultDirectory): Promise<void> {
  for (const { name } of await listEntries(directory)) {
    const file = await readFile(directory, name).catch(() => null);
    const isInUse = file && Date.now() - file.lastModified < DOWNLOAD_LIFETIME_MS;
    if (!isInUse) await directory.removeEntry(name, { recursive: true }).catch(() => undefined);
  }
}

/** For the erase of the device: each file holds the whole kitchen. */
export async function removeStagedFiles(): Promise<void> {
  const directory = await openStagingDirectory(STAGING_DIRECTORY);
  if (!directory) return;
  for (const { name } of await listEntries(directory)) await directory.removeEntry(name, { recursive: true });
}
