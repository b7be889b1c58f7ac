import { Check } from "lucide-react";
import type { ComponentPropsWithRef, ReactNode } from "react";
import { joinClasses } from "./classes";

export type ChipTone = "neutral" | "info" | "success" | "warning" | "danger";

export function AvailabilityChip({ label, tone = "neutral" }: { label: ReactNode; tone?: ChipTone }) {
  return <span className={`pv-availability-chip pv-chip-label pv-tone-${tone}`}>{label}</span>;
}

type FilterChipProps = ComponentPropsWithRef<"button"> & {
  active?: boolean;
  tone?: ChipTone;
  icon?: ReactNode;
  /** One of several things to have, not a way to narrow a list: the chosen one bears a tick. */
  ticked?: boolean;
};

export function FilterChip({
  active = false,
  tone = "neutral",
  icon,
  ticked = false,
  children,
  className,
  type = "button",
  ...button
}: FilterChipProps) {
  return (
    <button
      {...button}
      type={type}
      className={joinClasses("pv-filter-chip", `pv-tone-${tone}`, active && "pv-filter-chip-active", className)}
    >
      {icon}
      <span className="pv-chip-label">{children}</span>
      {ticked && <Check />}
    </button>
  );
}

/** One of the ways in which a list can be narrowed. */
export interface ListFilter<Id extends string> {
  readonly id: Id;
  readonly label: string;
  readonly tone: ChipTone;
}

type FilterChipRowProps<Id extends string> = {
  /** What the filters are about, for those who can't see them. */
  label: string;
  filters: readonly ListFilter<Id>[];
  activeId: string;
  /** How many rows each would leave. */
  countOf: (id: Id) => ReactNode;
  onChoose: (id: Id) => void;
  /** What else stands in the row: it leads it, or closes it. */
  before?: ReactNode;
  after?: ReactNode;
};

/** The filters over a list, side by side. */
export function FilterChipRow<Id extends string>({
  label,
  filters,
  activeId,
  countOf,
  onChoose,
  before,
  after,
}: FilterChipRowProps<Id>) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways
    <div className="pv-chip-row" role="group" aria-label={label}>
      {before}
      {filters.map(({ id, label: name, tone }) => (
        <FilterChip
          key={id}
          tone={tone}
          active={id === activeId}
          aria-pressed={id === activeId}
          onClick={() => onChoose(id)}
        >
          {name} ({countOf(id)})
        </FilterChip>
      ))}
      {after}
    </div>
  );
}

export function StatusBadge({ label, tone = "neutral" }: { label: ReactNode; tone?: ChipTone }) {
  return <span className={`pv-status-badge pv-tone-${tone}`}>{label}</span>;
}

const AVAILABILITY = {
  available: { label: "Can make", tone: "success" },
  partial: { label: "Almost ready", tone: "warning" },
  missing: { label: "Missing items", tone: "danger" },
  "needs-text": { label: "Needs recipe text", tone: "info" },
  unknown: { label: "Unknown", tone: "neutral" },
  enough: { label: "Enough", tone: "success" },
  low: { label: "Low", tone: "warning" },
  empty: { label: "Empty", tone: "neutral" },
} as const satisfies Record<string, { label: string; tone: ChipTone }>;

/** How ready a recipe is (the first five) or how much of an ingredient is in stock (the last three). */
export type AvailabilityState = keyof typeof AVAILABILITY;

export function AvailabilityBadge({ state, label }: { state: AvailabilityState; label?: ReactNode }) {
  const availability = AVAILABILITY[state];
  return <StatusBadge label={label || availability.label} tone={availability.tone} />;
}
