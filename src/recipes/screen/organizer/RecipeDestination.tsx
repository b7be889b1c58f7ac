/*
 * Draws the area beside the recipe list where a destination is chosen and cards are dropped. The
 * organizer holds the destination and whether it is the one being viewed, and these two decide the
 * hint, the look and whether a drop adds a recipe.
 */
import { DestinationArea, type DragType } from "../../../shell/ui";
import type { RecipeListView } from "../useRecipeList";
import { DestinationMenu } from "./DestinationMenu";
import type { RecipeOrganizer } from "./useRecipeOrganizer";

/**
 * OrganizedRecipe marks a dragged card with this same type, so both sides must keep using one
 * constant.
 */
export const RECIPE_DRAG_DATA_TYPE: DragType = "application/x-provendi-recipe-id";

export const ORGANIZER_TITLE = "Add recipes to a book";

type RecipeDestinationProps = { organizer: RecipeOrganizer; list: RecipeListView };

/** The place that recipes are put into, beside the list of them. */
export function RecipeDestination({ organizer, list }: RecipeDestinationProps) {
  // A viewed destination is for taking recipes out, so it gets no drop handler, and neither does
  // an area without a destination.
  const { destination, isViewed } = organizer;
  return (
    <DestinationArea
      label="Organize recipes in a recipe book"
      title={ORGANIZER_TITLE}
      hint={
        destination && isViewed
          ? `Viewing ${destination.label}. Use a red circled − to remove a recipe, or view another recipe book to add recipes here.`
          : "Choose a book, then tap a card’s circled + or drag the card here."
      }
      isRemoving={isViewed}
      dragType={RECIPE_DRAG_DATA_TYPE}
      onDrop={destination && !isViewed ? organizer.add : undefined}
      onClose={() => organizer.setOpen(false)}
    >
      <DestinationMenu
        structure={list.structure}
        destinations={organizer.destinations}
        chosen={destination}
        onChoose={organizer.choose}
      />
    </DestinationArea>
  );
}
