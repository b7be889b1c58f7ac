import { isText, membersOf, parseJson } from "../../base/guards";
import type { UserAiAccount, UserAiAccountsStatus } from "../accounts/accountStatus";
import { canReadWithUserAiAccounts, latestUserAiRetryTime } from "../accounts/accountTimes";
import { readUserAiAccounts } from "../accounts/userAccounts";
import { readOpenRouterConnection } from "./connection";
import { openRouterAddress } from "./openRouterAddress";
import type { AiReadinessStatus, ProviderReadiness } from "./readinessStatus";

/** What the user's own accounts come to, all together and Gemini alone. */
export interface AccountReadiness {
  readonly all: ProviderReadiness;
  readonly gemini: ProviderReadiness;
  /** When the first limit ends. */
  readonly limitEnds?: number;
}

export async function checkAccounts(signal: AbortSignal): Promise<AccountReadiness> {
  try {
    return judgeAccounts(await readUserAiAccounts(signal), Date.now());
  } catch {
    return { all: "unavailable", gemini: "unavailable" };
  }
}

function judgeAccounts(status: UserAiAccountsStatus, now: number): AccountReadiness {
  const { supported, accounts, authorization } = status;
  const limited = accounts.filter((account) => account.connected && isLimited(account, now));
  const gemini = judgeGemini(status, now);
  if (canReadWithUserAiAccounts(status, now)) return { all: "connected", gemini };
  if (authorization?.status === "waiting" && authorization.expiresAt > now) return { all: "checking", gemini };
  if (!supported || accounts.length === 0) return { all: "setup-required", gemini };
  if (limited.length === 0) return { all: "reconnect-required", gemini };
  const ends = limited.flatMap((account) => latestUserAiRetryTime(account) ?? []);
  return { all: "limited", gemini, ...(ends.length > 0 && { limitEnds: Math.min(...ends) }) };
}

function judgeGemini({ supported, accounts }: UserAiAccountsStatus, now: number): ProviderReadiness {
  const own = accounts.filter(({ provider }) => provider === "gemini");
  if (own.length === 0) return "setup-required";
  const usable = own.filter(({ models, lastError }) => models.length > 0 && !lastError);
  if (canReadWithUserAiAccounts({ supported, accounts: usable }, now)) return "connected";
  return own.some((account) => isLimited(account, now)) ? "limited" : "reconnect-required";
}

function isLimited(account: UserAiAccount, now: number): boolean {
  return (latestUserAiRetryTime(account) ?? 0) > now || account.lastError?.kind === "limit";
}

export async function checkOpenRouter(signal: AbortSignal): Promise<AiReadinessStatus> {
  try {
    const connection = await readOpenRouterConnection();
    if (!connection) return "setup-required";
    const response = await fetch(openRouterAddress("/api/v1/key"), {
      headers: { Authorization: `Bearer ${connection.key}` },
      cache: "no-store",
      credentials: "omit",
      redirect: "error",
      signal,
    });
    if (response.status === 401 || response.status === 403) return "reconnect-required";
    const body = parseJson(await response.text());
    const account = membersOf(membersOf(body).data);
    const isAccount = response.ok && isText(account.label) && typeof account.is_free_tier === "boolean";
    return isAccount ? "connected" : "unavailable";
  } catch {
    return "unavailable";
  }
}
