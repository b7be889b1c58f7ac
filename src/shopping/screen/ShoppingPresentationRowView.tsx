import { memo } from "react";
import { ShoppingListRow } from "../../shell/ui";
import type { ShoppingPresentationRow } from "../presentation";

export interface ShoppingRowActions {
  readonly onOpenItem: (id: string) => void;
  readonly onToggleChecked: (id: string, checked: boolean) => void;
  readonly onRemoveItem: (id: string) => void;
}

type ShoppingPresentationRowViewProps = ShoppingRowActions & {
  item: ShoppingPresentationRow;
  detailNote?: string | undefined;
  place?: string | undefined;
};

/** Drawn again only when it changes: a tick must show at once, however long the list is. */
export const ShoppingPresentationRowView = memo(function ShoppingPresentationRowView({
  item: { id, isIncluded: _isIncluded, ...row },
  detailNote,
  place,
  onOpenItem,
  onToggleChecked,
  onRemoveItem,
}: ShoppingPresentationRowViewProps) {
  return (
    <ShoppingListRow
      {...row}
      detailNote={detailNote}
      place={place}
      onOpen={() => onOpenItem(id)}
      onCheckedChange={(checked) => onToggleChecked(id, checked)}
      onRemove={() => onRemoveItem(id)}
    />
  );
});
