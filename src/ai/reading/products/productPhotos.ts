import { prepareScanPhoto } from "../../../storage/media/imagePreparation";
import { redrawAside } from "../../../storage/media/images/redrawAside";
import { readAsDataUrl } from "../../../storage/media/vault/vaultObject";

const MOST_PHOTOS = 12;
/** Each takes up to 40 MB while it is drawn, and phones end pages that take much. */
const AT_ONCE = 2;
const LONGEST = 12_000_000;

/** The photos as readers get them, none with a longer side. They are drawn off the page's own thread. */
export async function prepareProductPhotos(
  photos: readonly Blob[],
  longestSide: number,
  signal: AbortSignal,
): Promise<readonly string[]> {
  if (photos.length > MOST_PHOTOS) {
    throw new Error("Prepare no more than twelve product photographs at once. The original photos are kept.");
  }
  const prepared: string[] = [];
  let next = 0;
  const work = async () => {
    while (next < photos.length) {
      const at = next++;
      signal.throwIfAborted();
      prepared[at] = await prepare(photos[at]!, longestSide);
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, work));
  signal.throwIfAborted();
  return prepared;
}

async function prepare(photo: Blob, side: number): Promise<string> {
  const redrawing = { sides: [side], qualities: [0.9], formats: ["image/jpeg"], longest: LONGEST, keepsFitting: true };
  const answer = await redrawAside(photo, redrawing);
  if (answer?.redrawn) return readAsDataUrl(answer.redrawn);
  try {
    return await readAsDataUrl(await prepareScanPhoto(new File([photo], "photo", { type: photo.type }), side));
  } catch (cause) {
    const message = "This product photo could not be opened. Its original is kept; retry or replace the photo.";
    throw new Error(message, { cause });
  }
}
