import type { RecipeTiming } from "../../../parsing/parsedRecords";
import { NumberInput } from "../../../shell/ui";

type TimeFieldsProps = {
  labels: Readonly<Record<"prepMinutes" | "cookMinutes" | "totalMinutes", string>>;
  timing: Partial<RecipeTiming> | undefined;
  /** Without minutes, the field has no time. */
  onChange: (field: keyof RecipeTiming, minutes: number) => void;
};

/** How long a recipe takes, in minutes. */
export function TimeFields({ labels, timing, onChange }: TimeFieldsProps) {
  return (["prepMinutes", "cookMinutes", "totalMinutes"] as const).map((field) => (
    <label key={field} className="pv-field">
      <span>{labels[field]}</span>
      <NumberInput
        className="pv-input"
        min={1}
        inputMode="numeric"
        value={timing?.[field] ?? ""}
        onChange={(minutes) => onChange(field, Number(minutes))}
        // The input says nothing of an empty field while it is typed in.
        onBlur={({ target }) => target.value === "" && timing?.[field] && onChange(field, 0)}
      />
    </label>
  ));
}
