import { isFilledText, isRecord } from "../../../base/guards";
import { decodeImageDataUrl, type ImageBytes, openPicture } from "../vault/vaultObject";
import { keysOf, withMediaStore } from "./mediaDatabase";
import {
  isPendingRecipePhotoRecord,
  PENDING_PREFIXES,
  type PendingRecipePhoto,
  type PendingRecipePhotoSet,
  type PendingScan,
} from "./mediaForms";

/** Each picture has a record of its own beside the set, so that a change of the scan stores only what is new. */
interface PendingPicture {
  readonly id: string;
  readonly mimeType: string;
  readonly bytes: ImageBytes;
}

/** The records of the pictures that are stored already. */
let places = new WeakMap<Blob, string>();

const setIdOf = (scan: PendingScan) => `${PENDING_PREFIXES[scan]}current`;

/** Keeps what was just photographed, until it is handed on. There is one such set of recipe pages, and one of a product. */
export async function savePendingRecipePhotoMedia(
  pages: readonly PendingRecipePhoto[],
  scan: PendingScan = "recipe",
  about?: unknown,
): Promise<PendingRecipePhotoSet> {
  const prefix = PENDING_PREFIXES[scan];
  const added = new Map<Blob, PendingPicture>();
  for (const { picture } of pages) {
    if (!places.has(picture)) {
      added.set(picture, { id: `${prefix}${crypto.randomUUID()}`, ...(await openPicture(picture)) });
    }
  }
  const record = {
    id: setIdOf(scan),
    kind: "pending-recipe-photo-media",
    pages: pages.map(({ picture, ...page }) => ({ ...page, pictureId: places.get(picture) ?? added.get(picture)!.id })),
    ...(about !== undefined && { about }),
    updatedAt: new Date().toISOString(),
  };
  if (!isPendingRecipePhotoRecord(record)) throw new Error("The saved recipe-page photographs are incomplete.");
  const messages = {
    failed: "Recipe-page photographs could not be saved.",
    interrupted: "Recipe-page photograph storage was interrupted.",
  };
  const wanted = new Set([record.id, ...record.pages.map(({ pictureId }) => pictureId)]);
  await withMediaStore("readwrite", messages, async (store) => {
    for (const stored of [...added.values(), record]) await store.put(stored);
    for (const key of await store.getAllKeys(keysOf(prefix))) if (!wanted.has(key)) await store.delete(key);
  });
  for (const [picture, { id }] of added) places.set(picture, id);
  return { pages, updatedAt: record.updatedAt };
}

/** Null when there is none. A page whose picture is damaged takes no other with it. */
export async function readPendingRecipePhotoMedia(scan: PendingScan = "recipe"): Promise<PendingRecipePhotoSet | null> {
  const messages = { failed: "Saved recipe-page photographs could not be read." };
  return withMediaStore("readonly", messages, async (store) => {
    const record = await store.get(setIdOf(scan));
    if (!isPendingRecipePhotoRecord(record)) return null;
    const pages: PendingRecipePhoto[] = [];
    for (const { source, capturedAt, role, ...place } of record.pages) {
      const isApart = "pictureId" in place;
      const stored = isApart ? await store.get(place.pictureId) : decodeEarlierPicture(place.dataUrl);
      if (!isPendingPicture(stored)) continue;
      const picture = new Blob([stored.bytes], { type: stored.mimeType });
      if (isApart) places.set(picture, place.pictureId);
      pages.push({ picture, source, capturedAt, ...(role && { role }) });
    }
    return pages.length > 0 ? { pages, about: record.about, updatedAt: record.updatedAt } : null;
  });
}

export async function removePendingRecipePhotoMedia(scan: PendingScan = "recipe"): Promise<void> {
  const messages = { failed: "Saved recipe-page photographs could not be removed." };
  // Whoever goes on with the same photos has to store them again.
  places = new WeakMap();
  await withMediaStore("readwrite", messages, (store) => store.delete(keysOf(PENDING_PREFIXES[scan])));
}

function decodeEarlierPicture(dataUrl: string): unknown {
  try {
    return decodeImageDataUrl(dataUrl);
  } catch {
    return null;
  }
}

function isPendingPicture(value: unknown): value is PendingPicture {
  return isRecord(value) && isFilledText(value.mimeType) && value.bytes instanceof Uint8Array && value.bytes.length > 0;
}
