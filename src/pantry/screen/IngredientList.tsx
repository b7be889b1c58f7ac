import { type ComponentProps, type ReactNode, useId, useLayoutEffect, useRef, useState } from "react";
import type { PantryCardDisplay } from "../../settings/deviceSettings";
import { type GridTarget, LongGrid, SecondaryButton } from "../../shell/ui";
import { ALWAYS_IN_STOCK, isPantryItemAlwaysInStock } from "../alwaysInStock";
import type { PantryTableRow } from "../itemDisplay";
import { findLetterPosition } from "../letters";
import { IngredientTile } from "./IngredientTile";
import { LetterRail } from "./LetterRail";
import { OrganizedIngredient } from "./organizer/OrganizedIngredient";
import type { PantryOrganizer } from "./organizer/usePantryOrganizer";
import { useProductPhoto } from "./useProductPhoto";

/** An ingredient of the household's own shows the product that it was made for. */
function PhotographedTile(props: ComponentProps<typeof IngredientTile>) {
  const photo = useProductPhoto(props.ingredient.id, "small");
  return <IngredientTile {...props} {...(photo && { frontPhotoUrl: photo })} />;
}

type IngredientListProps = {
  rows: readonly PantryTableRow[];
  organizer: PantryOrganizer;
  layout: "cards" | "list";
  cardDisplay: Pick<PantryCardDisplay, "showStockStatus" | "showCurrentStock">;
  /** Whether the rows stand in the order of their names, and letters lead through them. */
  isByLetter: boolean;
  /** The list returns to its start whenever this changes. */
  filterKey: string;
  /** Stands in the place of an empty list. */
  empty: ReactNode;
  onOpen: (ingredientId: string) => void;
};

const STEP = 60;

/** The ingredients as cards or lines, the catalogue's before the household's own, with the letters beside them. */
export function IngredientList({
  rows,
  organizer,
  isByLetter,
  layout,
  cardDisplay,
  filterKey,
  empty,
  onOpen,
}: IngredientListProps) {
  const id = useId();
  const list = useRef<HTMLDivElement>(null);
  const [shown, setShown] = useState({ filterKey, count: STEP });
  const [aim, setAim] = useState<GridTarget & { readonly isOwn: boolean }>();
  const count = shown.filterKey === filterKey ? shown.count : STEP;
  const left = rows.length - count;

  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice shows its list from the start
  useLayoutEffect(() => {
    if (list.current && list.current.getBoundingClientRect().top < 0) list.current.scrollIntoView();
  }, [filterKey]);

  const jump = (letter: string) => {
    const position = findLetterPosition(rows, letter);
    const isOwn = rows[position]!.isCustomIngredient;
    const index = rows.slice(0, position).filter((row) => row.isCustomIngredient === isOwn).length;
    setShown({ filterKey, count: Math.max(count, position + STEP) });
    setAim({ index, isOwn });
  };

  const drawSection = (isOwn: boolean) => {
    const section = rows.slice(0, count).filter((row) => row.isCustomIngredient === isOwn);
    if (section.length === 0) return null;
    const Tile = isOwn ? PhotographedTile : IngredientTile;
    return (
      <section className="pv-stack">
        {isOwn && <h2 className="pv-group-title">Custom Ingredients</h2>}
        <LongGrid
          key={layout}
          className={layout === "cards" ? "pv-tile-grid" : "pv-list pv-list-split pv-section-card"}
          items={section}
          target={aim?.isOwn === isOwn ? aim : undefined}
        >
          {(row) =>
            layout === "cards" ? (
              <OrganizedIngredient
                key={row.id}
                className="pv-card-frame"
                row={row}
                organizer={organizer}
                tickText="Select"
              >
                <Tile
                  ingredient={row}
                  isAlwaysInStock={isPantryItemAlwaysInStock(row.source)}
                  onOpenIngredient={onOpen}
                  {...cardDisplay}
                />
              </OrganizedIngredient>
            ) : (
              <OrganizedIngredient key={row.id} className="pv-organized-line" row={row} organizer={organizer}>
                <IngredientLine row={row} onOpen={onOpen} />
              </OrganizedIngredient>
            )
          }
        </LongGrid>
      </section>
    );
  };

  if (rows.length === 0) return empty;
  return (
    <div className="pv-list-with-rail">
      <div ref={list} id={id} className="pv-stack">
        {drawSection(false)}
        {drawSection(true)}
        {left > 0 && (
          <SecondaryButton onClick={() => setShown({ filterKey, count: count + STEP })}>
            Show {Math.min(STEP, left)} more
          </SecondaryButton>
        )}
      </div>
      {isByLetter && <LetterRail rows={rows} list={list} listId={id} onJump={jump} />}
    </div>
  );
}

type IngredientLineProps = { row: PantryTableRow; onOpen: (ingredientId: string) => void };

function IngredientLine({ row, onOpen }: IngredientLineProps) {
  const { id, name, quantityLabel, unitLabel, availability } = row;
  const isThere = availability === "empty" && isPantryItemAlwaysInStock(row.source);
  return (
    <button type="button" className="pv-ingredient-line" onClick={() => onOpen(id)}>
      <span>{name}</span>
      <span className="pv-quantity" data-stock={isThere ? "enough" : availability}>
        {isThere ? ALWAYS_IN_STOCK : [quantityLabel, unitLabel].filter(Boolean).join(" ")}
      </span>
    </button>
  );
}
