import { type ReactNode, useEffect, useRef, useState } from "react";
import { USER_AI_ACCOUNTS_CHANGED_EVENT } from "../../../ai/accounts/userAccounts";
import { followReturns } from "../../../ai/connections/followReturns";
import { countOf } from "../../../base/text";
import { formatDurationMinutes } from "../../../recipes/recipeTimings";
import { PrimaryButton, SecondaryButton } from "../../../shell/ui";
import { canAccountRead } from "../accountReaders";
import { type AutomaticRecipeJob, findRetryTime, leadsToAccounts, needsConnection } from "../recipeJob";
import { useSeconds } from "./useSeconds";

type RetryReadingProps = {
  job: AutomaticRecipeJob;
  isRetrying: boolean;
  onRetry: () => void;
  /** What else the user can do. */
  children?: ReactNode;
};

/** Has the capture read again, as soon as somebody may read it. */
export function RetryReading({ job, isRetrying, onRetry, children }: RetryReadingProps) {
  const retryAt = findRetryTime(job);
  const now = useSeconds(retryAt > Date.now());
  const isOtherFree = useFreeAccount(job, retryAt > now);
  const seconds = isOtherFree ? 0 : Math.max(0, Math.ceil((retryAt - now) / 1000));
  // Where the connection is what's missing, mending that comes first.
  const RetryButton = needsConnection(job) || leadsToAccounts(job) ? SecondaryButton : PrimaryButton;
  return (
    <>
      {seconds > 0 && <p className="pv-body-muted">Retry available in {describeWait(seconds)}.</p>}
      <div className="pv-cluster">
        <RetryButton
          disabled={seconds > 0}
          loading={isRetrying}
          loadingLabel="Restarting recipe reading…"
          onClick={onRetry}
        >
          Retry AI
        </RetryButton>
        {children}
      </div>
    </>
  );
}

/** Whether another account could read meanwhile. One may be connected while this is on the screen, or in another window. */
function useFreeAccount(job: AutomaticRecipeJob, isWaiting: boolean): boolean {
  const [isFree, setFree] = useState(false);
  const latest = useRef(job);
  latest.current = job;
  useEffect(() => {
    if (!isWaiting) return;
    let isShown = true;
    const check = () =>
      canAccountRead(latest.current).then((canRead) => {
        if (isShown) setFree(canRead);
      });
    void check();
    window.addEventListener(USER_AI_ACCOUNTS_CHANGED_EVENT, check);
    const unfollow = followReturns(check);
    return () => {
      isShown = false;
      unfollow();
      window.removeEventListener(USER_AI_ACCOUNTS_CHANGED_EVENT, check);
    };
  }, [isWaiting]);
  return isWaiting && isFree;
}

/** An account's limit may last for hours. */
function describeWait(seconds: number): string {
  return (seconds > 120 && formatDurationMinutes(Math.ceil(seconds / 60))) || countOf(seconds, "second");
}
