import { type ComponentProps, type ReactNode, useEffect, useEffectEvent, useRef, useState } from "react";
import { parseTypedAmount } from "../../base/numbers";
import { NumberInput } from "../../shell/ui";

type SettingRowProps = {
  id: string;
  label: string;
  description?: string;
  /** A press on the texts works like one on this control. */
  controlId?: string;
  children?: ReactNode;
};

/** One line of settings: what it is about, then its value or control. */
export function SettingRow({ id, label, description, controlId, children }: SettingRowProps) {
  const texts = (
    <>
      <strong>{label}</strong>
      {description && <small>{description}</small>}
    </>
  );
  return (
    <div className="pv-row pv-setting-row" data-setting-id={id} tabIndex={-1}>
      {controlId ? (
        <label className="pv-row-text" htmlFor={controlId}>
          {texts}
        </label>
      ) : (
        <div className="pv-row-text">{texts}</div>
      )}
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

/** A text that is saved when the field is left. What was refused gives way to what is saved. */
export function SettingText({ label, saved, onSave, ...input }: SettingTextProps) {
  const [typed, setTyped] = useState<string | null>(null);
  const typing = useSavingWhenLeft(async (text) => {
    if (text !== saved) await onSave(text);
    setTyped((latest) => (latest === text ? null : latest));
  });
  return (
    <input
      {...input}
      {...typing}
      className="pv-input"
      aria-label={label}
      value={typed ?? saved}
      onChange={(event) => setTyped(event.target.value)}
    />
  );
}

type SettingNumberProps = {
  label: string;
  saved: number;
  min: number;
  max: number;
  /** Receives any number that can be typed. An emptied field gives the saved one. */
  onSave: (value: number) => unknown;
};

/** A number that is saved when the field is left. */
export function SettingNumber({ label, saved, onSave, ...input }: SettingNumberProps) {
  const typing = useSavingWhenLeft((text) => {
    const number = parseTypedAmount(text);
    return Number.isNaN(number) ? undefined : onSave(text.trim() === "" ? saved : number);
  });
  return (
    <NumberInput
      {...input}
      {...typing}
      step={1}
      inputMode="numeric"
      className="pv-input pv-number-input"
      aria-label={label}
      value={saved}
    />
  );
}

/** Also leaving the screen is leaving the field: what was typed must not be lost by the browser's Back. */
function useSavingWhenLeft(save: (text: string) => unknown) {
  const typed = useRef<string | null>(null);
  const saved = useRef<unknown>(undefined);
  const saveTyped = () => {
    const text = typed.current;
    typed.current = null;
    if (text !== null) saved.current = save(text);
  };
  const leave = useEffectEvent(saveTyped);
  useEffect(() => () => leave(), []);
  return {
    onInput: (event) => {
      typed.current = event.currentTarget.value;
    },
    onBlur: saveTyped,
    onKeyDown: async ({ key, currentTarget: field }) => {
      if (key !== "Enter") return;
      field.blur();
      // That also puts a phone's keyboard away. Who has a keyboard of their own goes on from here, once the value is shown.
      if (matchMedia("(pointer: coarse)").matches) return;
      await saved.current;
      requestAnimationFrame(() => document.activeElement === document.body && field.focus({ preventScroll: true }));
    },
  } satisfies ComponentProps<"input">;
}
