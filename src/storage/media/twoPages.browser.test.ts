import { afterEach, beforeEach, expect, test } from "vitest";
import { openPage } from "../../testing/openWindow";
import { readRecipeMediaVaultObjects, storeRecipeMediaVaultObjects } from "./mediaVault";
import * as media from "./testedMedia";
import { eraseRecipeMediaVault } from "./vault/vaultUpkeep";

const MINUTE = 60_000;
const HERE = "/src/storage/media";

const picture = (content: string) => `data:image/png;base64,${btoa(content)}`;
async function openVault(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle("provendi-ai-media-vault-v1", { create: true });
}

async function names(folder: FileSystemDirectoryHandle): Promise<string[]> {
  const found: string[] = [];
  for await (const name of folder.keys()) found.push(name);
  return found;
}

/** As the device's erase does it. It would never end while any page kept a connection open. */
function deleteDatabase(): Promise<void> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.deleteDatabase("provendi-ai-media");
    request.onsuccess = () => resolve();
    request.onerror = () => reject(request.error);
  });
}

let other: ReturnType<typeof openPage>;
let mediaThere: typeof media;
beforeEach(async () => {
  other = openPage();
  mediaThere = await other.import<typeof media>(`${HERE}/testedMedia.ts`);
});
afterEach(async () => {
  await eraseRecipeMediaVault();
  await deleteDatabase();
  other.close();
});

test("one page saves while another cleans up, and no picture is lost", async () => {
  // For the page that cleans up, every file is old enough to go and every settled lease has ended.
  other.page.Date.now = () => Date.now() + 20 * MINUTE;
  const { objects } = await storeRecipeMediaVaultObjects([picture("waits for its record")]);
  await mediaThere.runRecipeMediaHousekeeping();
  expect(await readRecipeMediaVaultObjects(objects)).toEqual([picture("waits for its record")]);

  let saving = true;
  const cleanUps = (async () => {
    let removed = 0;
    while (saving) removed += (await mediaThere.runRecipeMediaHousekeeping()).removedUnreferencedFiles;
    return removed;
  })();
  const names = Array.from({ length: 8 }, (_, count) => `soup ${count}`);
  for (const name of names) {
    await media.saveRecipeDisplayMedia(name, picture(`draft of ${name}`));
    await media.saveRecipeDisplayMedia(name, picture(name));
  }
  saving = false;
  expect(await cleanUps).toBeGreaterThan(0);
  for (const name of names) {
    expect(await mediaThere.readRecipeDisplayMedia(name)).toMatchObject({ imageDataUrl: picture(name) });
  }
});

test("a picture with one changed byte is refused, and saving it again repairs it", async () => {
  await media.saveRecipeSourceMedia("soup", [picture("soup")]);
  const vault = await openVault();
  for await (const [name, entry] of vault.entries()) {
    if (!name.endsWith(".media")) continue;
    const writable = await (entry as FileSystemFileHandle).createWritable();
    await writable.write("soap");
    await writable.close();
  }
  await expect(mediaThere.readRecipeSourceMedia("soup")).rejects.toThrow("missing or failed its integrity check");
  await media.saveRecipeSourceMedia("soup", [picture("soup")]);
  expect(await mediaThere.readRecipeSourceMedia("soup")).toMatchObject({ imageDataUrls: [picture("soup")] });
});

test("a browser that writes no files for its pages keeps pictures within their records", async () => {
  delete (other.page.FileSystemFileHandle.prototype as Partial<FileSystemFileHandle>).createWritable;
  await mediaThere.saveRecipeSourceMedia("soup", [picture("soup")]);
  expect(await mediaThere.readRecipeSourceMedia("soup")).toMatchObject({ imageDataUrls: [picture("soup")] });
  expect(await names(await openVault())).toEqual([]);
});

test("pictures wait in their records for a directory that the shell has announced", async () => {
  const shell = other.page as unknown as Record<string, unknown>;
  shell.__provendiMediaVaultBridgeInstalled = true;
  // The shell takes longer than the page waits.
  other.page.setTimeout = ((work: () => void) => setTimeout(work)) as typeof setTimeout;
  const vaultThere = await other.import<typeof import("./vault/vaultUpkeep")>(`${HERE}/vault/vaultUpkeep.ts`);
  await mediaThere.saveRecipeSourceMedia("soup", [picture("soup")]);
  expect(await mediaThere.readRecipeSourceMedia("soup")).toMatchObject({ imageDataUrls: [picture("soup")] });
  await expect(vaultThere.eraseRecipeMediaVault()).rejects.toThrow("were not erased");

  const root = await navigator.storage.getDirectory();
  const directory = await root.getDirectoryHandle("shell", { create: true });
  shell.__provendiMediaVaultDirectoryHandle = directory;
  await mediaThere.saveRecipeSourceMedia("stew", [picture("stew")]);
  expect((await names(directory)).filter((name) => name.endsWith(".media"))).toHaveLength(1);
  expect(await names(await openVault())).toEqual([]);
  await vaultThere.eraseRecipeMediaVault();
  expect(await names(directory)).toEqual([]);
  await root.removeEntry("shell");
});
