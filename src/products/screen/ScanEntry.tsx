import type { ReactNode } from "react";
import type { ChipTone } from "../../shell/ui";

/** What the rows of an inbox have in common. */
export type EntryProps = {
  isSelected: boolean;
  onSelect: (isSelected: boolean) => void;
  onSay: (message: string) => void;
};

type ScanEntryProps = Omit<EntryProps, "onSay"> & {
  name: string;
  /** What it is, as it is selected by: "product", "till slip". */
  kind: string;
  state: string;
  tone: ChipTone;
  facts: readonly (string | undefined | false)[];
  picture: ReactNode;
  /** Missing where nothing opens. */
  onOpen?: (() => void) | undefined;
  children: ReactNode;
};

/** One scan or saved product with all that can be done with it. */
export function ScanEntry({ name, kind, state, tone, facts, picture, onOpen, ...props }: ScanEntryProps) {
  const description = (
    <>
      {picture}
      <span className="pv-row-text">
        <strong>{name}</strong>
        <span className={`pv-entry-state pv-tone-${tone}`}>{state}</span>
        {facts.filter(Boolean).map((fact) => (
          <small key={String(fact)}>{fact}</small>
        ))}
      </span>
    </>
  );
  return (
    <li className="pv-entry">
      {onOpen ? (
        <button type="button" className="pv-entry-open" aria-label={`Open ${name} properties`} onClick={onOpen}>
          {description}
        </button>
      ) : (
        <div className="pv-entry-open">{description}</div>
      )}
      <input
        type="checkbox"
        className="pv-check"
        aria-label={`Select ${kind}: ${name}`}
        checked={props.isSelected}
        onChange={(event) => props.onSelect(event.target.checked)}
      />
      {props.children}
    </li>
  );
}
