import { useEffect, useState } from "react";
import { readOpenRouterConnection } from "../connection";
import { followOpenRouterConnection } from "../connectionState";

/** Whether this device holds a key, whichever window changes that. Undefined until it has been read. */
export function useOpenRouterSaved(): boolean | undefined {
  const [saved, setSaved] = useState<boolean>();
  useEffect(() => {
    let latest = 0;
    const read = async () => {
      const own = ++latest;
      const connection = await readOpenRouterConnection().catch(() => null);
      if (own === latest) setSaved(connection !== null);
    };
    void read();
    const unfollow = followOpenRouterConnection(read);
    return () => {
      latest = -1;
      unfollow();
    };
  }, []);
  return saved;
}
