import type { ComponentProps, ReactNode } from "react";
import { joinClasses } from "./classes";
import { NumberInput } from "./NumberInput";

type FormSectionProps = { title?: string; action?: ReactNode; className?: string; children: ReactNode };

/** A part of a long form. */
export function FormSection({ title, action, className, children }: FormSectionProps) {
  return (
    <section className={joinClasses("pv-editor-block", className)}>
      {title && (
        <div className="pv-section-header">
          <h3>{title}</h3>
          {action}
        </div>
      )}
      {children}
    </section>
  );
}

type TextFieldProps = Omit<ComponentProps<"input">, "onChange"> & {
  label: string;
  onChange: (text: string) => void;
};

/** What belongs to the field, such as what is wrong with it, stands below it. */
export function TextField({ label, onChange, children, ...input }: TextFieldProps) {
  return (
    <label className="pv-field">
      <span>{label}</span>
      <input {...input} className="pv-input" onChange={(event) => onChange(event.target.value)} />
      {children}
    </label>
  );
}

type TextAreaFieldProps = Omit<ComponentProps<"textarea">, "onChange"> & {
  label: string;
  onChange: (text: string) => void;
};

export function TextAreaField({ label, onChange, ...input }: TextAreaFieldProps) {
  return (
    <label className="pv-field">
      <span>{label}</span>
      <textarea {...input} className="pv-input" onChange={(event) => onChange(event.target.value)} />
    </label>
  );
}

type SelectFieldProps<Value extends string> = Omit<ComponentProps<"select">, "onChange" | "value"> & {
  label: string;
  value: Value;
  options: readonly (readonly [value: Value, label: string])[];
  isDisabled?: (value: Value) => boolean;
  onChange: (value: Value) => void;
};

export function SelectField<Value extends string>({
  label,
  options,
  isDisabled,
  onChange,
  ...select
}: SelectFieldProps<Value>) {
  return (
    <label className="pv-field">
      <span>{label}</span>
      <span className="pv-select">
        <select
          {...select}
          className="pv-input"
          onChange={(event) => onChange(options[event.target.selectedIndex]![0])}
        >
          {options.map(([value, name]) => (
            <option key={value} value={value} disabled={isDisabled?.(value)}>
              {name}
            </option>
          ))}
        </select>
      </span>
    </label>
  );
}

type AmountFieldProps = Omit<ComponentProps<typeof NumberInput>, "onChange"> & {
  label: string;
  unit?: string;
  onChange?: (amount: number) => void;
};

/** A field for an amount. What is no number counts as nothing. */
export function AmountField({ label, unit, onChange, ...input }: AmountFieldProps) {
  return (
    <label className="pv-field">
      <span>{label}</span>
      <span className="pv-amount" data-unit={unit}>
        <NumberInput
          min={0}
          step="any"
          inputMode="decimal"
          aria-description={unit && `Locked pantry unit ${unit}`}
          {...input}
          className="pv-input"
          onChange={(number) => onChange?.(Math.max(0, Number(number) || 0))}
        />
      </span>
    </label>
  );
}

type TickFieldProps = { label: string; checked: boolean; disabled?: boolean; onChange: (checked: boolean) => void };

export function TickField({ label, checked, disabled, onChange }: TickFieldProps) {
  return (
    <label className="pv-tick-field">
      <input
        type="checkbox"
        className="pv-check"
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
      />
      <span>{label}</span>
    </label>
  );
}
