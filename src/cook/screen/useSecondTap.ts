import { type MouseEvent, useRef } from "react";

const DOUBLE_TAP_MS = 500;
const DOUBLE_TAP_PX = 24;

/**
 * Whether the press at hand is the second one of a double tap. The first may have moved another button there. A key presses
 * what has the focus, which never moves to such a button.
 */
export function useSecondTap(): readonly [note: (event: MouseEvent) => void, isSecondTap: () => boolean] {
  const latest = useRef({ x: 0, y: 0, at: Number.NEGATIVE_INFINITY, isSecond: false });
  return [
    ({ clientX: x, clientY: y, timeStamp: at, detail: taps }) => {
      const before = latest.current;
      const isNear = Math.hypot(x - before.x, y - before.y) < DOUBLE_TAP_PX;
      latest.current = { x, y, at, isSecond: taps > 0 && isNear && at - before.at < DOUBLE_TAP_MS };
    },
    () => latest.current.isSecond,
  ];
}
