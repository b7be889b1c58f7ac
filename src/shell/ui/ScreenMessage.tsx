import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { refreshCover } from "./dialogs/cover";
import { Notice } from "./Notice";

const SHOWN_MS = 4000;

interface Outcome {
  readonly text: string;
  readonly tone: "success" | "danger";
}

/** Tells the user how something went; an empty text takes back what was said. */
export type Say = (text: string, tone?: Outcome["tone"]) => void;

/** One outcome at a time. Good news goes by itself; what went wrong stays until it is read. */
export function useScreenMessage(): readonly [Outcome | undefined, Say] {
  const [outcome, setOutcome] = useState<Outcome>();
  useEffect(() => {
    if (outcome?.tone !== "success") return;
    const timer = setTimeout(() => setOutcome(undefined), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [outcome]);
  const say = useCallback(
    (text: string, tone: Outcome["tone"] = "success") => setOutcome(text ? { text, tone } : undefined),
    [],
  );
  return [outcome, say];
}

type ScreenMessageProps = {
  outcome: Outcome | undefined;
  /** For a screen with several views: good news goes with the one in which it came. */
  view?: string;
  dismissLabel: string;
  onDismiss: () => void;
};

export function ScreenMessage({ outcome, view, dismissLabel, onDismiss }: ScreenMessageProps) {
  const shown = useRef({ view, outcome });
  const dismiss = useEffectEvent(onDismiss);
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = { view, outcome };
    // What is said of the change of view itself comes together with it.
    if (before.view !== view && before.outcome === outcome && outcome?.tone === "success") dismiss();
  }, [view, outcome]);
  const isShown = outcome !== undefined;
  useLayoutEffect(() => {
    if (isShown) refreshCover();
  }, [isShown]);
  if (!outcome) return null;
  return (
    <Notice tone={outcome.tone} className="pv-screen-message" dismissLabel={dismissLabel} onDismiss={onDismiss}>
      <div>{outcome.text}</div>
    </Notice>
  );
}
