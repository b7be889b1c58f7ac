import { restoreRecipeMediaVaultObjects, type StreamedVaultObject } from "../src/storage/media/mediaVault";
import { saveRecipeSourceMedia } from "../src/storage/media/records/sourceMedia";
import { describeImage, toDataUrl } from "../src/storage/media/vault/vaultObject";

// What the household's pictures cost in a real browser.

const PICTURE_BYTES = 1_000_000;
const createPicture = (content: number) => new Uint8Array(PICTURE_BYTES).fill(content);

/** How many bytes of pictures are written when the same photographs are saved again. */
export async function measureSavingAgain(): Promise<number> {
  let written = 0;
  const { createWritable } = FileSystemFileHandle.prototype;
  FileSystemFileHandle.prototype.createWritable = async function (this: FileSystemFileHandle, options) {
    const writable = await createWritable.call(this, options);
    const { write } = writable;
    writable.write = (content) => {
      if (content instanceof Uint8Array) written += content.length;
      return write.call(writable, content);
    };
    return writable;
  };
  const photographs = [1, 2, 3].map((content) => toDataUrl("image/jpeg", createPicture(content)));
  await saveRecipeSourceMedia("soup", photographs);
  if (written < 3 * PICTURE_BYTES) throw new Error("The first save was not seen to write its pictures.");
  written = 0;
  await saveRecipeSourceMedia("soup", photographs);
  return written;
}

/** The most pictures whose bytes are held at one moment of a restore. */
export async function measureRestore(): Promise<number> {
  const held: WeakRef<ArrayBuffer>[] = [];
  let most = 0;
  const { arrayBuffer } = Blob.prototype;
  Blob.prototype.arrayBuffer = async function (this: Blob) {
    const buffer = await arrayBuffer.call(this);
    held.push(new WeakRef(buffer));
    // Only after a pause does the browser let go of what nothing needs.
    await new Promise((resolve) => setTimeout(resolve));
    (globalThis as unknown as { gc: () => void }).gc();
    const buffers = held.map((reference) => reference.deref()).filter((kept) => kept !== undefined);
    most = Math.max(most, new Set(buffers.map((kept) => new Uint8Array(kept)[0])).size);
    return buffer;
  };
  const session = await restoreRecipeMediaVaultObjects(streamPictures(40));
  if (session.restoredBytes !== 40 * PICTURE_BYTES) throw new Error("The restore is incomplete.");
  return most;
}

async function* streamPictures(count: number): AsyncGenerator<StreamedVaultObject> {
  for (let content = 1; content <= count; content += 1) {
    const bytes = createPicture(content);
    yield { object: await describeImage(bytes, "image/jpeg"), blob: new Blob([bytes]) };
  }
}
