import { useCallback, useMemo } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { type Say, usePlaceChanges, useTicks } from "../../../shell/ui";
import { MASTER_PANTRY_ID } from "../../../storage/keys";
import { withStoredData } from "../../../storage/withStoredData";
import type { PantryTableRow } from "../../itemDisplay";
import { addPantryIngredientsToProfile } from "../../membership";
import { getPantryIngredientOrganizerMode } from "../../selection";
import { isPantryItemAvailable } from "../../stockLevel";
import type { OrganizerSelection } from "../pantryScreenProps";
import type { PantryView } from "../usePantryView";
import { addToPantry, removeFromPantry } from "./ingredientPlaceChanges";

export type PantryOrganizer = ReturnType<typeof usePantryOrganizer>;

/** The pantry that ingredients are put into, and how they get there and out again. Their stock is none of its business. */
export function usePantryOrganizer(view: PantryView, selection: OrganizerSelection, say: Say) {
  const [isOpen, setOpen] = selection.isOpen;
  const [chosenId, choose] = selection.destinationId;
  const destinations = useMemo(() => view.pantries.filter(({ id }) => id !== MASTER_PANTRY_ID), [view.pantries]);
  // A pantry that is gone is no destination any more.
  const destination = isOpen ? destinations.find(({ id }) => id === chosenId) : undefined;
  const isViewed = destination !== undefined && destination.id === view.viewedId;
  const held = useMemo(
    () => new Set(destination?.items.filter(isPantryItemAvailable).map(({ id }) => id)),
    [destination],
  );
  const isMissingThere = useCallback((id: string) => !held.has(id), [held]);
  // Ticks are for one destination, and for adding only.
  const ticks = useTicks(destination && !isViewed ? destination.id : "", isMissingThere);
  const changes = usePlaceChanges(say);

  const modeOf = useCallback(
    (id: string) => getPantryIngredientOrganizerMode(destination !== undefined, isViewed, held.has(id)),
    [destination, isViewed, held],
  );

  return {
    isOpen,
    setOpen,
    destinations,
    destination,
    /** The destination is what the list shows, and ingredients can be taken out of it. */
    isViewed,
    choose(id: string) {
      choose(id);
      if (id !== "") view.load(id);
    },
    modeOf,
    ticks,
    /** For the shortcut of an ingredient: asks before it does anything. */
    ask(ingredient: PantryTableRow) {
      const mode = modeOf(ingredient.id);
      if (!destination) return;
      if (mode === "add") changes.ask(addToPantry(ingredient, destination));
      if (mode === "remove") changes.ask(removeFromPantry(ingredient, destination));
    },
    /** For an ingredient that was dropped on the destination. */
    add(id: string) {
      const ingredient = view.rows.find((row) => row.id === id);
      if (!ingredient) return say("That ingredient could not be found. Refresh the page and try again.", "danger");
      if (destination) changes.make(addToPantry(ingredient, destination));
    },
    addTicked() {
      if (!destination) return;
      changes.save(
        async () => {
          const added = await withStoredData(() => addPantryIngredientsToProfile(ticks.ids, destination.id));
          if (!added.ok) return say(added.error, "danger");
          ticks.replace([]);
          say(
            added.addedCount > 0
              ? `${countOf(added.addedCount, "ingredient")} added to ${added.destinationPantryName}.`
              : `The selected ingredients are already in ${added.destinationPantryName}.`,
          );
        },
        (error) => say(messageOf(error, "The selected ingredients could not be saved. Try again."), "danger"),
      );
    },
    changes,
  };
}
