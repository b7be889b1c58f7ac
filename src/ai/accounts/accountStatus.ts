import { isBoolean, isFilledText, isOneOf, isPositiveNumber, isRecord, isText } from "../../base/guards";
import {
  applyGeminiStartFailureMessage,
  clipText,
  formatUserAiProviderName,
  isUserAiIdentifier,
  normalizeUserAiFailure,
  USER_AI_PROVIDERS,
  type UserAiFailureInfo,
  type UserAiProvider,
} from "./accountFailure";

interface UserAiModel {
  readonly id: string;
  readonly label: string;
}

/** One of the user's accounts with an AI provider, as it stands now. */
export interface UserAiAccount {
  readonly id: string;
  readonly provider: UserAiProvider;
  readonly label: string;
  readonly mode: string;
  readonly connected: boolean;
  readonly canRead: boolean;
  /** Accounts that are paid by use are asked only with this consent. */
  readonly allowApiUsage: boolean;
  readonly models: readonly UserAiModel[];
  /** When the provider asks to be tried again, in milliseconds since 1970. */
  readonly retryAt?: number;
  /** When the provider says that its limit ends. */
  readonly resetAt?: number;
  readonly resetKind?: string;
  readonly lastError?: UserAiFailureInfo;
}

/** A sign-in on a provider's own page. */
export interface UserAiAuthorization {
  readonly id: string;
  readonly status: "waiting" | "complete" | "failed";
  readonly expiresAt: number;
  readonly message?: string;
}

export type ChatgptPhotoKind = "product" | "receipt";

export interface UserAiAccountsStatus {
  /** Whether this app's server can ask accounts at all. */
  readonly supported: boolean;
  readonly accounts: readonly UserAiAccount[];
  readonly authorization?: UserAiAuthorization;
  /** What ChatGPT can read besides recipes. */
  readonly photoKinds?: readonly ChatgptPhotoKind[];
}

/** The text that a reader other than the reading engine found in photos. */
export interface AccountTranscription {
  readonly text: string;
  readonly provider: UserAiProvider | "openrouter" | "google-drive" | "poe";
  readonly accountId: string;
  readonly modelId: string;
  readonly requestId: string;
}

const MOST_ACCOUNTS = 32;
const MOST_MODELS = 200;

/** The accounts as an answer has them, or undefined where it can't be relied on. */
export function parseUserAiStatus(answer: Readonly<Record<string, unknown>>): UserAiAccountsStatus | undefined {
  const { supported, photoKinds } = answer;
  if (!isBoolean(supported) || !Array.isArray(answer.accounts) || answer.accounts.length > MOST_ACCOUNTS) return;
  const accounts = answer.accounts.flatMap((entry) => parseUserAiAccount(entry) ?? []);
  if (new Set(accounts.map(({ id }) => id)).size < answer.accounts.length) return;
  const authorization = parseUserAiAuthorization(answer.authorization);
  return {
    supported,
    accounts,
    ...(authorization && { authorization }),
    ...(Array.isArray(photoKinds) && { photoKinds: photoKinds.filter(isPhotoKind) }),
  };
}

export function isPhotoKind(kind: unknown): kind is ChatgptPhotoKind {
  return isOneOf(kind, ["product", "receipt"]);
}

export function parseUserAiAuthorization(value: unknown): UserAiAuthorization | undefined {
  if (!isRecord(value)) return;
  const { id, status, expiresAt, message } = value;
  if (!isUserAiIdentifier(id) || !isOneOf(status, ["waiting", "complete", "failed"])) return;
  if (!isPositiveNumber(expiresAt)) return;
  return { id, status, expiresAt, ...(isText(message) && { message: message.slice(0, 500) }) };
}

function parseUserAiAccount(value: unknown): UserAiAccount | undefined {
  if (!isRecord(value)) return;
  const { id, provider, connected, canRead, models, retryAt, resetAt, resetKind, lastError } = value;
  if (!isUserAiIdentifier(id) || !isOneOf(provider, USER_AI_PROVIDERS)) return;
  if (!isBoolean(connected) || !isBoolean(canRead) || !Array.isArray(models)) return;
  return {
    id,
    provider,
    label: clipText(value.label, formatUserAiProviderName(provider), 200),
    mode: clipText(value.mode, "account", 40),
    connected,
    canRead,
    allowApiUsage: value.allowApiUsage === true,
    models: models.slice(0, MOST_MODELS).flatMap(parseModel),
    ...(isPositiveNumber(retryAt) && { retryAt }),
    ...(isPositiveNumber(resetAt) && { resetAt }),
    ...(isText(resetKind) && { resetKind: resetKind.slice(0, 40) }),
    ...(isRecord(lastError) && {
      lastError: applyGeminiStartFailureMessage(normalizeUserAiFailure(lastError), provider),
    }),
  };
}

function parseModel(entry: unknown): readonly UserAiModel[] {
  if (!isRecord(entry) || !isModelId(entry.id)) return [];
  return [{ id: entry.id, label: clipText(entry.label, entry.id, 200) }];
}

export function isModelId(value: unknown): value is string {
  return isFilledText(value) && value.length <= 200;
}
