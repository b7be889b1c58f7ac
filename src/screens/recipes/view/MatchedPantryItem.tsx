import type { PantryItem } from "../../../pantry/pantryRecords";
import { EditPantryIngredientDialog } from "../../../pantry/screen/EditPantryIngredientDialog";

type MatchedPantryItemProps = {
  id: string;
  /** The pantry items of the recipe, which can be gone through one by one. */
  items: readonly PantryItem[];
  onOpen: (id: string) => void;
  onClose: () => void;
};

/** The pantry item of an ingredient, to look at and to correct its stock. */
export function MatchedPantryItem({ id, items, onOpen, onClose }: MatchedPantryItemProps) {
  const position = items.findIndex((item) => item.id === id);
  const [item, previous, next] = [items[position], items[position - 1], items[position + 1]];
  if (!item) return null;
  return (
    <EditPantryIngredientDialog
      ingredient={item}
      canGoPrevious={previous !== undefined}
      canGoNext={next !== undefined}
      onBack={onClose}
      onPrevious={() => previous && onOpen(previous.id)}
      onNext={() => next && onOpen(next.id)}
    />
  );
}
