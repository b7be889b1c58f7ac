import type { SyntheticEvent } from "react";

/** What the fields held when they were entered, until their first press. */
const entered = new WeakMap<HTMLInputElement, string>();

type FieldEvent = SyntheticEvent<HTMLInputElement>;

function select(field: HTMLInputElement): void {
  if (!field.readOnly && !field.disabled) field.select();
}

/**
 * For every field that holds a number: entering it selects its content, so that what is typed replaces it. A browser places
 * the cursor after the focus came, so the press that came with it selects once more. The next one places the cursor.
 */
export const selectedOnEntry = {
  onFocus: ({ currentTarget: field }: FieldEvent) => {
    entered.set(field, field.value);
    select(field);
  },
  onClick: ({ currentTarget: field }: FieldEvent) => {
    const isFirst = entered.get(field) === field.value;
    entered.delete(field);
    // Some of it may have been marked with the mouse.
    if (isFirst && field.selectionStart === field.selectionEnd) select(field);
  },
};
