import { type ComponentPropsWithRef, type KeyboardEvent, useState } from "react";
import { describeUnreadableNumber, parseTypedAmount, roundTo } from "../../base/numbers";

type NumberInputProps = Omit<ComponentPropsWithRef<"input">, "onChange" | "type"> & {
  /** Select the whole text when the field is entered, so that typing replaces it. */
  selectOnFocus?: boolean;
  /** Receives the number as plain text: "1.5" for "1,5", too. A field without a value also tells of "" and "NaN". */
  onChange?: (number: string) => void;
};

/**
 * A number field that never fights the user's typing: while it has the focus it shows what was typed, and its
 * owner's value again once it is left. Clearing it reports nothing, so the owner keeps the last value. What is no number
 * stays where it was typed, and dialogs save nothing past it. It is a text field, since the browsers' own number fields
 * drop a comma, depending on their language.
 */
export function NumberInput({
  value,
  defaultValue,
  min,
  max,
  step,
  onChange,
  onFocus,
  onBlur,
  onClick,
  onKeyDown,
  selectOnFocus = true,
  ...input
}: NumberInputProps) {
  const isControlled = value !== undefined;
  const [typed, setTyped] = useState(() => String(value ?? defaultValue ?? ""));
  const [isInUse, setInUse] = useState(false);
  const isTyped = isInUse || !isControlled || Number.isNaN(parseTypedAmount(typed));
  const shown = isTyped ? typed : String(value);
  const number = parseTypedAmount(shown);
  const problem = Number.isNaN(number) ? describeUnreadableNumber(shown) : undefined;

  const selectText = (field: HTMLInputElement) => {
    if (selectOnFocus && !field.readOnly && !field.disabled) field.select();
  };

  const type = (text: string) => {
    setTyped(text);
    const next = text.trim() === "" ? "" : String(parseTypedAmount(text));
    if (!isControlled || (next !== "" && next !== "NaN")) onChange?.(next);
  };

  const stepBy = (event: KeyboardEvent<HTMLInputElement>) => {
    const direction = { ArrowUp: 1, ArrowDown: -1 }[event.key];
    if (!direction || event.currentTarget.readOnly || problem) return;
    event.preventDefault();
    const next = roundTo(number + direction * (Number(step) || 1), 6);
    type(String(Math.min(Number(max ?? Number.POSITIVE_INFINITY), Math.max(Number(min ?? 0), next))));
  };

  return (
    <>
      <input
        inputMode="decimal"
        autoComplete="off"
        {...input}
        type="text"
        role="spinbutton"
        aria-valuenow={shown.trim() === "" || problem ? undefined : number}
        aria-valuemin={min === undefined ? undefined : Number(min)}
        aria-valuemax={max === undefined ? undefined : Number(max)}
        aria-invalid={problem ? true : input["aria-invalid"]}
        data-unreadable={problem}
        value={shown}
        onFocus={(event) => {
          setInUse(true);
          if (!isTyped) setTyped(String(value));
          onFocus?.(event);
          selectText(event.currentTarget);
        }}
        onClick={(event) => {
          onClick?.(event);
          selectText(event.currentTarget);
        }}
        onChange={(event) => type(event.target.value)}
        onKeyDown={(event) => {
          onKeyDown?.(event);
          if (!event.defaultPrevented) stepBy(event);
        }}
        onBlur={(event) => {
          setInUse(false);
          onBlur?.(event);
        }}
      />
      {problem && !isInUse && (
        <small className="pv-field-error" role="alert">
          {problem}
        </small>
      )}
    </>
  );
}
