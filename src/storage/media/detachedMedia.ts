import { isFilledText, isListOf, isOneOf, isRecord, parseJson } from "../../base/guards";
import type { KeyValueStore } from "../deviceStore";
import { STORAGE_KEYS } from "../keys";
import { removeRecipeDisplayMedia } from "./records/displayMedia";
import { removeProductScanMedia } from "./records/productPhotos";
import { removeRecipeSourceMedia } from "./records/sourceMedia";

/**
 * Pictures whose product or recipe the household has deleted or changed. They are queued while the changes are saved
 * and removed afterwards, unless something shows them again by then.
 */
export interface DetachedMediaCleanupEntry {
  readonly family: DetachedMediaFamily;
  readonly mediaId: string;
}

type DetachedMediaFamily = "product" | "recipe-source" | "recipe-display";

const QUEUE = STORAGE_KEYS.detachedMediaCleanupQueue;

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
  store: KeyValueStore,
  removers = { removeProductScanMedia, removeRecipeSourceMedia, removeRecipeDisplayMedia },
): Promise<number> {
  const queued = readQueue(store);
  if (!queued?.length) return 0;
  const products = readList(store, STORAGE_KEYS.productCatalogue);
  const recipes = readList(store, STORAGE_KEYS.recipes);
  if (!products || !recipes) return 0;
  const families = {
    product: { inUse: collectIds(products, "id"), remove: removers.removeProductScanMedia },
    "recipe-source": { inUse: collectIds(recipes, "originalRecipeMediaId"), remove: removers.removeRecipeSourceMedia },
    "recipe-display": { inUse: collectIds(recipes, "displayImageMediaId"), remove: removers.removeRecipeDisplayMedia },
  };
  const removed = new Set<string>();
  for (const entry of queued) {
    const { inUse, remove } = families[entry.family];
    if (inUse.has(entry.mediaId)) continue;
    try {
      await remove(entry.mediaId);
      removed.add(toKey(entry));
    } catch {
      // It stays queued for the next time.
    }
  }
  // What was queued meanwhile stays too.
  const kept = readQueue(store)?.filter((entry) => !removed.has(toKey(entry)));
  try {
    if (kept?.length) store.setItem(QUEUE, JSON.stringify(kept));
    else if (kept) store.removeItem(QUEUE);
  } catch {
    // Then the next run finds entries whose pictures have gone already.
  }
  return removed.size;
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
