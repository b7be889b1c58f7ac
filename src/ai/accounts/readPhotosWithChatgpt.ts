import { isUserAiIdentifier, UserAiError, type UserAiFailureInfo } from "./accountFailure";
import { type AccountTranscription, type ChatgptPhotoKind, isPhotoKind } from "./accountStatus";
import { latestUserAiRetryTime } from "./accountTimes";
import { areReadablePhotos } from "./photoBody";
import { requestTranscription } from "./transcription";
import { readUserAiAccounts } from "./userAccounts";

/** Reads photos of a product or of a till slip with the ChatGPT account that is chosen on this device. */
export async function transcribePhotoWithChatgpt(
  kind: ChatgptPhotoKind,
  accountId: string,
  photos: readonly string[],
  signal?: AbortSignal,
): Promise<AccountTranscription> {
  const isValid = isUserAiIdentifier(accountId) && isPhotoKind(kind) && (await areReadablePhotos(photos));
  if (!isValid) {
    throw failure("invalid-input", "invalid-images", "Choose one to eight photos within the photo size limit.");
  }
  const { supported, photoKinds, accounts } = await readUserAiAccounts(signal);
  if (!supported || !photoKinds?.includes(kind)) {
    const message = "Update Provendi to read these photos with ChatGPT. Your photos are saved.";
    throw failure("unsupported", "app-update-required", message);
  }
  const account = accounts.find(({ id, provider }) => id === accountId && provider === "chatgpt");
  if (!account?.connected || !account.canRead) {
    const message = "Enable your ChatGPT plan in Account & Connections. Your photos are saved.";
    throw failure("authentication", "account-setup-required", message, { provider: "chatgpt" });
  }
  const { lastError } = account;
  const retryTime = latestUserAiRetryTime(account);
  if (retryTime === undefined ? lastError?.kind === "limit" : retryTime > Date.now()) {
    const message = lastError?.message ?? "ChatGPT asks you to wait before reading again. Your photos are saved.";
    throw failure(lastError?.kind ?? "unavailable", lastError?.code ?? "account-unavailable", message, {
      provider: "chatgpt",
      retryAt: account.retryAt ?? lastError?.retryAt,
      resetAt: account.resetAt ?? lastError?.resetAt,
    });
  }
  if (signal?.aborted) throw failure("cancelled", "cancelled", "Photo reading was cancelled.");
  const read = await requestTranscription({ fields: { action: "transcribe-photo", kind }, account, photos, signal });
  return { ...read, text: read.text.trim() };
}

function failure(
  kind: UserAiFailureInfo["kind"],
  code: string,
  message: string,
  more: Partial<UserAiFailureInfo> = {},
): UserAiError {
  return new UserAiError({ kind, code, message, ...more });
}
