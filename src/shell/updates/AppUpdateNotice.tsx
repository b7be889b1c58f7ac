import { RefreshCw } from "lucide-react";
import { formatShortBuildId, type WebVersionStatus } from "../release";
import { PrimaryButton } from "../ui";

export type AppUpdateNoticeProps = { status: WebVersionStatus; onReload: () => void };

/** Offers the newer build that the server has. */
export function AppUpdateNotice({ status, onReload }: AppUpdateNoticeProps) {
  const build = status.live && ` | build ${formatShortBuildId(status.live.buildId)}`;
  return (
    <div className="pv-notice pv-tone-info" role="status">
      <RefreshCw />
      <div>
        <strong>Provendi update available</strong>
        <p>Reload before household sync continues{build}.</p>
      </div>
      <PrimaryButton loading={status.reloading} loadingLabel="Reloading" onClick={onReload}>
        Reload now
      </PrimaryButton>
    </div>
  );
}
