import type { KeyboardEvent } from "react";

const KEYS = new Map<string, (page: number, whole: number) => number>([
  ["ArrowDown", () => 40],
  ["ArrowUp", () => -40],
  ["PageDown", (page) => page * 0.9],
  ["PageUp", (page) => page * -0.9],
  ["End", (_page, whole) => whole],
  ["Home", (_page, whole) => -whole],
]);

/**
 * Key handler of a panel: scrolls its body while the focus is on the panel itself, in its header or in its footer,
 * where the keys would do nothing or move the page behind.
 */
export function scrollBodyByKeys(event: KeyboardEvent<HTMLElement>): void {
  const distance = KEYS.get(event.key);
  const body = event.currentTarget.querySelector(".pv-dialog-body, .pv-viewer-body");
  const from = event.target;
  if (!distance || !body || event.defaultPrevented || !(from instanceof Element)) return;
  if (body.contains(from) || from.matches("input, select, textarea")) return;
  event.preventDefault();
  body.scrollBy({ top: distance(body.clientHeight, body.scrollHeight) });
}
