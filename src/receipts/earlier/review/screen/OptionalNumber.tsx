import { type ComponentProps, useState } from "react";
import { NumberInput } from "../../../../shell/ui";

type OptionalNumberProps = Omit<ComponentProps<typeof NumberInput>, "value" | "defaultValue" | "onChange"> & {
  value: number | undefined;
  /** How it stands there until somebody types. */
  write?: (value: number) => string;
  onChange: (value: number | undefined) => void;
};

/** A number that may be missing: an emptied field has none. A value that comes from elsewhere is shown at once. */
export function OptionalNumber({ value, write = String, onChange, ...input }: OptionalNumberProps) {
  const [told, setTold] = useState(value);
  const [turn, setTurn] = useState(0);
  if (value !== told) {
    setTold(value);
    setTurn(turn + 1);
  }
  return (
    <NumberInput
      {...input}
      key={turn}
      className="pv-input"
      selectOnFocus={false}
      defaultValue={value === undefined ? "" : write(value)}
      onChange={(text) => {
        const number = text === "" || text === "NaN" ? undefined : Number(text);
        setTold(number);
        onChange(number);
      }}
    />
  );
}

type OptionalNumberFieldProps = OptionalNumberProps & { label: string };

export function OptionalNumberField({ label, ...input }: OptionalNumberFieldProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control lies in the component
    <label className="pv-field">
      <span>{label}</span>
      <OptionalNumber {...input} />
    </label>
  );
}
