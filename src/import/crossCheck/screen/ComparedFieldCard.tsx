import { Check } from "lucide-react";
import { memo, type ReactNode } from "react";
import { AvailabilityChip, type ChipTone, joinClasses, SecondaryButton } from "../../../shell/ui";
import type { ComparedChoice, ComparedField } from "../comparedFields";

export type UseChoice = (field: ComparedField, choice: ComparedChoice, message: string) => void;

const TONES = {
  agreed: "success",
  disputed: "warning",
  "insufficient-evidence": "neutral",
} as const satisfies Record<ComparedField["status"], ChipTone>;

type ComparedFieldCardProps = {
  field: ComparedField;
  /** What the recipe has now, where an empty answer would clear it. */
  current: string | number | null;
  usedKey: string | undefined;
  onUse: UseChoice;
};

/** One field: the original first, then what readers found, each to be taken by itself. */
export const ComparedFieldCard = memo(function ComparedFieldCard(props: ComparedFieldCardProps) {
  const { field, current, usedKey, onUse } = props;
  const { label, summary, detail, status, original, options } = field;
  return (
    <li className="pv-compared">
      <div className="pv-cluster">
        <h4>{label}</h4>
        <AvailabilityChip label={summary} tone={TONES[status]} />
      </div>
      <p className="pv-card-subtitle">{detail}</p>
      <div className="pv-compared-values">
        {original && (
          <Value
            isOriginal
            caption="Original import"
            text={original.text}
            useLabel={`Use original ${label}`}
            isUsed={usedKey === original.key}
            onUse={() => onUse(field, original, `${label} now uses the original imported value.`)}
          />
        )}
        <div className="pv-compared-options">
          {options.map((option) => (
            <Value
              key={option.key}
              caption={option.rank ? `AI result · ${option.rank}` : "AI result"}
              text={option.text}
              useLabel={`Use AI ${label} ${option.rank}`.trim()}
              isUsed={usedKey === option.key}
              onUse={() => onUse(field, option, `${label} now uses the selected AI value.`)}
            >
              <small className="pv-body-muted">{option.votes}</small>
              {option.isEmpty && current !== null && (
                <small>The imported value is {current}. Using this empty AI answer would clear it.</small>
              )}
            </Value>
          ))}
          {options.length === 0 && <p className="pv-body-muted">No model supplied a usable value.</p>}
        </div>
      </div>
    </li>
  );
});

type ValueProps = {
  isOriginal?: boolean;
  caption: string;
  text: string;
  useLabel: string;
  isUsed: boolean;
  onUse: () => void;
  children?: ReactNode;
};

function Value({ isOriginal, caption, text, useLabel, isUsed, onUse, children }: ValueProps) {
  return (
    <div className={joinClasses("pv-compared-value", isOriginal && "pv-compared-original")}>
      <div>
        <small>{caption}</small>
        <p>{text}</p>
        {children}
      </div>
      <SecondaryButton className="pv-compact" aria-label={useLabel} aria-pressed={isUsed} onClick={onUse}>
        {isUsed && <Check />}
        {isUsed ? "Using" : "Use"}
      </SecondaryButton>
    </div>
  );
}
