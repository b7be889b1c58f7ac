import { Check } from "lucide-react";
import { createContext, memo, type ReactNode, useContext } from "react";
import { AvailabilityChip, type ChipTone, joinClasses, SecondaryButton } from "../../../shell/ui";
import type { ComparedChoice, ComparedField } from "../comparedFields";
import type { ScalarField, ScalarValues } from "../recipeValues";

export type UseChoice = (field: ComparedField, choice: ComparedChoice, message: string) => void;

const TONES = {
  agreed: "success",
  disputed: "warning",
  "insufficient-evidence": "neutral",
} as const satisfies Record<ComparedField["status"], ChipTone>;

/** What the recipe has now. It changes with every key, so only the few lines that speak of it follow it. */
export const CurrentValues = createContext<Partial<ScalarValues>>({});

type ComparedFieldCardProps = {
  field: ComparedField;
  usedKey: string | undefined;
  onUse: UseChoice;
};

/** One field: the original first, then what readers found, each to be taken by itself. */
export const ComparedFieldCard = memo(function ComparedFieldCard(props: ComparedFieldCardProps) {
  const { field, usedKey, onUse } = props;
  const { label, summary, detail, difference, status, original, options } = field;
  return (
    <li className="pv-compared">
      <div className="pv-cluster">
        <h4>{label}</h4>
        <AvailabilityChip label={summary} tone={difference && status === "agreed" ? "neutral" : TONES[status]} />
        {difference && <AvailabilityChip label={difference} tone="warning" />}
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
              {option.isEmpty && field.scalar && <ClearingHint field={field.scalar} />}
            </Value>
          ))}
          {options.length === 0 && <p className="pv-body-muted">No model supplied a usable value.</p>}
        </div>
      </div>
    </li>
  );
});

function ClearingHint({ field }: { field: ScalarField }) {
  const value = useContext(CurrentValues)[field];
  return value && <small>The imported value is {value}. Using this empty AI answer would clear it.</small>;
}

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
