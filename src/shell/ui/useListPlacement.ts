import { useEffectEvent, useLayoutEffect, useState } from "react";
import { placeSuggestions, type SuggestionPlacement } from "./suggestionPlacement";

type ElementRef = { readonly current: HTMLElement | null };

/**
 * Keeps the list that opens from a field clear of the header, the navigation and a keyboard on the screen. It may be so
 * many pixels tall.
 */
export function useListPlacement(
  field: ElementRef,
  list: ElementRef,
  open: boolean,
  tallest?: number,
): SuggestionPlacement | undefined {
  const [placement, setPlacement] = useState<SuggestionPlacement>();
  const place = useEffectEvent(() => {
    if (!field.current || !list.current) return;
    const next = placeSuggestions(surroundings(field.current, list.current), tallest);
    setPlacement((known) => (known?.side === next.side && known.maxHeight === next.maxHeight ? known : next));
  });

  // Other suggestions make another height, so the list is placed after every drawing of it.
  useLayoutEffect(() => {
    if (open) place();
  });

  useLayoutEffect(() => {
    if (!open) return;
    const update = () => place();
    const stop = new AbortController();
    const { signal } = stop;
    window.addEventListener("resize", update, { signal });
    window.addEventListener("scroll", update, { capture: true, passive: true, signal });
    window.visualViewport?.addEventListener("resize", update, { signal });
    window.visualViewport?.addEventListener("scroll", update, { signal });
    return () => {
      stop.abort();
      setPlacement(undefined);
    };
  }, [open]);

  return placement;
}

function surroundings(field: HTMLElement, list: HTMLElement) {
  const { top: fieldTop, bottom: fieldBottom } = field.getBoundingClientRect();
  const visibleTop = window.visualViewport?.offsetTop ?? 0;
  const visibleBottom = visibleTop + (window.visualViewport?.height ?? window.innerHeight);
  const header = document.querySelector(".pv-brand-header");
  const navigationTops = [...document.querySelectorAll(".pv-bottom-nav")]
    .map((navigation) => navigation.getBoundingClientRect())
    .filter(({ width, height, bottom }) => width > 0 && height > 0 && bottom > visibleTop)
    .map(({ top }) => top);
  return {
    fieldTop,
    fieldBottom,
    top: Math.max(visibleTop, header?.getBoundingClientRect().bottom ?? visibleTop),
    bottom: Math.min(visibleBottom, navigationTops.length > 0 ? Math.max(...navigationTops) : visibleBottom),
    listHeight: list.scrollHeight + list.offsetHeight - list.clientHeight,
  };
}
