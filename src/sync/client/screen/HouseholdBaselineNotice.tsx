import { CircleAlert, Loader, WifiOff } from "lucide-react";
import type { SyncStatusSummary } from "../syncStatus";
import { resolveHouseholdBaselineNoticeContent } from "../syncTexts";

const ICONS = {
  "needs-attention": <CircleAlert />,
  offline: <WifiOff />,
  syncing: <Loader className="pv-spinning" />,
};

/** Shown while a device takes over its household's kitchen. */
export default function HouseholdBaselineNotice({ connectionState }: Pick<SyncStatusSummary, "connectionState">) {
  const { state, title, detail } = resolveHouseholdBaselineNoticeContent(connectionState);
  return (
    <div className="pv-household-baseline-notice" role="status">
      {ICONS[state]}
      <div>
        <strong>{title}</strong>
        <p>{detail}</p>
      </div>
    </div>
  );
}
