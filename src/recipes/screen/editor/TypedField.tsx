import { type ComponentProps, useEffect, useEffectEvent, useRef, useState } from "react";
import { flushSync } from "react-dom";

type TypedFieldProps = Omit<ComponentProps<"input">, "value" | "onChange"> & {
  label: string;
  value: string;
  /** How long a text can be read beside the other fields. Without it, only what is being typed is ever longer. */
  room?: number;
  onChange: (text: string) => void;
};

/** What an amount's field has room for. */
const LONGEST_AMOUNT = 6;

/**
 * A field that shows what was typed for as long as it is typed in, also where its owner understands it otherwise: "1 "
 * is 1, and yet the "1/2" may follow. A letter shows at once, and its owner hears of it right after: looking for the food
 * that is meant takes longer.
 */
export function TypedField({ label, value, room, onChange, ...input }: TypedFieldProps) {
  const [typed, setTyped] = useState<string>();
  const field = useRef<HTMLInputElement>(null);
  const isTold = useRef(true);
  const tell = useEffectEvent(() => {
    if (isTold.current || typed === undefined || !field.current) return;
    isTold.current = true;
    redrawAround(field.current, () => onChange(typed));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each letter has its turn
  useEffect(() => {
    if (isTold.current) return;
    const timer = setTimeout(() => tell());
    const stop = new AbortController();
    // Whoever saves at once saves what was typed.
    for (const action of ["keydown", "pointerdown", "click", "submit", "focusout"]) {
      const hear = (event: Event) => !isLetter(event) && tell();
      document.addEventListener(action, hear, { capture: true, signal: stop.signal });
    }
    return () => {
      clearTimeout(timer);
      stop.abort();
    };
  }, [typed]);
  const shown = typed ?? (room ? value : "");
  return (
    <label
      className={`pv-field pv-typed-${input.name}`}
      data-long={shown.length > (room ?? LONGEST_AMOUNT) ? "" : undefined}
    >
      <span>{label}</span>
      <input
        {...input}
        ref={field}
        className="pv-input"
        autoComplete="off"
        value={typed ?? value}
        onBlur={() => afterPress(() => setTyped(undefined))}
        onKeyDown={(event) => {
          // Enter ends what was typed: "6 cloves" stand in their fields now, and this one is free for their food.
          if (event.key === "Enter" && !event.nativeEvent.isComposing) setTyped(undefined);
          input.onKeyDown?.(event);
        }}
        onChange={({ target }) => {
          isTold.current = false;
          setTyped(target.value);
        }}
      />
    </label>
  );
}

/** What takes the focus may be a button that moves as soon as this field is shorter. It stays in place for its press. */
function afterPress(act: () => void): void {
  const isHeld = document.querySelector(":active") !== null;
  if (isHeld) document.addEventListener("mouseup", () => setTimeout(act), { once: true });
  else setTimeout(act);
}

const isLetter = (event: Event) => event instanceof KeyboardEvent && event.key.length === 1;

/** Room for the first suggestions. */
const ROOM_BELOW = 190;

/** Redraws the form while the field in use keeps its place, or moves up to show what is suggested for it. */
function redrawAround(field: HTMLElement, redraw: () => void): void {
  const before = field.getBoundingClientRect();
  flushSync(redraw);
  const body = field.closest(".pv-dialog-body");
  if (!body) return;
  const moved = field.getBoundingClientRect().top - before.top;
  const frame = body.getBoundingClientRect();
  const hasSuggestions = field.closest("[data-review]") !== null;
  const room = Math.min(ROOM_BELOW, before.top - frame.top + frame.bottom - before.bottom);
  body.scrollTop += moved + (hasSuggestions ? Math.max(0, room - (frame.bottom - before.bottom)) : 0);
}
