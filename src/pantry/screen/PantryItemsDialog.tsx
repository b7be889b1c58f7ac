import { getPantryProfileDisplayName } from "../pantryNames";
import type { PantryItem, PantryProfile } from "../pantryRecords";
import { listHoldingPantries } from "../viewedPantry";
import { EditPantryIngredientDialog } from "./EditPantryIngredientDialog";

type PantryItemsDialogProps = {
  id: string;
  /** The ingredients of a recipe or of the shopping list, which can be gone through one by one. */
  items: readonly PantryItem[];
  pantryProfiles: readonly PantryProfile[];
  onOpen: (id: string) => void;
  onClose: () => void;
};

/** An ingredient that another screen speaks of, to look at and to correct its stock. */
export function PantryItemsDialog({ id, items, pantryProfiles, onOpen, onClose }: PantryItemsDialogProps) {
  const position = items.findIndex((item) => item.id === id);
  const [item, previous, next] = [items[position], items[position - 1], items[position + 1]];
  if (!item) return null;
  return (
    <EditPantryIngredientDialog
      ingredient={item}
      pantryLocations={listHoldingPantries(pantryProfiles, id).map((pantry) => ({
        id: pantry.id,
        name: getPantryProfileDisplayName(pantry),
      }))}
      canGoPrevious={previous !== undefined}
      canGoNext={next !== undefined}
      onBack={onClose}
      onPrevious={() => previous && onOpen(previous.id)}
      onNext={() => next && onOpen(next.id)}
    />
  );
}
