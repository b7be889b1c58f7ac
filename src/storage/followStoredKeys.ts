import { subscribeEveryKey } from "./changeBus";

/**
 * Calls the listener when one of these keys has changed, whichever window changed it, and when anything may have: then
 * without a key. By then a read gives what is new. Returns the function that ends it.
 */
export function followStoredKeys(keys: readonly string[], listener: (key: string | undefined) => void): () => void {
  const followed = new Set(keys);
  const tell = (key: string | undefined) => {
    if (key === undefined || followed.has(key)) listener(key);
  };
  // The store's own event, since a message from another window may come before this one's store shows the change.
  const hear = ({ key }: StorageEvent) => tell(key ?? undefined);
  const unsubscribe = subscribeEveryKey(tell);
  window.addEventListener("storage", hear);
  return () => {
    unsubscribe();
    window.removeEventListener("storage", hear);
  };
}
