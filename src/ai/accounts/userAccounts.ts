import type { PlainRecord } from "../../base/guards";
import { getNativeShellMode } from "../../shell/native/shellMode";
import { withStoredData } from "../../storage/withStoredData";
import { clipText, UNREADABLE_ANSWER, UserAiError, type UserAiProvider } from "./accountFailure";
import { sendUserAiRequest } from "./accountRequests";
import {
  parseUserAiAuthorization,
  parseUserAiStatus,
  type UserAiAccountsStatus,
  type UserAiAuthorization,
} from "./accountStatus";
import { readChatgptPhotoAccountId, saveChatgptPhotoAccountId } from "./chatgptPhotoAccount";
import { noteSavedAccounts } from "./savedAccounts";

/** Fired in this window whenever an account was connected, changed or taken away here, or should have been. */
export const USER_AI_ACCOUNTS_CHANGED_EVENT = "provendi-user-ai-accounts-changed";

const LONGEST_KEY = 4096;

/** What came of taking an account away: its provider may not know of it. */
export interface UserAiRevocationResult {
  readonly revocationConfirmed: boolean;
  readonly message: string;
}

const UNSUPPORTED: UserAiAccountsStatus = { supported: false, accounts: [] };

export async function readUserAiAccounts(signal?: AbortSignal): Promise<UserAiAccountsStatus> {
  // An Android app whose server doesn't know of these accounts says nothing of them.
  if (getNativeShellMode() === "android" && (globalThis as PlainRecord).ProvendiUserAiProtocolVersion !== 1)
    return UNSUPPORTED;
  try {
    const status = parseUserAiStatus(await sendUserAiRequest({ signal }));
    if (!status) throw new UserAiError(UNREADABLE_ANSWER);
    await noteSavedAccounts(status.accounts.length > 0);
    return status;
  } catch (error) {
    if (isMissingReader(error)) return UNSUPPORTED;
    throw error;
  }
}

export function isMissingReader(error: unknown): boolean {
  const codes = ["app-update-required", "installed_app_required"];
  return error instanceof UserAiError && error.kind === "unsupported" && codes.includes(error.code);
}

/** Saves an account by the key that its user has pasted. It is sent once and kept nowhere here. */
export async function connectUserAiApi(provider: UserAiProvider, key: string): Promise<UserAiAccountsStatus> {
  if (!key.trim() || key.length > LONGEST_KEY) {
    const message = "Enter the connection key from your own provider account.";
    throw new UserAiError({ kind: "invalid-input", code: "key-required", message });
  }
  await changeAccounts({ action: "connect-api", provider, key: key.trim(), allowApiUsage: true });
  return readUserAiAccounts();
}

/** Begins a sign-in on ChatGPT's own page. With an id, that account is connected again. */
export async function startChatgptAuthorization(accountId?: string, consent = false): Promise<UserAiAuthorization> {
  const body = { action: "start-chatgpt", ...(accountId && { accountId }), ...(consent && { consent }) };
  const authorization = parseUserAiAuthorization((await changeAccounts(body)).authorization);
  if (!authorization) throw new UserAiError(UNREADABLE_ANSWER);
  return authorization;
}

export async function cancelUserAiAuthorization(authorizationId?: string): Promise<void> {
  await changeAccounts({ action: "cancel-authorization", ...(authorizationId && { authorizationId }) });
}

export async function disconnectUserAiAccount(accountId: string): Promise<UserAiRevocationResult> {
  const answer = await changeAccounts({ action: "disconnect", accountId });
  if (readChatgptPhotoAccountId() === accountId) await forgetChatgptPhotoAccount();
  return readRevocation(answer, [
    "Account disconnected from this device.",
    "Disconnected on this device. The provider could not confirm remote sign-out.",
  ]);
}

export async function refreshUserAiModels(accountId: string): Promise<void> {
  await changeAccounts({ action: "refresh-models", accountId });
}

export async function eraseUserAiAccounts(): Promise<UserAiRevocationResult> {
  const answer = await changeAccounts({ action: "erase-accounts" });
  await forgetChatgptPhotoAccount();
  return readRevocation(answer, [
    "AI accounts removed from this device.",
    "AI accounts were removed from this device. The provider could not confirm remote sign-out.",
  ]);
}

async function changeAccounts(body: {
  readonly action: string;
  readonly [field: string]: unknown;
}): Promise<PlainRecord> {
  try {
    return await sendUserAiRequest({ body });
  } finally {
    // A refusal also says something of the account.
    window.dispatchEvent(new Event(USER_AI_ACCOUNTS_CHANGED_EVENT));
  }
}

function readRevocation(
  { revocationConfirmed, message }: PlainRecord,
  [done, unconfirmed]: readonly [string, string],
): UserAiRevocationResult {
  return revocationConfirmed === false
    ? { revocationConfirmed, message: clipText(message, unconfirmed) }
    : { revocationConfirmed: true, message: done };
}

/** Without its account, the choice means nothing: a store that refuses is no failure. */
async function forgetChatgptPhotoAccount(): Promise<void> {
  await withStoredData(() => saveChatgptPhotoAccountId(undefined)).catch(() => undefined);
}
