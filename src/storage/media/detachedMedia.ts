import { isFilledText, isListOf, isOneOf, isRecord, parseJson, uniqueTrimmedStrings } from "../../base/guards";
import { getDeviceStore, type KeyValueStore } from "../deviceStore";
import { STORAGE_KEYS } from "../keys";
import { familyOf, type PhotoName } from "../photoNames";
import { withStoredData } from "../withStoredData";
import { PHOTO_SETS } from "./photoSets";
import { removeProductScanMedia } from "./records/productPhotos";
import { canRecordsComeBack, readShownPhotos } from "./records/unusedPictures";

/**
 * Photos whose record was deleted or shows others now. They are queued with the change and removed once it can't be lost
 * any more, unless something shows them again by then.
 */
export interface DetachedMediaCleanupEntry {
  readonly family: string;
  readonly mediaId: string;
}

/** By their families. "product" stands for what lies under a product's own id. */
type MediaRemovers = Readonly<Record<string, (mediaId: string) => Promise<unknown>>>;

const REMOVERS: MediaRemovers = {
  product: removeProductScanMedia,
  ...Object.fromEntries(Object.entries(PHOTO_SETS).map(([kind, { remove }]) => [familyOf(kind), remove])),
};

const QUEUE = STORAGE_KEYS.detachedMediaCleanupQueue;
/** Earlier releases noted the photos of scans here, by their ids alone. */
const QUEUE_OF_SCANS = STORAGE_KEYS.nativeScanMediaCleanupQueue;

/**
 * For whoever stops showing photos, in the same task as that change. They go a little later. What can't even be noted is
 * left behind, since that is no reason to fail the change.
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
  timer = setTimeout(runDetachedMediaCleanup, 2_000, store);
}

let timer: ReturnType<typeof setTimeout> | undefined;

/** Belongs to the write that detaches the pictures: when that is taken back, the queue is as well. */
export function queueDetachedMediaCleanup(store: KeyValueStore, entries: readonly DetachedMediaCleanupEntry[]): void {
  const queued = readQueue(store);
  if (!queued) {
    throw new Error("Provendi stopped household sync because its pending media-cleanup list is unreadable.");
  }
  const queue = mergeEntries([...queued, ...entries.filter(({ mediaId }) => isFilledText(mediaId))]);
  if (queue.length > 0) writeQueue(store, queue);
}

/** Returns how many records it removed. While it can't tell what is in use, it removes none. */
export async function runDetachedMediaCleanup(
  store: KeyValueStore | null = getDeviceStore(),
  removers = REMOVERS,
): Promise<number> {
  if (!store || !readQueue(store)?.length) return 0;
  const unused = await withStoredData(() => readUnused(store));
  if (unused.length === 0 || (await canRecordsComeBack())) return 0;
  const removed = new Set<string>();
  for (const entry of unused) {
    try {
      await removers[entry.family]!(entry.mediaId);
      removed.add(toKey(entry));
    } catch (error) {
      console.warn("[Provendi] A picture that nothing shows any more stays queued for removal.", error);
    }
  }
  await withStoredData(() => {
    // What was queued meanwhile stays too.
    const kept = readQueue(store)?.filter((entry) => !removed.has(toKey(entry)));
    try {
      if (kept) writeQueue(store, kept);
    } catch {
      // Then the next run finds entries whose pictures have gone already.
    }
  });
  return removed.size;
}

/** The queued photos that nothing shows. None while anything that may show some can't be read. */
function readUnused(store: KeyValueStore): DetachedMediaCleanupEntry[] {
  const shown = readShownPhotos();
  return (shown && readQueue(store)?.filter((entry) => !shown.has(toKey(entry)))) ?? [];
}

function readQueue(store: KeyValueStore): DetachedMediaCleanupEntry[] | null {
  const [queue, scans] = [QUEUE, QUEUE_OF_SCANS].map((key) => parseJson(store.getItem(key) || "[]"));
  if (!isListOf(queue, isEntry)) return null;
  const left = uniqueTrimmedStrings(scans).map((mediaId) => ({ family: familyOf("native-scan-media"), mediaId }));
  return mergeEntries([...queue, ...left]);
}

function writeQueue(store: KeyValueStore, queue: readonly DetachedMediaCleanupEntry[]): void {
  if (queue.length > 0) store.setItem(QUEUE, JSON.stringify(queue));
  else store.removeItem(QUEUE);
  store.removeItem(QUEUE_OF_SCANS);
}

/** One entry for each picture, the first in its place. */
function mergeEntries(entries: readonly DetachedMediaCleanupEntry[]): DetachedMediaCleanupEntry[] {
  const merged = new Map<string, DetachedMediaCleanupEntry>();
  for (const { family, mediaId } of entries) {
    const entry = { family, mediaId: mediaId.trim() };
    if (!merged.has(toKey(entry))) merged.set(toKey(entry), entry);
  }
  return [...merged.values()];
}

function toKey({ family, mediaId }: DetachedMediaCleanupEntry): string {
  return `${family}:${mediaId}`;
}

function isEntry(value: unknown): value is DetachedMediaCleanupEntry {
  return isRecord(value) && isOneOf(value.family, Object.keys(REMOVERS)) && isFilledText(value.mediaId);
}
