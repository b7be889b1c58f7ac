import { useEffect, useState } from "react";
import { UNCACHED } from "../../../shell/recovery/runtimeRecovery";

const ASK_EVERY_MS = 30_000;
const LONGEST_ANSWER_MS = 3500;

/** Whether the server can't be reached: asked at once, from time to time, when the network comes, and after an exchange. */
export function useServerAway(isAsked: boolean, lastSyncAt: string | undefined): boolean {
  const [isAway, setIsAway] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each exchange is a reason to ask again
  useEffect(() => {
    if (!isAsked) return;
    let latest = 0;
    const ask = async () => {
      latest += 1;
      const own = latest;
      const isReached = await askServer();
      if (own === latest) setIsAway(!isReached);
    };
    ask();
    const timer = setInterval(ask, ASK_EVERY_MS);
    window.addEventListener("online", ask);
    window.addEventListener("offline", ask);
    return () => {
      latest = Number.NaN;
      clearInterval(timer);
      window.removeEventListener("online", ask);
      window.removeEventListener("offline", ask);
    };
  }, [isAsked, lastSyncAt]);
  return isAsked && isAway;
}

async function askServer(): Promise<boolean> {
  if (!navigator.onLine) return false;
  try {
    const signal = AbortSignal.timeout(LONGEST_ANSWER_MS);
    return (await fetch(`/api/app-version?connectivity=${Date.now()}`, { ...UNCACHED, signal })).ok;
  } catch {
    return false;
  }
}
