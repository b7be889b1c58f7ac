import { type RefObject, startTransition, useEffect, useEffectEvent, useLayoutEffect, useState } from "react";
import { type GuidePlace, pushPlace, readPlace, replacePlace } from "./guidePlace";

/** Browsers refuse pages that write their history too often. */
const PAUSE_MS = 400;

/**
 * The place in the guide that is shown, with what opens another one. Back and Forward show a place as it was left.
 * `visit` grows with every opening, also of the place that is open already.
 */
export function useGuidePlace(guide: RefObject<HTMLElement | null>, first: GuidePlace) {
  const [{ place, visit }, setShown] = useState(() => ({ place: readPlace() ?? first, visit: 0 }));
  // A long chapter is drawn in steps, between which the page takes input.
  const show = (next: GuidePlace) =>
    startTransition(() => setShown((shown) => ({ place: next, visit: shown.visit + 1 })));

  const keep = useEffectEvent(() => {
    const entered = readPlace() ?? first;
    const isDrawn = entered.chapterId === place.chapterId && entered.targetId === place.targetId;
    if (!isDrawn) return;
    const open = [...(guide.current?.querySelectorAll("details[open]") ?? [])].map(({ id }) => id);
    replacePlace({ ...place, left: { open, top: window.scrollY } });
  });
  const follow = useEffectEvent(() => show(readPlace() ?? first));

  useEffect(() => {
    const stop = new AbortController();
    const { signal } = stop;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const keepSoon = () => {
      clearTimeout(timer);
      timer = setTimeout(keep, PAUSE_MS);
    };
    window.addEventListener("scroll", keepSoon, { passive: true, signal });
    guide.current?.addEventListener("toggle", keepSoon, { capture: true, signal });
    window.addEventListener(
      "popstate",
      ({ state }) => {
        clearTimeout(timer);
        if (state?.provendiScreen === "help") follow();
      },
      { signal },
    );
    return () => {
      clearTimeout(timer);
      stop.abort();
    };
  }, [guide]);

  useLayoutEffect(() => {
    if (place.left) window.scrollTo(0, place.left.top);
    else if (place.targetId) goToEntry(place.targetId);
    else if (visit > 0) goToStart(guide.current);
  }, [guide, place, visit]);

  const open = (chapterId: string, targetId?: string) => {
    keep();
    const next = { chapterId, targetId };
    if (chapterId === place.chapterId && targetId === place.targetId) replacePlace(next);
    else pushPlace(next);
    show(next);
  };
  return { place, visit, open };
}

/** Reading goes on at the entry, for keys and screen readers too. */
function goToEntry(id: string): void {
  const entry = document.getElementById(id);
  if (!entry) return;
  entry.scrollIntoView({ block: "start", behavior: "instant" });
  entry.tabIndex = -1;
  entry.addEventListener("blur", () => entry.removeAttribute("tabindex"), { once: true });
  entry.focus({ preventScroll: true });
}

/** Whoever has scrolled down begins the next chapter at its start. */
function goToStart(guide: HTMLElement | null): void {
  const bar = guide?.previousElementSibling;
  if (guide && bar && guide.getBoundingClientRect().top < bar.getBoundingClientRect().bottom) {
    guide.scrollIntoView({ block: "start", behavior: "instant" });
  }
}
