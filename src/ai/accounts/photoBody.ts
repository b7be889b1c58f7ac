import { cutLongText, writeLongJsonText } from "../../base/longJsonText";
import { memoizeByObject } from "../../base/memo";
import { nextTask } from "../../base/nextTask";

export const MOST_PHOTOS = 8;
/** In characters, all photos of a request together. */
export const LONGEST_PHOTOS = 25_165_824;
const PHOTO_START = /^data:image\/(?:jpeg|png|webp|gif);base64,/;

/** Whether accounts can read these photos together. */
export async function areReadablePhotos(photos: readonly string[]): Promise<boolean> {
  if (photos.length < 1 || photos.length > MOST_PHOTOS) return false;
  if (photos.reduce((length, photo) => length + photo.length, 0) > LONGEST_PHOTOS) return false;
  for (const photo of photos) {
    for (const isReadable of checkPieces(photo)) {
      if (!isReadable) return false;
      await nextTask();
    }
  }
  return true;
}

/** The same for one photo at once, where no page waits. */
export function isReadablePhoto(photo: string): boolean {
  return [...checkPieces(photo)].every(Boolean);
}

function* checkPieces(photo: string): Generator<boolean> {
  const start = PHOTO_START.exec(photo.slice(0, 40))?.[0].length;
  let end = photo.length;
  while (photo[end - 1] === "=") end -= 1;
  if (start === undefined || end <= start) yield false;
  else for (const piece of cutLongText(photo.slice(start, end))) yield /^[A-Za-z\d+/\r\n]+$/.test(piece);
}

/** The JSON text of a record that has these photos under the name, without ever holding up the page. */
export async function writePhotoRequest(fields: object, name: string, photos: readonly string[]): Promise<Blob> {
  const start = `${JSON.stringify(fields).slice(0, -1)},${JSON.stringify(name)}:[`;
  return new Blob([start, await writePhotos(photos), "]}"]);
}

/** Several accounts may be asked for the same photos. */
const writePhotos = memoizeByObject(async (photos: readonly string[]): Promise<Blob> => {
  const parts: (string | Blob)[] = [];
  for (const [index, photo] of photos.entries()) {
    parts.push(index > 0 ? ',"' : '"', await writeLongJsonText(photo), '"');
  }
  return new Blob(parts);
});
