import { Archive, ChevronDown, Plus } from "lucide-react";
import { DestinationArea, type DragType, PrimaryButton, SelectionActionBar } from "../../../shell/ui";
import type { PantryOrganizer } from "./usePantryOrganizer";

export const PANTRY_INGREDIENT_DRAG_TYPE: DragType = "application/x-provendi-pantry-ingredient-id";

const CREATE_PANTRY_OPTION_VALUE = "__create-pantry__";

type PantryDestinationProps = { organizer: PantryOrganizer; onNewPantry: () => void };

/** The pantry that ingredients are put into, beside the list of them. */
export function PantryDestination({ organizer, onNewPantry }: PantryDestinationProps) {
  const { destination, destinations, isViewed, changes, ticks, choose } = organizer;
  const count = ticks.ids.length;
  return (
    <DestinationArea
      label="Organize ingredients in a pantry"
      title="Add ingredients to a pantry"
      hint={
        isViewed
          ? `Viewing ${destination?.name}. Use a red circled − to remove an ingredient, or view another pantry to add items here.`
          : "Choose a pantry, then tap a card’s circled + or drag the card here."
      }
      isRemoving={isViewed}
      dragType={PANTRY_INGREDIENT_DRAG_TYPE}
      onDrop={destination && !isViewed ? organizer.add : undefined}
      onClose={() => organizer.setOpen(false)}
    >
      <div className="pv-destination-place">
        <div className="pv-destination-choice">
          <Archive />
          <span>
            <strong>{destination?.name ?? "Choose a pantry"}</strong>
          </span>
          <ChevronDown />
          <select
            aria-label="Pantry destination"
            value={destination?.id ?? ""}
            disabled={changes.isSaving}
            onChange={({ target: { value } }) => {
              choose(value === CREATE_PANTRY_OPTION_VALUE ? "" : value);
              if (value === CREATE_PANTRY_OPTION_VALUE) onNewPantry();
            }}
          >
            <option value="">Choose a pantry</option>
            {destinations.map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
            <option value={CREATE_PANTRY_OPTION_VALUE}>+ Add new pantry</option>
          </select>
        </div>
      </div>
      {destination && !isViewed && (
        <SelectionActionBar inPlace>
          <p className="pv-bar-word" role="status">
            {count > 0 ? `${count} selected` : "Tick the ingredients you want to add together."}
          </p>
          <PrimaryButton
            disabled={count === 0}
            loading={changes.isSaving && !changes.asked}
            loadingLabel={`Adding to ${destination.name}…`}
            onClick={organizer.addTicked}
          >
            <Plus />
            Add selected
          </PrimaryButton>
        </SelectionActionBar>
      )}
    </DestinationArea>
  );
}
