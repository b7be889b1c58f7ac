import { TextField } from "../../shell/ui";

type DateRangeFieldsProps = {
  labels: readonly [string, string];
  start: string;
  end: string;
  onChange: (change: { startDate?: string; endDate?: string }) => void;
  children?: React.ReactNode;
};

/** The first and the last day. A later first day takes the last one along. */
export function DateRangeFields({ labels, start, end, onChange, children }: DateRangeFieldsProps) {
  return (
    <div className="pv-field-pairs">
      <TextField
        label={labels[0]}
        type="date"
        value={start}
        onChange={(startDate) =>
          onChange({ startDate, ...((end === "" || end < startDate) && { endDate: startDate }) })
        }
      />
      <TextField
        label={labels[1]}
        type="date"
        min={start || undefined}
        value={end}
        onChange={(endDate) => onChange({ endDate })}
      />
      {children}
    </div>
  );
}
