import { ChevronDown, ChevronUp } from "lucide-react";
import { memo } from "react";
import { IconButton, SectionCard, ShoppingListRow } from "../../shell/ui";
import type { ShoppingPresentationGroup, ShoppingPresentationRow } from "../presentation";

export interface ShoppingRowActions {
  readonly open: (row: ShoppingPresentationRow) => void;
  readonly tick: (row: ShoppingPresentationRow, checked: boolean) => void;
  readonly remove: (row: ShoppingPresentationRow) => void;
}

type ShoppingGroupProps = {
  group: ShoppingPresentationGroup;
  collapsed: boolean;
  onCollapse: (collapsed: boolean) => void;
  actions: ShoppingRowActions;
};

/** What one recipe needs, or goods of one kind. */
export function ShoppingGroup({ group, collapsed, onCollapse, actions }: ShoppingGroupProps) {
  const { category, items } = group;
  const act = collapsed ? "Expand" : "Collapse";
  return (
    <SectionCard className="pv-list-card">
      <div className="pv-section-header">
        <h2 className="pv-group-title">{category}</h2>
        <IconButton
          aria-label={`${act} shopping group ${category}`}
          title={`${act} ${category}`}
          aria-expanded={!collapsed}
          onClick={() => onCollapse(!collapsed)}
        >
          {collapsed ? <ChevronDown /> : <ChevronUp />}
        </IconButton>
      </div>
      {!collapsed && (
        <div>
          {items.map((row) => (
            <Row key={row.id} row={row} actions={actions} />
          ))}
        </div>
      )}
    </SectionCard>
  );
}

/** Drawn again only when it changes: a tick must show at once, however long the list is. */
const Row = memo(function Row({ row, actions }: { row: ShoppingPresentationRow; actions: ShoppingRowActions }) {
  return (
    <ShoppingListRow
      {...row}
      onOpen={() => actions.open(row)}
      onCheckedChange={(checked) => actions.tick(row, checked)}
      onRemove={() => actions.remove(row)}
    />
  );
});
