import { useLayoutEffect, useState } from "react";

type Area = { left: number; top: number; width: number; height: number };

/** The part of the page in sight while `active` on a touch device, kept up to date as a keyboard comes and goes. */
export function useVisibleArea(active: boolean): Area | undefined {
  const [area, setArea] = useState<Area>();
  useLayoutEffect(() => {
    if (!active || !window.matchMedia("(pointer: coarse)").matches) return;
    const measure = () => setArea(visibleArea());
    measure();
    const stop = new AbortController();
    const { signal } = stop;
    window.addEventListener("resize", measure, { signal });
    window.visualViewport?.addEventListener("resize", measure, { signal });
    window.visualViewport?.addEventListener("scroll", measure, { signal });
    return () => {
      stop.abort();
      setArea(undefined);
    };
  }, [active]);
  return area;
}

function visibleArea(): Area {
  const view = window.visualViewport;
  return view
    ? { left: view.offsetLeft, top: view.offsetTop, width: view.width, height: view.height }
    : { left: 0, top: 0, width: window.innerWidth, height: window.innerHeight };
}
