import { useEffect, useState } from "react";
import { UNCACHED } from "../../../shell/recovery/runtimeRecovery";

const ASK_EVERY_MS = 30_000;
const LONGEST_ANSWER_MS = 3500;

/** Whether the server can't be reached: asked at once, from time to time, and when the network comes. */
export function useServerAway(isAsked: boolean): boolean {
  const [isAway, setIsAway] = useState(false);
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
  }, [isAsked]);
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
