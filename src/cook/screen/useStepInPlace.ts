import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";

/** Every new step begins at the same place, right below what stays at the top of the page. */
export function useStepInPlace(
  step: RefObject<HTMLElement | null>,
  timer: RefObject<HTMLElement | null>,
  stepIndex: number,
  isTimed: boolean,
): void {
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
    if (before.stepIndex === stepIndex && !isInTheWay) return;
    const right = step.current?.getBoundingClientRect().right ?? 0;
    const isBeside = (timer.current?.getBoundingClientRect().left ?? 0) >= right;
    // The timer beside a step leaves with the rest of the page, which moves no further than it has to.
    bringIntoPlace(step.current, isBeside && top > IN_PLACE ? "nearest" : "start");
  }, [step, timer, stepIndex, isTimed]);
}

/** A step that begins no further down than so many pixels stands in its place, with or without the time above it. */
const IN_PLACE = 160;
/** Below this part of the screen lie the bars. */
const LOWEST_START = 0.6;

function bringIntoPlace(step: HTMLElement | null, block: ScrollLogicalPosition = "start"): void {
  step?.scrollIntoView({ block });
}
