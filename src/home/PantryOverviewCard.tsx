import { type ReactNode, useMemo } from "react";
import type { PantryItem } from "../pantry/pantryRecords";
import { countPantryStockLevels, type PantryAvailability } from "../pantry/stockLevel";
import { JarEmpty, JarFull, JarLow, SectionCard, SectionHeader } from "../shell/ui";
import { Count } from "./Count";

const LEVELS = [
  { id: "enough", label: "Enough", icon: <JarFull /> },
  { id: "low", label: "Low Stock", icon: <JarLow /> },
  { id: "empty", label: "Available to Stock", icon: <JarEmpty /> },
] as const;

type PantryOverviewCardProps = {
  items: readonly PantryItem[];
  action: ReactNode;
  onOpen: (availability: PantryAvailability) => void;
};

export function PantryOverviewCard({ items, action, onOpen }: PantryOverviewCardProps) {
  const counts = useMemo(() => countPantryStockLevels(items), [items]);
  return (
    <SectionCard className="pv-band">
      <SectionHeader title="Pantry Overview" action={action} />
      <div className="pv-counts">
        {LEVELS.map(({ id, label, icon }) => (
          <Count
            key={id}
            tone={id === "low" && counts.low > 0 ? "warning" : "neutral"}
            icon={icon}
            count={counts[id]}
            label={label}
            onClick={() => onOpen(id)}
          />
        ))}
      </div>
    </SectionCard>
  );
}
