import { ChevronDown, ChevronUp } from "lucide-react";
import { IconButton, SectionCard } from "../../shell/ui";
import type { ShoppingPresentationGroup, ShoppingPresentationRow } from "../presentation";
import { ShoppingPresentationRowView, type ShoppingRowActions } from "./ShoppingPresentationRowView";

type ShoppingGroupProps = {
  group: ShoppingPresentationGroup;
  collapsed: boolean;
  onCollapse: (collapsed: boolean) => void;
  actions: ShoppingRowActions;
  /** What each row costs, by its id. */
  costNotes?: ReadonlyMap<string, string> | undefined;
  /** What tells rows of one name apart. */
  places: ReadonlyMap<ShoppingPresentationRow, string>;
};

/** What one recipe needs, or goods of one kind. */
export function ShoppingGroup({ group, collapsed, onCollapse, actions, costNotes, places }: ShoppingGroupProps) {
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
          {items.map((item) => (
            <ShoppingPresentationRowView
              key={item.id}
              item={item}
              detailNote={item.isIncluded ? undefined : costNotes?.get(item.id)}
              place={places.get(item)}
              {...actions}
            />
          ))}
        </div>
      )}
    </SectionCard>
  );
}
