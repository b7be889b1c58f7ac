const CONTROLS = [
  "a[href]",
  "area[href]",
  "button:not(:disabled)",
  "select:not(:disabled)",
  "textarea:not(:disabled)",
  'input:not(:disabled):not([type="hidden"])',
  "iframe",
  "summary",
  "audio[controls]",
  "video[controls]",
  '[contenteditable="true"]',
  "[tabindex]",
].join(",");

/** Browsers measure what is folded away as if it could be seen. */
const FOLDED_AWAY = "details:not([open]) > :not(summary)";

const FIRST_CHOICE = "[data-dialog-initial-focus],[autofocus]";

/** The elements of a panel that Tab can reach, in document order. */
function findTabStops(panel: HTMLElement): HTMLElement[] {
  return [...panel.querySelectorAll<HTMLElement>(CONTROLS)].filter(isReachable);
}

function isReachable(element: HTMLElement): boolean {
  return (
    element.tabIndex >= 0 &&
    !element.closest(`[hidden],[inert],[aria-hidden="true"],${FOLDED_AWAY}`) &&
    element.getClientRects().length > 0 &&
    getComputedStyle(element).visibility !== "hidden"
  );
}

/** Focuses what a dialog wants used first: its marked element, else the title that names it, else the panel itself. */
export function focusInitialElement(panel: HTMLElement): void {
  const marked = panel.querySelector<HTMLElement>(FIRST_CHOICE);
  const title = document.getElementById(panel.getAttribute("aria-labelledby") ?? "");
  const first = marked && isReachable(marked) ? marked : (title ?? panel);
  first.focus({ preventScroll: true });
}

/**
 * Where Tab has to be sent so that it stays inside the panel, or null where the browser's own next stop is inside.
 * A group of radio buttons is one stop. What has the focus may be none itself: the title, or a long text, which browsers
 * stop at so that keys can scroll it.
 */
export function wrapTab(panel: HTMLElement, focused: Element | null, backwards: boolean): HTMLElement | null {
  const stops = findTabStops(panel);
  if (backwards) stops.reverse();
  const onwards = backwards ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  const isNext = (stop: HTMLElement) =>
    focused && focused.compareDocumentPosition(stop) & onwards && !inSameRadioGroup(stop, focused);
  if (panel.contains(focused) && stops.some(isNext)) return null;
  const [first = panel] = stops;
  return stops.find((stop) => inSameRadioGroup(stop, first) && stop.checked) ?? first;
}

function inSameRadioGroup(a: Element, b: Element | null): a is HTMLInputElement {
  return isRadio(a) && isRadio(b) && a.name !== "" && a.name === b.name && a.form === b.form;
}

function isRadio(element: Element | null): element is HTMLInputElement {
  return element instanceof HTMLInputElement && element.type === "radio";
}
