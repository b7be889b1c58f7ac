import type { UserAiAccount, UserAiAccountsStatus } from "./accountStatus";

/** Until when a provider asks to be left alone, if it does. */
export function latestUserAiRetryTime({ retryAt, resetAt, lastError }: UserAiAccount): number | undefined {
  const times = [retryAt, resetAt, lastError?.retryAt, lastError?.resetAt].filter((time) => time !== undefined);
  return times.length > 0 ? Math.max(...times) : undefined;
}

/** Whether the user has let this account read, and its provider knows it. */
export function isEligibleAccount({ connected, provider, allowApiUsage }: UserAiAccount): boolean {
  return connected && (provider === "chatgpt" || allowApiUsage);
}

/** Whether some account can read now. A limit without a time blocks its account, one whose time has passed doesn't. */
export function canReadWithUserAiAccounts(
  { supported, accounts }: Pick<UserAiAccountsStatus, "supported" | "accounts">,
  now = Date.now(),
): boolean {
  return (
    supported &&
    accounts.some((account) => {
      const retryTime = latestUserAiRetryTime(account);
      if (!account.canRead || !isEligibleAccount(account)) return false;
      return retryTime === undefined ? account.lastError?.kind !== "limit" : retryTime <= now;
    })
  );
}

/** When reading goes on, for the user. */
export function describeUserAiLimitReset({ resetAt, retryAt }: { resetAt?: number; retryAt?: number }): string {
  if (resetAt) return `The provider reports that this limit resets ${formatUserAiTime(resetAt)}.`;
  if (!retryAt) return "The provider has not supplied a reset time. Please try again later.";
  const time = formatUserAiTime(retryAt);
  return `The provider asks you to try again after ${time}. This is not a confirmed quota reset time.`;
}

export function formatUserAiTime(time: number): string {
  return new Date(time).toLocaleString(undefined, { dateStyle: "medium", timeStyle: "short" });
}
