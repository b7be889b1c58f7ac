import { type ReactNode, useState } from "react";

type SettingRowProps = { id: string; label: string; description?: string; children?: ReactNode };

/** One line of settings: what it is about, then its value or control. */
export function SettingRow({ id, label, description, children }: SettingRowProps) {
  return (
    <div className="pv-row pv-setting-row" data-setting-id={id}>
      <div className="pv-row-text">
        <strong>{label}</strong>
        {description && <small>{description}</small>}
      </div>
      {children}
    </div>
  );
}

type SettingSelectProps<Value extends string> = {
  label: string;
  value: Value;
  options: readonly (readonly [value: Value, label: string])[];
  disabled?: boolean;
  onChange: (value: Value) => void;
};

export function SettingSelect<Value extends string>({
  label,
  value,
  options,
  disabled,
  onChange,
}: SettingSelectProps<Value>) {
  return (
    <span className="pv-select">
      <select
        className="pv-input"
        aria-label={label}
        value={value}
        disabled={disabled}
        onChange={(event) => onChange(options[event.target.selectedIndex]![0])}
      >
        {options.map(([option, name]) => (
          <option key={option} value={option}>
            {name}
          </option>
        ))}
      </select>
    </span>
  );
}

type SettingTextProps = {
  label: string;
  saved: string;
  placeholder?: string;
  maxLength: number;
  type?: "text" | "url";
  disabled?: boolean;
  onSave: (text: string) => unknown;
};

/** A text that is saved when the field is left. */
export function SettingText({ label, saved, onSave, ...input }: SettingTextProps) {
  const [saves, setSaves] = useState(0);
  return (
    <input
      {...input}
      // Another window may have changed what is saved, and what was refused gives way to it.
      key={`${saves} ${saved}`}
      className="pv-input"
      aria-label={label}
      defaultValue={saved}
      onBlur={async (event) => {
        if (event.target.value === saved) return;
        await onSave(event.target.value);
        setSaves(saves + 1);
      }}
      onKeyDown={(event) => {
        if (event.key === "Enter") event.currentTarget.blur();
      }}
    />
  );
}
