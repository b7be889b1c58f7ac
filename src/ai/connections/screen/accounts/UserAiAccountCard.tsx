import { useState } from "react";
import { AvailabilityChip, ConfirmationDialog, SecondaryButton } from "../../../../shell/ui";
import { formatUserAiProviderName } from "../../../accounts/accountFailure";
import type { UserAiAccount } from "../../../accounts/accountStatus";
import { describeUserAiLimitReset, formatUserAiTime, latestUserAiRetryTime } from "../../../accounts/accountTimes";
import { disconnectUserAiAccount, refreshUserAiModels } from "../../../accounts/userAccounts";
import { ChatgptAccountControls } from "./ChatgptAccountControls";
import type { UserAiAccounts } from "./useUserAiAccounts";

type UserAiAccountCardProps = { account: UserAiAccount; accounts: UserAiAccounts };

/** One saved account: whether it can read now, and what its user can do about it. */
export function UserAiAccountCard({ account, accounts }: UserAiAccountCardProps) {
  const { id, provider, label } = account;
  const { busyKey, isBusy, act } = accounts;
  const [isLeaving, setLeaving] = useState(false);
  const name = formatUserAiProviderName(provider);
  const condition = judgeCondition(account, accounts.now);
  const { badge, explanation } = describeCondition(account, condition);

  const check = () =>
    act({
      key: `refresh-${id}`,
      startNote: `Checking ${name}…`,
      work: () => refreshUserAiModels(id),
      doneNote: "Connection checked.",
    });
  const askToDisconnect = () => {
    accounts.setError("");
    setLeaving(true);
  };
  const disconnect = () =>
    act({
      key: "disconnect",
      startNote: "Disconnecting account…",
      work: async () => {
        const { message } = await disconnectUserAiAccount(id);
        setLeaving(false);
        return message;
      },
      doneNote: "Account disconnected from this device.",
    });

  return (
    <section className="pv-part" aria-label={`${label} account`}>
      <div>
        <div className="pv-cluster">
          <strong>{label}</strong>
          <AvailabilityChip label={badge} tone={condition === "usable" ? "success" : "warning"} />
        </div>
        <p className="pv-card-subtitle">
          {name} · {provider === "chatgpt" ? "Your ChatGPT plan" : "Saved on this device"}
        </p>
        {explanation && <p className="pv-body-muted">{explanation}</p>}
      </div>
      {provider === "chatgpt" && (
        <ChatgptAccountControls account={account} accounts={accounts} isUsable={condition === "usable"} />
      )}
      <div className="pv-toolbar">
        <SecondaryButton
          className="pv-compact"
          disabled={isBusy}
          loading={busyKey === `refresh-${id}`}
          loadingLabel="Checking…"
          onClick={check}
        >
          Check connection
        </SecondaryButton>
        <SecondaryButton className="pv-compact pv-danger" disabled={isBusy} onClick={askToDisconnect}>
          Disconnect
        </SecondaryButton>
      </div>
      <ConfirmationDialog
        open={isLeaving}
        title={`Disconnect ${name}?`}
        message="This removes this account’s authorization from this device and cancels its unfinished reading requests. Your saved recipes and other connected accounts stay available."
        errorMessage={accounts.error}
        confirmLabel="Disconnect"
        destructive
        confirming={busyKey === "disconnect"}
        confirmingLabel="Disconnecting…"
        onCancel={() => {
          if (!accounts.isActing()) setLeaving(false);
        }}
        onConfirm={disconnect}
      />
    </section>
  );
}

type Condition = "limited" | "waiting" | "ready-to-retry" | "usable" | "signed-out";

/** Changes with the time alone: a limit ends by itself. */
function judgeCondition(account: UserAiAccount, now: number): Condition {
  const { lastError, connected, canRead } = account;
  const retryTime = latestUserAiRetryTime(account);
  const isWaiting = retryTime !== undefined && retryTime > now;
  if (lastError?.kind === "limit" && (retryTime === undefined || isWaiting)) return "limited";
  if (isWaiting) return "waiting";
  if (retryTime !== undefined && (lastError?.kind === "limit" || lastError?.kind === "unavailable")) {
    return "ready-to-retry";
  }
  return connected && canRead ? "usable" : "signed-out";
}

function describeCondition(account: UserAiAccount, condition: Condition): { badge: string; explanation?: string } {
  const { lastError } = account;
  const { resetAt = lastError?.resetAt, retryAt = lastError?.retryAt } = account;
  switch (condition) {
    case "limited":
      return { badge: "Limit reached", explanation: describeUserAiLimitReset({ resetAt, retryAt }) };
    case "waiting": {
      const until = formatUserAiTime(latestUserAiRetryTime(account)!);
      const wait = `The provider asks you to wait until ${until} before trying again.`;
      return { badge: "Waiting to retry", explanation: `${lastError?.message ?? ""} ${wait}`.trim() };
    }
    case "ready-to-retry":
      return { badge: "Ready to retry", explanation: "The provider’s wait has passed. You can try reading again." };
    default:
      return {
        badge: condition === "usable" ? "Connected" : "Sign in required",
        explanation: lastError?.message,
      };
  }
}
