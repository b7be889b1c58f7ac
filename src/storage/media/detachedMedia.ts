import { isFilledText, isListOf, isOneOf, isRecord, parseJson } from "../../base/guards";
import { getDeviceStore, type KeyValueStore } from "../deviceStore";
import { STORAGE_KEYS } from "../keys";
import { withStoredData } from "../withStoredData";
import { removeRecipeDisplayMedia } from "./records/displayMedia";
import { removeProductScanMedia } from "./records/productPhotos";
import { removeRecipeSourceMedia } from "./records/sourceMedia";
import { canRecordsComeBack } from "./records/unusedPictures";

/**
 * Pictures whose product or recipe the household has deleted or changed. They are queued with the change and removed once
 * it can't be lost any more, unless something shows them again by then.
 */
export interface DetachedMediaCleanupEntry {
  readonly family: DetachedMediaFamily;
  readonly mediaId: string;
}

type DetachedMediaFamily = "product" | "recipe-source" | "recipe-display";

type RemoveMedia = (mediaId: string) => Promise<unknown>;

interface MediaRemovers {
  readonly removeProductScanMedia: RemoveMedia;
  readonly removeRecipeSourceMedia: RemoveMedia;
  readonly removeRecipeDisplayMedia: RemoveMedia;
}

const QUEUE = STORAGE_KEYS.detachedMediaCleanupQueue;

/**
 * For whoever stops showing pictures, in the same task as that change. They go a little later. One that can't even be
 * noted is left behind, since that is no reason to fail the change.
 */
export function detachMedia(entries: readonly DetachedMediaCleanupEntry[]): void {
  const store = getDeviceStore();
  if (!store) return;
  try {
    queueDetachedMediaCleanup(store, entries);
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
  if (queue.length > 0) store.setItem(QUEUE, JSON.stringify(queue));
}

/** Returns how many records it removed. While it can't tell what is in use, it removes none. */
export async function runDetachedMediaCleanup(
  store: KeyValueStore | null = getDeviceStore(),
  removers: MediaRemovers = { removeProductScanMedia, removeRecipeSourceMedia, removeRecipeDisplayMedia },
): Promise<number> {
  const remove: Record<DetachedMediaFamily, RemoveMedia> = {
    product: removers.removeProductScanMedia,
    "recipe-source": removers.removeRecipeSourceMedia,
    "recipe-display": removers.removeRecipeDisplayMedia,
  };
  if (!store || !readQueue(store)?.length) return 0;
  const unused = await withStoredData(() => readUnused(store));
  if (unused.length === 0 || (await canRecordsComeBack())) return 0;
  const removed = new Set<string>();
  for (const entry of unused) {
    try {
      await remove[entry.family](entry.mediaId);
      removed.add(toKey(entry));
    } catch (error) {
      console.warn("[Provendi] A picture that nothing shows any more stays queued for removal.", error);
    }
  }
  await withStoredData(() => {
    // What was queued meanwhile stays too.
    const kept = readQueue(store)?.filter((entry) => !removed.has(toKey(entry)));
    try {
      if (kept?.length) store.setItem(QUEUE, JSON.stringify(kept));
      else if (kept) store.removeItem(QUEUE);
    } catch {
      // Then the next run finds entries whose pictures have gone already.
    }
  });
  return removed.size;
}

/** The queued pictures that nothing shows. None while the products or recipes can't be read. */
function readUnused(store: KeyValueStore): DetachedMediaCleanupEntry[] {
  const products = readList(store, STORAGE_KEYS.productCatalogue);
  const recipes = readList(store, STORAGE_KEYS.recipes);
  if (!products || !recipes) return [];
  const inUse: Record<DetachedMediaFamily, ReadonlySet<string>> = {
    product: collectIds(products, "id"),
    "recipe-source": collectIds(recipes, "originalRecipeMediaId"),
    "recipe-display": collectIds(recipes, "displayImageMediaId"),
  };
  return readQueue(store)?.filter(({ family, mediaId }) => !inUse[family].has(mediaId)) ?? [];
}

function readQueue(store: KeyValueStore): DetachedMediaCleanupEntry[] | null {
  const text = store.getItem(QUEUE);
  const queue = text ? parseJson(text) : [];
  return isListOf(queue, isEntry) ? mergeEntries(queue) : null;
}

/** Null when the list can't be read: that is not the same as an empty one. */
function readList(store: KeyValueStore, key: string): unknown[] | null {
  const list = parseJson(store.getItem(key) ?? "[]");
  return Array.isArray(list) ? list : null;
}

function collectIds(records: readonly unknown[], field: string): Set<string> {
  const ids = records.map((record) => (isRecord(record) ? record[field] : undefined)).filter(isFilledText);
  return new Set(ids.map((id) => id.trim()));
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
  return (
    isRecord(value) &&
    isOneOf(value.family, ["product", "recipe-source", "recipe-display"]) &&
    isFilledText(value.mediaId)
  );
}
