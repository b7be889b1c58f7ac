import { SYNC_DURATION_UNIT_SECONDS, type SyncDurationValue } from "../../../device/syncDuration";
import { NumberInput } from "../../../shell/ui";

type SyncDurationFieldsProps = {
  label: string;
  value: SyncDurationValue;
  onChange: (value: SyncDurationValue) => void;
  minimumSeconds: number;
  maximumSeconds?: number;
};

const UNITS = [
  ["seconds", "Seconds"],
  ["minutes", "Minutes"],
  ["hours", "Hours"],
] as const;

/** A whole number and its unit. Another unit leaves the number as it was typed. */
export function SyncDurationFields({
  label,
  value,
  onChange,
  minimumSeconds,
  maximumSeconds,
}: SyncDurationFieldsProps) {
  const unitSeconds = SYNC_DURATION_UNIT_SECONDS[value.unit];
  return (
    <div className="pv-field-pairs pv-sync-duration-fields">
      <label className="pv-field">
        <span>{label}</span>
        <NumberInput
          className="pv-input"
          value={value.amount}
          min={Math.ceil(minimumSeconds / unitSeconds)}
          max={maximumSeconds && Math.floor(maximumSeconds / unitSeconds)}
          step={1}
          required
          inputMode="numeric"
          onChange={(amount) => onChange({ ...value, amount })}
        />
      </label>
      <span className="pv-select">
        <select
          className="pv-input"
          aria-label={`${label} unit`}
          value={value.unit}
          onChange={(event) => onChange({ ...value, unit: UNITS[event.target.selectedIndex]![0] })}
        >
          {UNITS.map(([unit, name]) => (
            <option key={unit} value={unit}>
              {name}
            </option>
          ))}
        </select>
      </span>
    </div>
  );
}
