import { memo, type ReactNode } from "react";

/** What a tick beside an ingredient means. */
export interface TickWords {
  readonly label: (name: string) => string;
  readonly ticked: string;
  readonly unticked: string;
}

type ManagedIngredientProps = {
  id: string;
  name: string;
  /** What is in stock, as people read it. */
  stock: string;
  /** Without it there is nothing to tick. */
  tick: TickWords | undefined;
  isTicked: boolean;
  onTick: (id: string, isTicked: boolean) => void;
  /** The name unfolds the ingredient. Without it, it ticks. */
  onOpen: ((id: string) => void) | undefined;
  /** What is unfolded. */
  children: ReactNode;
};

/** One of many ingredients. It is drawn anew only when something of its own changes. */
export const ManagedIngredient = memo(function ManagedIngredient(props: ManagedIngredientProps) {
  const { id, name, stock, tick, isTicked, onTick, onOpen, children } = props;
  return (
    <li className="pv-work-row">
      <div className="pv-row pv-row-tight">
        <button
          type="button"
          className="pv-row-text"
          title={name}
          {...(onOpen ? { "aria-expanded": Boolean(children) } : { "aria-pressed": isTicked })}
          onClick={() => (onOpen ? onOpen(id) : onTick(id, !isTicked))}
        >
          <strong>{name}</strong>
        </button>
        <span className="pv-quantity" title="Current pantry stock">
          {stock}
        </span>
        {tick && (
          <input
            type="checkbox"
            className="pv-check"
            aria-label={tick.label(name)}
            title={isTicked ? tick.ticked : tick.unticked}
            checked={isTicked}
            onChange={(event) => onTick(id, event.target.checked)}
          />
        )}
      </div>
      {children}
    </li>
  );
});
