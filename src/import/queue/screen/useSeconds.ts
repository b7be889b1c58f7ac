import { useEffect, useState } from "react";

/** The time in milliseconds, drawn anew every second while it is wanted. */
export function useSeconds(isWanted = true): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    // Whoever waits for a moment is drawn once more when it has come.
    setNow(Date.now());
    if (!isWanted) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [isWanted]);
  return now;
}
