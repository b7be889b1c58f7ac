import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach } from "vitest";

const roots = new Map<Root, HTMLElement>();

/** Draws components into the page of a browser test; they go when the test ends. */
export function render(content: ReactNode): { rerender: (content: ReactNode) => void; unmount: () => void } {
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  roots.set(root, host);
  const draw = (next: ReactNode) => flushSync(() => root.render(next));
  draw(content);
  return { rerender: draw, unmount: () => clear(root) };
}

function clear(root: Root): void {
  root.unmount();
  roots.get(root)?.remove();
  roots.delete(root);
}

afterEach(() => {
  for (const root of roots.keys()) clear(root);
});
