import {
  USER_AI_ERROR_KINDS,
  UserAiError,
  type UserAiErrorKind,
  type UserAiFailureInfo,
} from "../../ai/accounts/accountFailure";
import type { AccountTranscription, UserAiAccountsStatus } from "../../ai/accounts/accountStatus";
import { canReadWithUserAiAccounts } from "../../ai/accounts/accountTimes";
import {
  acknowledgeDriveReaderResult,
  DriveReadFailure,
  readPhotosWithDriveReader,
} from "../../ai/accounts/drive/driveReader";
import { PoeReaderError, readPhotosWithPoe } from "../../ai/accounts/poe/poeReader";
import { transcribeRecipeWithUserAccounts } from "../../ai/accounts/readRecipePhotos";
import { RECIPE_TRANSCRIPTION_PROMPT } from "../../ai/accounts/transcriptionPrompt";
import { readUserAiAccounts } from "../../ai/accounts/userAccounts";
import { readOpenRouterConnection } from "../../ai/connections/connection";
import { MiniMaxRecipeError } from "../../ai/reading/miniMax/miniMaxError";
import { readRecipePhotosWithMiniMax } from "../../ai/reading/miniMax/miniMaxReader";
import { type AutomaticRecipeJob, type ChosenRecipeReader, listTriedAccounts } from "./recipeJob";

/** What the accounts take at once. The reading engine takes more. */
export const MOST_ACCOUNT_PAGES = 8;

interface ReadingOptions {
  readonly signal: AbortSignal;
  readonly onProgress: (message: string) => Promise<void>;
}

/** A reader of the user's own that returns the plain text of the pages. */
export interface AccountReader {
  readonly read: (images: readonly string[], options: ReadingOptions) => Promise<AccountTranscription>;
  /** Tells the reader that its text is stored here. */
  readonly acknowledge?: () => Promise<void>;
}

/**
 * Who reads the capture, if it isn't the reading engine: the reader that the user has chosen for it, which nobody ever
 * replaces, else the accounts that are connected.
 */
export async function findAccountReader(
  { id, readBy, imageCount, accountReading }: AutomaticRecipeJob,
  signal: AbortSignal,
): Promise<AccountReader | undefined> {
  if (readBy) return openChosenReader(readBy, id);
  if (imageCount === 0 || imageCount > MOST_ACCOUNT_PAGES) return undefined;
  const status = await readAccounts(signal);
  if (!status?.supported || !status.accounts.some(({ connected }) => connected)) return undefined;
  // Whoever has found no recipe in these photos is asked again only where there is nobody else.
  const tried = listTriedAccounts(accountReading);
  const others = status.accounts.filter((account) => !tried.includes(account.id));
  if (tried.length === 0 || canReadWithUserAiAccounts({ ...status, accounts: others })) {
    return { read: (photos, options) => readWithAccounts(photos, tried, options) };
  }
  if (await isOpenRouterConnected()) return undefined;
  return { read: (photos, options) => readWithAccounts(photos, [], options) };
}

function openChosenReader(chosen: ChosenRecipeReader, captureId: string): AccountReader {
  switch (chosen.reader) {
    case "minimax":
      return {
        read: (images, options) => readRecipePhotosWithMiniMax(images, { consent: chosen.miniMaxConsent, ...options }),
      };
    case "google-drive": {
      const { connectionId } = chosen.googleDriveConsent;
      return {
        read: (images, options) => readPhotosWithDriveReader(images, { captureId, connectionId, ...options }),
        acknowledge: () => acknowledgeDriveReaderResult(captureId),
      };
    }
    case "poe":
      return { read: readWithPoe };
  }
}

async function readWithPoe(photos: readonly string[], { signal, onProgress }: ReadingOptions) {
  await onProgress("Poe is reading the recipe photos…");
  const requestId = crypto.randomUUID();
  const prompt = RECIPE_TRANSCRIPTION_PROMPT;
  const text = await readPhotosWithPoe({ kind: "recipe", prompt, photos, signal, requestId });
  return { text, provider: "poe", accountId: "poe", modelId: "Gemma-4-31B", requestId } as const;
}

async function readWithAccounts(
  photos: readonly string[],
  otherThan: readonly string[],
  { signal, onProgress }: ReadingOptions,
) {
  // The accounts don't wait for what they tell, so that it is stored one after the other.
  let told = Promise.resolve();
  const tell = ({ message }: { readonly message: string }) => {
    told = told.then(() => onProgress(message)).catch(() => undefined);
  };
  try {
    return await transcribeRecipeWithUserAccounts(photos, { signal, onProgress: tell, otherThan });
  } finally {
    await told;
  }
}

/** Whether one of the connected accounts can read this capture at once, whatever another one has asked to wait for. */
export async function canAccountRead({ readBy, imageCount }: AutomaticRecipeJob): Promise<boolean> {
  if (readBy || imageCount === 0 || imageCount > MOST_ACCOUNT_PAGES) return false;
  return readUserAiAccounts().then(canReadWithUserAiAccounts, () => false);
}

/** Away from the app's server nobody can tell. Then a connected OpenRouter account reads, which needs no server. */
async function readAccounts(signal: AbortSignal): Promise<UserAiAccountsStatus | undefined> {
  try {
    return await readUserAiAccounts(signal);
  } catch (error) {
    if (!signal.aborted && (await isOpenRouterConnected())) return undefined;
    throw error;
  }
}

async function isOpenRouterConnected(): Promise<boolean> {
  return (await readOpenRouterConnection().catch(() => null)) !== null;
}

/** What the user can do about a refusal of the free reader. All others pass. */
const MINIMAX_KINDS: Readonly<Partial<Record<MiniMaxRecipeError["code"], UserAiErrorKind>>> = {
  permission: "authentication",
  authentication: "authentication",
  "connection-changed": "authentication",
  "free-account": "authentication",
  limit: "limit",
  image: "invalid-input",
};

/** Why one of the user's own accounts could not read, or nothing for any other failure. */
export function describeAccountFailure(error: unknown): UserAiFailureInfo | undefined {
  if (error instanceof UserAiError) return error.info;
  if (error instanceof MiniMaxRecipeError) return describe(error, MINIMAX_KINDS[error.code]);
  if (error instanceof PoeReaderError)
    return describe(
      error,
      USER_AI_ERROR_KINDS.find((kind) => kind === error.kind),
    );
  if (error instanceof DriveReadFailure) {
    return describe(error, error.status === "recovery-required" ? "authentication" : undefined);
  }
  return undefined;
}

function describe(
  { code, message }: { readonly code: string; readonly message: string },
  kind: UserAiErrorKind = "unavailable",
): UserAiFailureInfo {
  return { kind, code, message };
}
