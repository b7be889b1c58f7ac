import { X } from "lucide-react";
import { type SyntheticEvent, useLayoutEffect, useRef } from "react";
import { IconButton } from "../../shell/ui";
import { type DateEntry, NO_DATE } from "../packageDateGroups";

type DateFieldProps = {
  label: string;
  accessibleName: string;
  clearLabel: string;
  date: DateEntry;
  onChange: (date: DateEntry) => void;
};

export function DateField({ label, accessibleName, clearLabel, date, onChange }: DateFieldProps) {
  const input = useRef<HTMLInputElement>(null);
  const isFilled = date.text !== "" || date.isUnreadable;

  // Half a date has no value that React could take away.
  useLayoutEffect(() => {
    if (!isFilled && input.current) input.current.value = "";
  }, [isFilled]);

  /** Half a date changes no value either, so it is looked for wherever a key or the pointer may have left one. */
  const read = ({ currentTarget: { value, validity } }: SyntheticEvent<HTMLInputElement>) => {
    const next = { text: value, isUnreadable: validity.badInput };
    if (next.text !== date.text || next.isUnreadable !== date.isUnreadable) onChange(next);
  };

  return (
    <div className="pv-field">
      <span>{label}</span>
      <span className="pv-field-with-button">
        <input
          ref={input}
          type="date"
          className="pv-input"
          aria-label={accessibleName}
          aria-invalid={date.isUnreadable || undefined}
          min="2000-01-01"
          max="2200-12-31"
          value={date.text}
          onChange={read}
          onBlur={read}
        />
        {isFilled && (
          <IconButton
            aria-label={clearLabel}
            title={clearLabel}
            onClick={() => {
              onChange(NO_DATE);
              input.current?.focus();
            }}
          >
            <X />
          </IconButton>
        )}
      </span>
    </div>
  );
}
