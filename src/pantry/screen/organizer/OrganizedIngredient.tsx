import type { ReactNode } from "react";
import { CardShortcut, useDragged } from "../../../shell/ui";
import type { PantryTableRow } from "../../itemDisplay";
import { PANTRY_INGREDIENT_DRAG_TYPE } from "./PantryDestination";
import type { PantryOrganizer } from "./usePantryOrganizer";

type OrganizedIngredientProps = {
  className: string;
  row: PantryTableRow;
  organizer: PantryOrganizer;
  /** What stands beside the tick box. */
  tickText?: string;
  children: ReactNode;
};

/** An ingredient with its shortcut to the destination and its tick, and which can be dragged there. */
export function OrganizedIngredient({ className, row, organizer, tickText, children }: OrganizedIngredientProps) {
  const { id, name } = row;
  const { destination, isViewed, ticks, changes } = organizer;
  const mode = organizer.modeOf(id);
  const place = destination?.name ?? "";
  const dragged = useDragged(PANTRY_INGREDIENT_DRAG_TYPE, mode === "add" ? id : undefined);
  return (
    <div {...dragged} className={className} title={mode === "add" ? `Drag to add to ${place}` : undefined}>
      {children}
      <CardShortcut mode={mode} name={name} destination={place} onClick={() => organizer.ask(row)} />
      {destination && !isViewed && (
        <label className="pv-tick-field">
          <input
            type="checkbox"
            className="pv-check"
            aria-label={mode === "add" ? `Select ${name}` : `${name} is already in ${place}`}
            checked={ticks.has(id)}
            disabled={mode !== "add" || changes.isSaving}
            onChange={(event) => ticks.tick(id, event.target.checked)}
          />
          {tickText && <span>{tickText}</span>}
        </label>
      )}
    </div>
  );
}
