import { getDeviceStore, type KeyValueStore } from "../deviceStore";
import { familyOf, type PhotoName } from "../photoNames";
import { withStoredData } from "../withStoredData";
import { type DetachedMediaCleanupEntry, keyOfDetached, readDetachedMedia, writeDetachedMedia } from "./detachedQueue";
import { setVaultRelief } from "./mediaVault";
import { PHOTO_SETS } from "./photoSets";
import { removeProductScanMedia } from "./records/productPhotos";
import { canRecordsComeBack, readShownPhotos } from "./records/unusedPictures";
import { readMediaVaultCapacity } from "./vault/vaultDirectory";

// Photos whose record was deleted or shows others now. They are noted with that change, and go a day later unless
// something shows them again by then: the record may still be open in a form, here or in another window.

const WAIT_MS = 24 * 60 * 60_000;

/** By their families. */
type MediaRemovers = Readonly<Record<string, (mediaId: string) => Promise<unknown>>>;

const REMOVERS: MediaRemovers = {
  product: removeProductScanMedia,
  ...Object.fromEntries(Object.entries(PHOTO_SETS).map(([kind, { remove }]) => [familyOf(kind), remove])),
};

/**
 * For whoever stops showing photos, in the same task as that change. What can't even be noted is left behind, since that
 * is no reason to fail the change.
 */
export function detachMedia(photos: readonly (PhotoName | { readonly kind: "product"; readonly id: string })[]): void {
  const store = getDeviceStore();
  if (!store) return;
  try {
    queueDetachedMediaCleanup(
      store,
      photos.map(({ kind, id }) => ({ family: familyOf(kind), mediaId: id })),
    );
  } catch (error) {
    console.error("[Provendi] Pictures that nothing shows any more could not be noted for removal.", error);
  }
  clearTimeout(timer);
  // On a device that is nearly full, nothing waits.
  timer = setTimeout(runDetachedMediaCleanup, 2_000, store);
}

let timer: ReturnType<typeof setTimeout> | undefined;

/** Belongs to the write that detaches the pictures: when that is taken back, the queue is as well. */
export function queueDetachedMediaCleanup(store: KeyValueStore, entries: readonly DetachedMediaCleanupEntry[]): void {
  const queued = readDetachedMedia(store);
  if (!queued) {
    throw new Error("Provendi stopped household sync because its pending media-cleanup list is unreadable.");
  }
  const since = Date.now();
  writeDetachedMedia(store, [...queued, ...entries.map((entry) => ({ ...entry, since }))]);
}

/** Returns how many records it removed. While it can't tell what is in use, it removes none. */
export async function runDetachedMediaCleanup(
  store: KeyValueStore | null = getDeviceStore(),
  removers = REMOVERS,
): Promise<number> {
  return removeDetachedMedia(await isNearlyFull(), store, removers);
}

/** The same for whoever needs the room at once. */
export async function removeDetachedMedia(
  isUrgent = true,
  store: KeyValueStore | null = getDeviceStore(),
  removers = REMOVERS,
): Promise<number> {
  if (!store || !readDetachedMedia(store)?.length) return 0;
  const isDue = ({ since = 0 }: DetachedMediaCleanupEntry) => isUrgent || Date.now() - since >= WAIT_MS;
  const unused = (await withStoredData(() => readUnused(store))).filter(isDue);
  if (unused.length === 0 || (await canRecordsComeBack())) return 0;
  const removed = new Set<string>();
  for (const entry of unused) {
    try {
      await removers[entry.family]!(entry.mediaId);
      removed.add(keyOfDetached(entry));
    } catch (error) {
      console.warn("[Provendi] A picture that nothing shows any more stays queued for removal.", error);
    }
  }
  await withStoredData(() => {
    // What was queued meanwhile stays too.
    const kept = readDetachedMedia(store)?.filter((entry) => !removed.has(keyOfDetached(entry)));
    try {
      if (kept) writeDetachedMedia(store, kept);
    } catch {
      // Then the next run finds entries whose pictures have gone already.
    }
  });
  return removed.size;
}

setVaultRelief(async () => (await removeDetachedMedia()) > 0);

async function isNearlyFull(): Promise<boolean> {
  const { availableBytes, safeReserveBytes } = await readMediaVaultCapacity();
  return availableBytes !== null && availableBytes < 2 * safeReserveBytes;
}

/** The queued photos that nothing shows. None while anything that may show some can't be read. */
function readUnused(store: KeyValueStore): DetachedMediaCleanupEntry[] {
  const shown = readShownPhotos();
  return (shown && readDetachedMedia(store)?.filter((entry) => !shown.has(keyOfDetached(entry)))) ?? [];
}
