import { type ComponentPropsWithRef, useState } from "react";

type NumberInputProps = ComponentPropsWithRef<"input"> & {
  /** Select the whole text when the field is entered, so that typing replaces it. */
  selectOnFocus?: boolean;
};

/**
 * A number field that never fights the user's typing: while it has the focus it shows what was typed, and its
 * owner's value again once it is left. Clearing it reports nothing, so the owner keeps the last value.
 */
export function NumberInput({
  value,
  defaultValue,
  onChange,
  onFocus,
  onBlur,
  onClick,
  onWheel,
  selectOnFocus = true,
  type = "number",
  ...input
}: NumberInputProps) {
  const controlled = value !== undefined;
  const [typed, setTyped] = useState(() => String(value ?? defaultValue ?? ""));
  const [editing, setEditing] = useState(false);

  const selectText = (field: HTMLInputElement) => {
    if (selectOnFocus && !field.readOnly && !field.disabled) field.select();
  };

  return (
    <input
      {...input}
      type={type}
      value={controlled && !editing ? String(value) : typed}
      onFocus={(event) => {
        setEditing(true);
        if (controlled) setTyped(String(value));
        onFocus?.(event);
        selectText(event.currentTarget);
      }}
      onClick={(event) => {
        onClick?.(event);
        selectText(event.currentTarget);
      }}
      onChange={(event) => {
        setTyped(event.target.value);
        if (!controlled || event.target.value !== "") onChange?.(event);
      }}
      onBlur={(event) => {
        setEditing(false);
        // Text that makes no number, such as "-", reads as empty and would stay in an empty field.
        if (controlled && event.currentTarget.validity.badInput) event.currentTarget.value = "";
        onBlur?.(event);
      }}
      onWheel={(event) => {
        // A number field in use would take the turn of the wheel as a change, where the user only scrolls on.
        event.currentTarget.blur();
        onWheel?.(event);
      }}
    />
  );
}
