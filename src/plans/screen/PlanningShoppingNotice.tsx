import { ActionButtonSecondary } from "../../shell/ui";

export interface PlanningShoppingNoticeProps {
  readonly message: string;
  readonly onRetry: () => void;
}

/** Says why the shopping list doesn't follow the plans. */
export default function PlanningShoppingNotice({ message, onRetry }: PlanningShoppingNoticeProps) {
  return (
    <div className="pv-planning-shopping-recovery pv-tone-warning" role="alert">
      <div>{message}</div>
      <ActionButtonSecondary className="pv-compact" onClick={onRetry}>
        Try again
      </ActionButtonSecondary>
    </div>
  );
}
