/** Elements beside one that had the focus, and around it, from the inside out. */
type Level = { readonly parent: Element; readonly next: Element | null; readonly previous: Element | null };

const levelsOf = new WeakMap<Element, readonly Level[]>();
const HEADINGS = "h1, h2, h3, h4";
/** Those that stood there when the focus came to where it is. */
let knownHeadings: ReadonlySet<Element> = new Set();

/** Had the focus last, unless the user left it for nothing in particular. */
let held: Element | null = null;
let headingWanted = false;
/** Where to go when nothing near by can take the focus. */
let orElse: (() => void) | undefined;
/** The last press was of a key, so that a field brings up no phone's keyboard. */
let isTyping = false;
/** A key that is still held down wasn't meant for the control which has the focus now. */
let wasMoved = false;
let frame = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Whoever works by keys or listens to the page stays where they are: when the focused control goes or is disabled, the
 * focus moves to the next row, or to the heading of what is new, or to the nearest one. Returns the function that ends this.
 */
export function keepPlaces(): () => void {
  const stop = new AbortController();
  const options = { capture: true, signal: stop.signal };
  document.addEventListener("focusin", ({ target }) => target instanceof Element && remember(target), options);
  document.addEventListener("focusout", () => setTimeout(forgetWhatWasLeft), options);
  document.addEventListener("keydown", noteKey, options);
  document.addEventListener("pointerdown", notePress, options);
  const observer = new MutationObserver(lookSoon);
  observer.observe(document.body, {
    childList: true,
    subtree: true,
    attributeFilter: ["disabled", "hidden", "inert"],
  });
  return () => {
    stop.abort();
    observer.disconnect();
    held = null;
    headingWanted = false;
  };
}

/** Another screen was chosen: reading goes on at its heading, as soon as there is one. */
export function goToHeading(): void {
  headingWanted = true;
  lookSoon();
}

/** Gives the focus back. Where it can't, it finds a place near by, or else calls `otherwise`. */
export function returnFocus(target: Element | null, otherwise?: () => void): void {
  // What was open on a screen closes when that is chosen anew.
  if (headingWanted || !(target instanceof HTMLElement) || target === document.body) {
    otherwise?.();
    return;
  }
  target.focus({ preventScroll: true });
  if (document.activeElement === target) return;
  held = target;
  orElse = otherwise;
  lookSoon();
}

function noteKey(event: KeyboardEvent): void {
  isTyping = true;
  if (!event.repeat) wasMoved = false;
  else if (wasMoved) event.preventDefault();
}

function notePress(): void {
  isTyping = false;
}

function remember(element: Element): void {
  held = element;
  orElse = undefined;
  headingWanted = false;
  const levels: Level[] = [];
  for (let at = element; at.parentElement; at = at.parentElement) {
    levels.push({ parent: at.parentElement, next: at.nextElementSibling, previous: at.previousElementSibling });
  }
  levelsOf.set(element, levels);
  knownHeadings = new Set(document.querySelectorAll(HEADINGS));
}

function forgetWhatWasLeft(): void {
  if (held && document.activeElement === document.body && isInReach(held)) held = null;
}

/** After the drawing of the latest change: a component that knows a better place has taken the focus by then. */
function lookSoon(): void {
  cancelAnimationFrame(frame);
  clearTimeout(timer);
  if (!(held || headingWanted)) return;
  frame = requestAnimationFrame(() => {
    timer = setTimeout(look);
  });
}

function look(): void {
  if (headingWanted) {
    focusHeading(findHeading(document.body));
    return;
  }
  const focused = document.activeElement;
  const isLost = !focused || focused === document.body || focused.matches(":disabled");
  if (!held || !isLost || isInReach(held)) return;
  const levels = levelsOf.get(held) ?? [];
  const news = findHeading(document.body, (heading) => !knownHeadings.has(heading));
  const control =
    findDrawnAnew(held, levels[0]) ?? findNextRow(held, levels) ?? (isTyping && !news && findFieldBeside(levels));
  if (control) {
    control.focus({ preventScroll: true });
    wasMoved = true;
    return;
  }
  const nearest = () => levels.reduce<HTMLElement | null>((found, { parent }) => found ?? findHeading(parent), null);
  if (orElse) orElse();
  else focusHeading(news ?? nearest());
}

/** What a press too many can't harm: it ticks or opens. */
const HARMLESS =
  'input[type="checkbox"], a[href], button:not(:disabled, .pv-action-button, .pv-icon-button, [type="submit"])';
const FIELD = 'input:not([type="checkbox"], [type="file"], [type="radio"], [type="search"]), textarea';

/** The same control in another shape, as a switch may have for "on": it stands where the lost one stood. */
function findDrawnAnew(lost: Element, place: Level | undefined): HTMLElement | null {
  if (lost.isConnected || !place?.parent.isConnected) return null;
  const { parent, previous, next } = place;
  const there = previous ? previous.nextElementSibling : parent.firstElementChild;
  const isNew = there instanceof HTMLElement && there !== next && there.nextElementSibling === next;
  if (!isNew || there.tagName !== lost.tagName || !isInReach(there)) return null;
  const isSame = there.textContent === lost.textContent || (there.ariaPressed !== null && lost.ariaPressed !== null);
  return isSame ? there : null;
}

/** In the next row, else in the one before. Who works by keys also goes on in a field. */
function findNextRow(lost: Element, levels: readonly Level[]): HTMLElement | null {
  let row = lost;
  for (const { parent, next, previous } of levels) {
    if (row.isConnected) return null;
    for (const beside of [next, previous]) {
      if (row === lost || !beside || !isInReach(beside) || beside.className !== row.className) continue;
      const control = findControls(beside, HARMLESS)[0] ?? (isTyping && findField(beside, beside === next));
      if (control) return control;
    }
    row = parent;
  }
  return null;
}

const findControls = (area: Element, controls: string) =>
  [...area.querySelectorAll<HTMLElement>(controls)].filter(isInReach);

const findField = (area: Element, isFirst: boolean): HTMLElement | undefined =>
  findControls(area, FIELD).at(isFirst ? 0 : -1);

/** Beside what is gone: the field that the last row of a list was typed in, or the first one of a form's next step. */
function findFieldBeside(levels: readonly Level[]): HTMLElement | undefined {
  const { parent, previous, next } = levels.find((level) => level.parent.isConnected) ?? {};
  for (const beside of [previous, next]) {
    if (!(beside instanceof HTMLElement) || !isInReach(beside)) continue;
    const field = beside.matches(FIELD) ? beside : findField(beside, beside === next);
    if (field) return field;
  }
  return parent instanceof HTMLFormElement ? findField(parent, true) : undefined;
}

function findHeading(area: Element, isWanted = (_heading: Element) => true): HTMLElement | null {
  if (!area.isConnected) return null;
  return [...area.querySelectorAll<HTMLElement>(HEADINGS)].find((one) => isWanted(one) && isInReach(one)) ?? null;
}

function focusHeading(heading: HTMLElement | null): void {
  if (!heading) return;
  if (!heading.hasAttribute("tabindex")) {
    heading.tabIndex = -1;
    heading.addEventListener("blur", () => heading.removeAttribute("tabindex"), { once: true });
  }
  heading.focus({ preventScroll: true });
}

function isInReach(element: Element): boolean {
  return (
    element.isConnected &&
    !element.matches(":disabled") &&
    !element.closest('[inert], [aria-hidden="true"]') &&
    element.checkVisibility({ visibilityProperty: true })
  );
}
