import { ArrowRight, TrendingDown, TrendingUp } from "lucide-react";
import { SectionCard, SectionHeader, StatusBadge } from "../../shell/ui";
import { buildRecentPriceChanges, type PriceChange } from "../priceFigures";
import { formatUnitCostLabel } from "../priceHistory";
import type { PriceLedgerEntry } from "../priceRecords";
import { formatPriceDate } from "./priceTexts";

const MOST_SHOWN = 6;

export function RecentPriceChanges({ entries }: { entries: readonly PriceLedgerEntry[] }) {
  const changes = buildRecentPriceChanges(entries);
  return (
    <SectionCard>
      <SectionHeader
        icon={<TrendingUp />}
        title="Recent Price Changes"
        subtitle="Latest unit price compared with the previous confirmed purchase in the selected costing pantries"
        action={<StatusBadge label={changes.length} tone={changes.length > 0 ? "info" : "neutral"} />}
      />
      {changes.length === 0 && <p className="pv-body-muted">No comparable price changes recorded yet.</p>}
      <ul className="pv-list">
        {changes.slice(0, MOST_SHOWN).map((change) => (
          <ChangeRow key={change.latest.id} {...change} />
        ))}
      </ul>
    </SectionCard>
  );
}

function ChangeRow({ latest, previous, percent }: PriceChange) {
  const isDearer = percent > 0;
  const size = Math.abs(percent).toFixed(1);
  return (
    <li className="pv-row pv-row-tight">
      <span className="pv-row-text">
        <strong>{latest.ingredientName}</strong>
        <small className="pv-from-to">
          {formatUnitCostLabel(previous)} <ArrowRight role="img" aria-label="to" /> {formatUnitCostLabel(latest)}
        </small>
        <small>
          {latest.shopName || "Shop not recorded"} - {formatPriceDate(latest.purchasedAt)}
        </small>
      </span>
      <span
        className={`pv-change pv-tone-${isDearer ? "danger" : "success"}`}
        role="img"
        aria-label={`${size} percent ${isDearer ? "increase" : "decrease"}`}
      >
        {isDearer ? <TrendingUp /> : <TrendingDown />}
        {isDearer ? "+" : "−"}
        {size}%
      </span>
    </li>
  );
}
