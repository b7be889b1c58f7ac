import type { PantryItem, PantryProfile } from "../../pantry/pantryRecords";
import { PantryItemsDialog } from "../../pantry/screen/PantryItemsDialog";
import { ModalDialog, PrimaryButton } from "../../shell/ui";
import { findShoppedItem } from "../shoppedItem";
import type { ShoppingListItem } from "../shoppingRecords";

type ShoppedIngredientDialogProps = {
  rowId: string;
  /** The rows that are shown: their ingredients can be gone through one by one. */
  rows: readonly { readonly id: string }[];
  shoppingItems: readonly ShoppingListItem[];
  pantryItems: readonly PantryItem[];
  pantryProfiles: readonly PantryProfile[];
  stockedIngredients: readonly PantryItem[];
  onOpen: (rowId: string) => void;
  onClose: () => void;
};

/** The ingredient behind a row, where what was bought is put into stock. */
export function ShoppedIngredientDialog({ rowId, rows, onOpen, onClose, ...props }: ShoppedIngredientDialogProps) {
  const { shoppingItems, pantryItems, stockedIngredients, pantryProfiles } = props;
  const items = new Map(shoppingItems.map((item) => [item.id, item]));
  const findIngredient = (id: string) => {
    const item = items.get(id);
    return item && (findShoppedItem(item, pantryItems) ?? findShoppedItem(item, stockedIngredients));
  };
  // Another window may have taken the row off the list.
  if (!items.has(rowId)) return null;
  const opened = findIngredient(rowId);
  if (!opened) {
    return (
      <ModalDialog
        open
        title="All ingredients"
        onClose={onClose}
        footer={<PrimaryButton onClick={onClose}>OK</PrimaryButton>}
      >
        <p>This ingredient hasn’t been added to All ingredients yet.</p>
      </ModalDialog>
    );
  }
  const rowOfIngredient = new Map<string, string>();
  const ingredients = rows.flatMap(({ id }) => {
    const ingredient = findIngredient(id);
    if (!ingredient || rowOfIngredient.has(ingredient.id)) return [];
    rowOfIngredient.set(ingredient.id, id);
    return [ingredient];
  });
  return (
    <PantryItemsDialog
      id={opened.id}
      items={ingredients}
      pantryProfiles={pantryProfiles}
      onOpen={(id) => onOpen(rowOfIngredient.get(id) ?? rowId)}
      onClose={onClose}
    />
  );
}
