import { saveRecipeDisplayMedia } from "../src/storage/media/records/displayMedia";
import { withMediaStore } from "../src/storage/media/records/mediaDatabase";
import { DISPLAY_PREFIX } from "../src/storage/media/records/mediaForms";

// Runs in the page.

const PHOTOS = 20;

/** Gives each of these ids a picture. Some photos show them all: the vault keeps each file once anyway. */
export async function fill(mediaIds: readonly string[]): Promise<void> {
  const messages = { failed: "The pictures could not be stored." };
  for (const [at, id] of mediaIds.slice(0, PHOTOS).entries()) await saveRecipeDisplayMedia(id, drawPhoto(at));
  await withMediaStore("readwrite", messages, async (store) => {
    const saved = await Promise.all(mediaIds.slice(0, PHOTOS).map((id) => store.get(DISPLAY_PREFIX + id)));
    const others = mediaIds.slice(PHOTOS).map((mediaId, at) => {
      return store.put({ ...(saved[at % PHOTOS] as object), id: DISPLAY_PREFIX + mediaId, mediaId });
    });
    await Promise.all(others);
  });
}

function drawPhoto(at: number): string {
  const canvas = Object.assign(document.createElement("canvas"), { width: 1200, height: 900 });
  const brush = canvas.getContext("2d")!;
  for (let spot = 0; spot < 400; spot += 1) {
    brush.fillStyle = `hsl(${(spot * 47 + at * 18) % 360} 60% 50%)`;
    brush.fillRect((spot * 331) % 1200, (spot * 197 + at * 50) % 900, 160, 120);
  }
  return canvas.toDataURL("image/jpeg", 0.8);
}
