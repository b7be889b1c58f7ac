import { type RefObject, useEffect, useEffectEvent } from "react";
import type { CopiedText, PastePlace } from "./pastedText";

type Field = HTMLInputElement | HTMLTextAreaElement;

/** What each field held when it was last heard of. */
const lastTexts = new WeakMap<Field, string>();

/** A page that a phone's keyboard has put into a field of one line is at least this long. */
const SHORTEST_PAGE = 120;

/**
 * Hands over what is pasted into a form, before it becomes the text of one field. Keyboards of phones paste without a
 * "paste", and some only change the field's value: then it gets back what it had.
 */
export function usePasting(
  form: RefObject<HTMLElement | null>,
  onPaste: (copied: CopiedText, place: PastePlace) => Promise<boolean>,
) {
  const take = useEffectEvent(async (field: Field, text: string, markup?: string) => {
    const isTaken = await onPaste({ text, markup }, placeOf(field));
    if (!isTaken) insert(field, text);
  });

  useEffect(() => {
    const element = form.current;
    if (!element) return;
    const remember = ({ target }: Event) => {
      if (isField(target)) lastTexts.set(target, target.value);
    };
    const intercept = (event: ClipboardEvent | InputEvent) => {
      const { target } = event;
      const copied = "clipboardData" in event ? event.clipboardData : undefined;
      const text = copied ? copied.getData("text/plain") : (event as InputEvent).data;
      if (!isField(target) || !text || !hasSeveralLines(text)) return;
      event.preventDefault();
      event.stopPropagation();
      void take(target, text, copied?.getData("text/html"));
    };
    const notice = (event: Event) => {
      const { target } = event;
      if (!isField(target)) return;
      const before = lastTexts.get(target) ?? "";
      const text = findInserted(before, target.value);
      lastTexts.set(target, target.value);
      const isPage = hasSeveralLines(text) || (target instanceof HTMLInputElement && text.length >= SHORTEST_PAGE);
      if (!isPage || /^history/.test((event as InputEvent).inputType)) return;
      event.stopPropagation();
      target.value = before;
      lastTexts.set(target, before);
      void take(target, text);
    };
    element.addEventListener("focusin", remember);
    element.addEventListener("paste", intercept, true);
    element.addEventListener("beforeinput", intercept, true);
    element.addEventListener("input", notice, true);
    return () => {
      element.removeEventListener("focusin", remember);
      element.removeEventListener("paste", intercept, true);
      element.removeEventListener("beforeinput", intercept, true);
      element.removeEventListener("input", notice, true);
    };
  }, [form]);
}

function isField(target: EventTarget | null): target is Field {
  return target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && target.type === "text");
}

const hasSeveralLines = (text: string) => /\S[^\n]*\n\s*\S/.test(text);

/** What stands in a text that wasn't there before. */
function findInserted(before: string, after: string): string {
  let start = 0;
  while (start < before.length && before[start] === after[start]) start += 1;
  let end = 0;
  while (end < before.length - start && before.at(-1 - end) === after.at(-1 - end)) end += 1;
  return after.slice(start, after.length - end);
}

function placeOf(field: Field): PastePlace {
  const isRow = ["quantity", "unit", "ingredient"].includes(field.name);
  const row = field.closest("li");
  const index = row ? [...row.parentElement!.children].indexOf(row) : -1;
  return { field: isRow ? "ingredient" : field.name === "step" ? "step" : "other", index };
}

/** As the browser would have done it. */
function insert(field: Field, text: string): void {
  const { selectionStart, selectionEnd, value } = field;
  const typed = field instanceof HTMLInputElement ? text.replace(/\s*\n\s*/g, " ") : text;
  field.setRangeText(typed, selectionStart ?? value.length, selectionEnd ?? value.length, "end");
  lastTexts.set(field, field.value);
  field.dispatchEvent(new InputEvent("input", { bubbles: true }));
}
