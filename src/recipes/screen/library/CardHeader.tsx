import { ArrowLeft } from "lucide-react";
import type { ReactNode } from "react";

type CardHeaderProps = { title: string; subtitle: string; action?: ReactNode; onBack: () => void };

/** The title of a card within a panel, which leads back to where the card was opened. */
export function CardHeader({ title, subtitle, action, onBack }: CardHeaderProps) {
  return (
    <div className="pv-section-header">
      <button type="button" className="pv-title-return" onClick={onBack}>
        <ArrowLeft />
        <span>
          <h2 className="pv-section-title">{title}</h2>
          <small className="pv-body-muted">{subtitle}</small>
        </span>
      </button>
      {action && <span className="pv-section-action">{action}</span>}
    </div>
  );
}
