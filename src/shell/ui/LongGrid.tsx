import { type ReactNode, useEffectEvent, useLayoutEffect, useRef, useState } from "react";

type LongGridProps<Item> = {
  items: readonly Item[];
  className?: string;
  role?: string;
  /** Tall items fill the view sooner: so many are drawn at most. */
  mostDrawn?: number;
  /** The item to bring to the top of the view. Every new value asks again. */
  target?: GridTarget;
  /** Draws one item as one element, with a key. */
  children: (item: Item) => ReactNode;
};

export type GridTarget = { readonly index: number };

const MOST_DRAWN = 180;

/** A grid or list on the page that draws only what is near the view, so that thousands of items cost no more than a few. */
export function LongGrid<Item>(props: LongGridProps<Item>) {
  const { items, className, role, mostDrawn = MOST_DRAWN, target, children } = props;
  const grid = useRef<HTMLDivElement>(null);
  const { from, to, before, after } = useDrawnPart(grid, items.length, mostDrawn, target);
  const room = before + after > 0 ? `${before}px ${after}px` : undefined;
  return (
    <div ref={grid} role={role} className={className} style={{ paddingBlock: room, overflowAnchor: "none" }}>
      {items.slice(from, to).map(children)}
    </div>
  );
}

/** Where the drawn part begins: the room before it, and what an item takes on average. */
interface Start {
  readonly from: number;
  readonly before: number;
  readonly size: number;
}

function useDrawnPart(
  grid: { readonly current: HTMLElement | null },
  count: number,
  most: number,
  target?: GridTarget,
) {
  /** So many items stay drawn on either side of the view. */
  const margin = Math.floor(most / 3);
  const [chosen, setStart] = useState<Start>({ from: 0, before: 0, size: 0 });
  const { from, before, size } = count > most && chosen.from < count ? chosen : { from: 0, before: 0, size: 0 };
  const to = Math.min(count, from + most);
  /** The item that goes to the top of the view, or that stays at this place on the page. */
  const held = useRef<GridTarget & { readonly place?: number }>(undefined);

  // The room before the drawn part is an estimate. Where it was wrong, the page moves along, so that the view stands still.
  useLayoutEffect(() => {
    const { current: item } = held;
    const element = item && grid.current?.children[item.index - from];
    if (!element) return;
    held.current = undefined;
    if (item.place === undefined) element.scrollIntoView({ block: "start" });
    else window.scrollBy(0, element.getBoundingClientRect().top + window.scrollY - item.place);
  });

  const follow = useEffectEvent(() => {
    // A hidden screen has no heights.
    if (!grid.current?.clientHeight || count <= most) return;
    const view = measure(grid.current, { from, to, before, count, margin });
    const first = view.indexAt(0);
    const last = view.indexAt(window.innerHeight);
    const isNearView =
      (from === 0 || first - margin / 2 > from) &&
      (to === count || last + margin / 2 < to) &&
      from % view.columns === 0;
    if (isNearView && size > 0) return;
    const start = view.startAt(first - margin);
    const middle = Math.floor((first + last) / 2);
    if (middle >= from && middle < to) held.current = { index: middle, place: view.placeOf(middle) };
    setStart(start);
  });

  const bringToTop = useEffectEvent(({ index }: GridTarget) => {
    if (!grid.current) return;
    held.current = { index };
    setStart(measure(grid.current, { from, to, before, count, margin }).startAt(index - margin));
  });

  useLayoutEffect(() => {
    const update = () => follow();
    window.addEventListener("scroll", update, { passive: true });
    window.addEventListener("resize", update);
    return () => {
      window.removeEventListener("scroll", update);
      window.removeEventListener("resize", update);
    };
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: more items take more room
  useLayoutEffect(() => follow(), [count]);

  useLayoutEffect(() => {
    if (target) bringToTop(target);
  }, [target]);

  return { from, to, before, after: (count - to) * size };
}

/** The geometry of a grid of which one part is drawn. Heights are in pixels from the grid's top. */
function measure(
  grid: HTMLElement,
  { from, to, before, count, margin }: Record<"from" | "to" | "before" | "count" | "margin", number>,
) {
  const top = grid.getBoundingClientRect().top;
  const tops = (index: number) => grid.children[index - from]!.getBoundingClientRect().top - top;
  const end = (grid.lastElementChild?.getBoundingClientRect().bottom ?? top) - top;
  const size = (end - before) / (to - from);
  // An item may take a whole line of several columns.
  const items = [...grid.children];
  const firstBelow = items.findIndex((_, index) => tops(from + index) > tops(from) + 1);
  const columns = firstBelow > 0 ? firstBelow : items.length;

  function heightOf(index: number): number {
    if (index < from) return (before * index) / from;
    return index < to ? tops(index) : end + (index - to) * size;
  }

  return {
    columns,
    /** The item at a height of the window. */
    indexAt(y: number): number {
      const height = Math.max(0, y - top);
      return height < before ? (from * height) / before : from + (height - before) / size;
    },
    /** Where an item stands on the page, however far it is scrolled. */
    placeOf: (index: number) => top + heightOf(index) + window.scrollY,
    startAt(index: number): Start {
      const first = Math.floor(Math.max(0, Math.min(index, count - margin)) / columns) * columns;
      return { from: first, before: heightOf(first), size };
    },
  };
}
