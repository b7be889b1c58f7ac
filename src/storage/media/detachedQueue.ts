import {
  isFilledText,
  isFiniteNumber,
  isListOf,
  isOneOf,
  isOptional,
  isRecord,
  parseJson,
  uniqueTrimmedStrings,
} from "../../base/guards";
import type { KeyValueStore } from "../deviceStore";
import { STORAGE_KEYS } from "../keys";

/** "product" stands for what lies under a product's own id. */
const FAMILIES = ["product", "recipe-source", "recipe-display", "native-scan"] as const;

/** A photo set that nothing shows any more, since a moment in milliseconds. Earlier releases didn't note that. */
export interface DetachedMediaCleanupEntry {
  readonly family: string;
  readonly mediaId: string;
  readonly since?: number;
}

const QUEUE = STORAGE_KEYS.detachedMediaCleanupQueue;
/** Earlier releases noted the photos of scans here, by their ids alone. */
const QUEUE_OF_SCANS = STORAGE_KEYS.nativeScanMediaCleanupQueue;

/** Null where the list can't be read. */
export function readDetachedMedia(store: KeyValueStore): DetachedMediaCleanupEntry[] | null {
  const [queue, scans] = [QUEUE, QUEUE_OF_SCANS].map((key) => parseJson(store.getItem(key) || "[]"));
  if (!isListOf(queue, isEntry)) return null;
  const left = uniqueTrimmedStrings(scans).map((mediaId) => ({ family: "native-scan", mediaId }));
  return mergeEntries([...queue, ...left]);
}

export function writeDetachedMedia(store: KeyValueStore, entries: readonly DetachedMediaCleanupEntry[]): void {
  const queue = mergeEntries(entries);
  if (queue.length > 0) store.setItem(QUEUE, JSON.stringify(queue));
  else store.removeItem(QUEUE);
  store.removeItem(QUEUE_OF_SCANS);
}

/** The same name as the photo set's media record has. */
export const keyOfDetached = ({ family, mediaId }: DetachedMediaCleanupEntry): string => `${family}:${mediaId}`;

/** One entry for each photo set, in the place of the first and with the time of the last. */
function mergeEntries(entries: readonly DetachedMediaCleanupEntry[]): DetachedMediaCleanupEntry[] {
  const merged = new Map<string, DetachedMediaCleanupEntry>();
  for (const { mediaId, ...others } of entries) {
    const entry = { ...others, mediaId: mediaId.trim() };
    if (entry.mediaId !== "") merged.set(keyOfDetached(entry), entry);
  }
  return [...merged.values()];
}

function isEntry(value: unknown): value is DetachedMediaCleanupEntry {
  return (
    isRecord(value) &&
    isOneOf(value.family, FAMILIES) &&
    isFilledText(value.mediaId) &&
    isOptional(value.since, isFiniteNumber)
  );
}
