import { useCallback, useSyncExternalStore } from "react";
import { followStoredKeys } from "../storage/followStoredKeys";

/** What `read` gives of a stored key, whichever window changes it. An unchanged text has to give the same value. */
export function useStored<Value>(key: string, read: () => Value): Value {
  const follow = useCallback((notify: () => void) => followStoredKeys([key], notify), [key]);
  return useSyncExternalStore(follow, read);
}
