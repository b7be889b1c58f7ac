import { useEffect } from "react";

/** While active, the browser asks before the page with what was typed in it goes. */
export function useAskingBeforeReload(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener("beforeunload", ask);
    return () => window.removeEventListener("beforeunload", ask);
  }, [active]);
}
