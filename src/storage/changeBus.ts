import { STORED_KEYS } from "./keys";

/** Tells this window and all others which household store changed, and whether it changed here or came from the household. */
export type StorageChangeSource = "local" | "remote";

/** A change of one key, or of everything when there is no key. */
type StorageChangeListener = (key: string | undefined, source: StorageChangeSource) => void;

interface StorageChangeMessage {
  type: "storage-change";
  key: string | undefined;
  source: StorageChangeSource;
}

const ANNOUNCED_KEYS: ReadonlySet<string> = new Set(STORED_KEYS.filter(({ silent }) => !silent).map(({ key }) => key));

const everyKey = createListeners();
const allChanges = createListeners();
const localChanges = createListeners();
const broadcasts = createListeners();

/** Whether changes of this key are announced. No key stands for everything. */
function isCanonicalStorageKey(key: string | undefined): boolean {
  return key === undefined || ANNOUNCED_KEYS.has(key);
}

/** Announces a finished write. Never fails: what a listener does wrong is logged, and the write stays a success. */
export function notifyStorageChange(key?: string, source: StorageChangeSource = "local"): void {
  everyKey.call(key, source);
  if (!isCanonicalStorageKey(key)) return;
  allChanges.call(key, source);
  if (source === "local") localChanges.call(key, source);
  try {
    openChannel()?.postMessage({ type: "storage-change", key, source } satisfies StorageChangeMessage);
  } catch (error) {
    console.error("[Provendi] Other windows could not be told about a change.", error);
  }
}

/** Silent keys as well, for `followStoredKeys` alone. Returns the function that ends the subscription, as all do. */
export function subscribeEveryKey(listener: StorageChangeListener): () => void {
  return everyKey.add(listener);
}

/** Every change made or applied in this window. */
export function subscribeStorageChanges(listener: StorageChangeListener): () => void {
  return allChanges.add(listener);
}

/** Only what was changed here, without what the household sent. */
export function subscribeLocalStorageChanges(listener: StorageChangeListener): () => void {
  return localChanges.add(listener);
}

/**
 * What other windows changed, and whether it came from the household. The notice may arrive before this window's store
 * shows the change: whoever reads it then uses `followStoredKeys`.
 */
export function subscribeStorageBroadcasts(listener: StorageChangeListener): () => void {
  openChannel();
  return broadcasts.add(listener);
}

let channel: BroadcastChannel | undefined;

/** One channel serves the whole window, so that it never hears its own messages. */
function openChannel(): BroadcastChannel | undefined {
  if (channel || typeof BroadcastChannel === "undefined") return channel;
  channel = new BroadcastChannel("provendi-canonical-storage-v1");
  channel.onmessage = ({ data }: MessageEvent<Partial<StorageChangeMessage> | null>) => {
    if (data?.type !== "storage-change" || typeof data.key !== "string" || !isCanonicalStorageKey(data.key)) return;
    broadcasts.call(data.key, data.source ?? "local");
  };
  // Outside a browser an open channel would keep the process running.
  (channel as { unref?: () => void }).unref?.();
  return channel;
}

function createListeners() {
  const subscriptions = new Set<{ listener: StorageChangeListener }>();
  return {
    add(listener: StorageChangeListener): () => void {
      const subscription = { listener };
      subscriptions.add(subscription);
      return () => void subscriptions.delete(subscription);
    },
    call(key: string | undefined, source: StorageChangeSource): void {
      for (const { listener } of [...subscriptions]) {
        try {
          listener(key, source);
        } catch (error) {
          console.error("[Provendi] A part of the app could not follow a storage change.", error);
        }
      }
    },
  };
}
