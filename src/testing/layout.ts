import { afterEach } from "vitest";
import { page } from "vitest/browser";

const root = document.documentElement;

afterEach(() => root.removeAttribute("style"));

/** Shows what a test draws in a window of this width, with text of this size in percent. */
export async function showAt({ width, text }: { readonly width: number; readonly text: number }): Promise<void> {
  for (const family of ["Figtree Variable", "Gabarito Variable"]) await document.fonts.load(`1rem "${family}"`);
  await page.viewport(width, 800);
  root.style.fontSize = `${text}%`;
}

/** What doesn't fit on the page as it stands: too wide, too small to be pressed, or cut off. For tests in the browser. */
export function findLayoutFaults(): string[] {
  const { scrollWidth, clientWidth } = root;
  const controls = document.querySelectorAll("button, select, input:not([type=search], [hidden]), .pv-search");
  const small = [...controls].filter((control) => {
    const { width, height } = control.getBoundingClientRect();
    return Math.min(width, height) < 43.99;
  });
  const texts = "button, h1, h2, h3, h4, p, small, .pv-shopping-title, .pv-dialog-body, .pv-viewer-body";
  const cut = [...document.querySelectorAll(texts)].filter(
    (element) => element.scrollWidth > element.clientWidth + 1 && getComputedStyle(element).display !== "inline",
  );
  return [
    ...(scrollWidth > clientWidth ? ["the page is too wide"] : []),
    ...small.map((control) => `too small: ${nameElement(control)}`),
    ...cut.map((element) => `cut off: ${nameElement(element)}`),
  ];
}

/** An element as a failed test shows it. */
export function nameElement(element: Element): string {
  return element.getAttribute("aria-label") || element.textContent || element.className;
}
