import { type RefObject, useEffect, useState } from "react";

const STEP = 12;

/**
 * How many entries of a long list in a dialog are drawn: more whenever its end comes near the view. The end is an element
 * of its own among the dialog's children.
 */
export function useDrawnCount(end: RefObject<HTMLElement | null>, count: number): number {
  const [drawn, setDrawn] = useState(STEP);
  useEffect(() => {
    if (!end.current || drawn >= count) return;
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && setDrawn(drawn + STEP), {
      root: end.current.parentElement,
      rootMargin: "600px",
    });
    observer.observe(end.current);
    return () => observer.disconnect();
  }, [end, drawn, count]);
  return drawn;
}
