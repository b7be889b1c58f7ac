import {
  type KeyboardEvent,
  type PointerEvent,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { isSameValue } from "../../base/sameValue";
import type { PantryTableRow } from "../itemDisplay";
import { initialOf, LETTERS, letterAt } from "../letters";

type LetterRailProps = {
  /** The whole list, also what isn't drawn. */
  rows: readonly PantryTableRow[];
  list: { readonly current: HTMLElement | null };
  listId: string;
  onJump: (letter: string) => void;
};

/** Where the view stands in the list, and how much of it is in sight: both from 0 to 1. */
interface ViewInList {
  readonly position: number;
  readonly share: number;
  readonly isLong: boolean;
  /** From the top of the list, or of the view, down to the navigation. In pixels. */
  readonly room: number;
}

const SMALLEST_THUMB = 0.12;
/** In pixels. With less, the letters wait until the list has come up, or somebody leads the keyboard there. */
const LEAST_ROOM = 300;

/** The letters beside a long list: they show where the view is, and lead to a letter. */
export function LetterRail({ rows, list, listId, onJump }: LetterRailProps) {
  const rail = useRef<HTMLDivElement>(null);
  const dragged = useRef<string>(undefined);
  const { position, share, isLong, room } = useViewInList(list);
  const initials = useMemo(() => new Set(rows.map(initialOf)), [rows]);
  if (!isLong) return null;

  const active = letterAt(rows, position);
  const percent = Math.round(position * 100);

  const jumpTo = ({ clientY }: PointerEvent) => {
    if (!rail.current) return;
    const { top, height } = rail.current.getBoundingClientRect();
    const index = Math.floor(((clientY - top) / height) * LETTERS.length);
    const letter = LETTERS[Math.min(LETTERS.length - 1, Math.max(0, index))]!;
    if (letter === dragged.current) return;
    dragged.current = letter;
    onJump(letter);
  };
  const drop = () => {
    dragged.current = undefined;
  };

  const jumpByKey = (event: KeyboardEvent) => {
    const known = LETTERS.filter((letter) => initials.has(letter));
    const letter =
      KEYS.get(event.key)?.(known, active) ?? known.find((candidate) => candidate === event.key.toUpperCase());
    if (!letter) return;
    event.preventDefault();
    onJump(letter);
  };

  return (
    <div
      ref={rail}
      className="pv-az-rail"
      data-waiting={room < LEAST_ROOM || undefined}
      style={{ maxBlockSize: Math.max(room, LEAST_ROOM) }}
      role="scrollbar"
      aria-label="Ingredient list scroll position"
      aria-controls={listId}
      aria-orientation="vertical"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      aria-valuetext={`${percent}% through ingredients`}
      tabIndex={0}
      onKeyDown={jumpByKey}
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        jumpTo(event);
      }}
      onPointerMove={(event) => dragged.current && jumpTo(event)}
      onPointerUp={drop}
      onPointerCancel={drop}
    >
      {LETTERS.map((letter) => (
        <span
          key={letter}
          data-available={initials.has(letter) || undefined}
          data-active={letter === active || undefined}
        >
          {letter}
        </span>
      ))}
      <i style={{ blockSize: `${share * 100}%`, insetBlockStart: `${position * (1 - share) * 100}%` }} />
    </div>
  );
}

const KEYS = new Map<string, (known: readonly string[], active: string) => string | undefined>([
  ["ArrowDown", (known, active) => known.find((letter) => letter > active)],
  ["ArrowUp", (known, active) => known.findLast((letter) => letter < active)],
  ["Home", (known) => known[0]],
  ["End", (known) => known.at(-1)],
]);

function useViewInList(list: LetterRailProps["list"]): ViewInList {
  const [view, setView] = useState<ViewInList>({ position: 0, share: 1, isLong: false, room: 0 });
  const measure = useEffectEvent(() => {
    if (!list.current) return;
    const next = findView(list.current.getBoundingClientRect(), view.isLong);
    if (!isSameValue(next, view)) setView(next);
  });
  // Ahead of the first drawing: the cards would move when the letters come beside them.
  useLayoutEffect(() => {
    const update = () => measure();
    update();
    const observer = new ResizeObserver(update);
    if (list.current) observer.observe(list.current);
    window.addEventListener("scroll", update, { passive: true });
    window.addEventListener("resize", update);
    return () => {
      observer.disconnect();
      window.removeEventListener("scroll", update);
      window.removeEventListener("resize", update);
    };
  }, [list]);
  return view;
}

/** The page keeps its header and its navigation free by its scroll padding: the view lies between them. */
function findView({ top, height }: DOMRect, wasLong: boolean): ViewInList {
  const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(document.documentElement);
  const start = Number.parseFloat(scrollPaddingTop) || 0;
  const viewHeight = window.innerHeight - start - (Number.parseFloat(scrollPaddingBottom) || 0);
  const hidden = height - viewHeight;
  return {
    room: Math.floor(start + viewHeight - Math.max(top, start)),
    position: hidden > 0 ? Math.min(1, Math.max(0, (start - top) / hidden)) : 0,
    share: height > 0 ? Math.min(1, Math.max(SMALLEST_THUMB, viewHeight / height)) : 1,
    // Beside the letters the cards are smaller: a list that just fits there would not fit without them.
    isLong: height > viewHeight * (wasLong ? 0.8 : 1.01),
  };
}
