import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";

/** Every new step begins at the same place, right below what stays at the top of the page. */
export function useStepInPlace(step: RefObject<HTMLElement | null>, stepIndex: number, isTimed: boolean): void {
  const shown = useRef({ stepIndex, isTimed });
  useEffect(() => {
    // On a low screen, or with large text, the dish alone would fill it.
    const text = step.current?.querySelector(".pv-step-text");
    if (text && text.getBoundingClientRect().top > window.innerHeight * LOWEST_START) bringIntoPlace(step.current);
  }, [step]);
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = { stepIndex, isTimed };
    const top = step.current?.getBoundingClientRect().top ?? 0;
    // The strip with the time comes and goes above a step that is being read.
    const isInTheWay = before.isTimed !== isTimed && top > 0 && top < IN_PLACE;
    if (before.stepIndex !== stepIndex || isInTheWay) bringIntoPlace(step.current);
  }, [step, stepIndex, isTimed]);
}

/** A step that begins no further down than so many pixels stands in its place, with or without the time above it. */
const IN_PLACE = 160;
/** Below this part of the screen lie the bars. */
const LOWEST_START = 0.6;

function bringIntoPlace(step: HTMLElement | null): void {
  step?.scrollIntoView({ block: "start" });
}
