import { useCallback, useEffect, useState } from "react";
import { fetchAwaitedCode, getCode } from "../code";
import type { Load } from "../pagePart";

interface UsedCode<Code> {
  /** Absent until it has been fetched. */
  readonly code: Code | undefined;
  readonly failed: boolean;
  retry(): void;
}

/** Code that a component needs to draw, fetched while it is mounted. */
export function useCode<Code>(load: Load<Code>): UsedCode<Code> {
  const [attempt, setAttempt] = useState(0);
  const [failed, setFailed] = useState(false);
  const [, setFetched] = useState(false);
  const code = getCode(load);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt fetches again
  useEffect(() => {
    if (getCode(load)) return;
    let wanted = true;
    setFailed(false);
    fetchAwaitedCode(load).then(
      () => wanted && setFetched(true),
      () => wanted && setFailed(true),
    );
    return () => {
      wanted = false;
    };
  }, [load, attempt]);

  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  useEffect(() => {
    if (!failed) return;
    window.addEventListener("online", retry);
    return () => window.removeEventListener("online", retry);
  }, [failed, retry]);

  return { code, failed: failed && !code, retry };
}
