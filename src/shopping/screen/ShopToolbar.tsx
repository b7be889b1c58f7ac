import { ActionButtonSecondary } from "../../shell/ui";
import { SHOP_SUPPLIES_CHECKLIST_ID } from "./SuppliesChecklistPanel";

export type ShopTools = {
  readonly showLowStock: boolean;
  readonly showSupplies: boolean;
  readonly showAddItem: boolean;
};

type ShopToolbarProps = ShopTools & {
  areSuppliesOpen: boolean;
  onSuppliesOpen: (open: boolean) => void;
  onLowStock: () => void;
  onAddItem: () => void;
};

/** The ways to put something on the list, as far as this device shows them. */
export function ShopToolbar({ areSuppliesOpen, onSuppliesOpen, onLowStock, onAddItem, ...tools }: ShopToolbarProps) {
  return (
    <>
      {tools.showLowStock && (
        <ActionButtonSecondary className="pv-compact" onClick={onLowStock}>
          Low Stock
        </ActionButtonSecondary>
      )}
      {tools.showSupplies && (
        <ActionButtonSecondary
          className="pv-compact"
          aria-expanded={areSuppliesOpen}
          aria-controls={areSuppliesOpen ? SHOP_SUPPLIES_CHECKLIST_ID : undefined}
          onClick={() => onSuppliesOpen(!areSuppliesOpen)}
        >
          Supplies
        </ActionButtonSecondary>
      )}
      {tools.showAddItem && (
        <ActionButtonSecondary className="pv-compact" onClick={onAddItem}>
          Add Item
        </ActionButtonSecondary>
      )}
    </>
  );
}
