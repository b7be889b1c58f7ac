import { Check } from "lucide-react";
import type { ReactNode } from "react";
import { SecondaryButton } from "../../shell/ui";

/** What one source has for a field. */
export interface ComparedEntry {
  readonly text: string;
  readonly source: string;
  /** Names the button that takes the value. Without it there is none. */
  readonly useLabel?: string | undefined;
}

type ComparedFieldProps = {
  label: ReactNode;
  /** What the form has, or had at first. */
  own: ComparedEntry;
  others: readonly ComparedEntry[];
  /** Which entry was taken: 0 is the form's own. */
  used: number | undefined;
  disabled?: boolean;
  onUse: (at: number) => void;
};

/** One field as several sources have it, each to be taken by itself. */
export function ComparedField({ label, own, others, used, disabled, onUse }: ComparedFieldProps) {
  return (
    <section className="pv-compare">
      <h5>{label}</h5>
      <ul>
        {[own, ...others].map(({ text, source, useLabel }, at) => (
          <li key={at} className={at === 0 ? "pv-compare-now" : undefined}>
            <span>{text}</span>
            <small>{source}</small>
            {useLabel && (
              <SecondaryButton
                className="pv-compact"
                aria-label={useLabel}
                aria-pressed={used === at}
                disabled={disabled}
                onClick={() => onUse(at)}
              >
                {used === at && <Check />}
                {used === at ? "Using" : "Use"}
              </SecondaryButton>
            )}
          </li>
        ))}
      </ul>
    </section>
  );
}
