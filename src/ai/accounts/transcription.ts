import { isFilledText, type PlainRecord } from "../../base/guards";
import { UNREADABLE_ANSWER, UserAiError } from "./accountFailure";
import { LONGEST_TRANSCRIPTION_MS, sendUserAiRequest } from "./accountRequests";
import { type AccountTranscription, isModelId, type UserAiAccount } from "./accountStatus";
import { writePhotoRequest } from "./photoBody";

export const LONGEST_TRANSCRIPTION = 80_000;

interface TranscriptionRequest {
  readonly fields: { readonly action: string; readonly modelId?: string; readonly kind?: string };
  readonly account: UserAiAccount;
  readonly photos: readonly string[];
  readonly signal?: AbortSignal;
}

/** Has one account read the photos. Whoever stops waiting also stops the provider's work. */
export async function requestTranscription({
  fields,
  account,
  photos,
  signal,
}: TranscriptionRequest): Promise<AccountTranscription> {
  const requestId = crypto.randomUUID();
  const stop = () => cancelUserAiRequest(requestId).catch(() => undefined);
  const body = await writePhotoRequest({ ...fields, accountId: account.id, requestId }, "images", photos);
  signal?.addEventListener("abort", stop);
  try {
    const answer = await sendUserAiRequest({ body, signal, longestMs: LONGEST_TRANSCRIPTION_MS });
    return readTranscription(answer, account, requestId);
  } catch (error) {
    if (error instanceof UserAiError && error.code === "connection-timeout") await stop();
    throw error;
  } finally {
    signal?.removeEventListener("abort", stop);
  }
}

async function cancelUserAiRequest(requestId: string): Promise<void> {
  await sendUserAiRequest({ body: { action: "cancel-request", requestId } });
}

function readTranscription(answer: PlainRecord, account: UserAiAccount, requestId: string): AccountTranscription {
  const { text, modelId } = answer;
  const { id: accountId, provider } = account;
  const isOwn = answer.requestId === requestId && answer.accountId === accountId && answer.provider === provider;
  if (!isOwn || !isModelId(modelId) || !isFilledText(text) || text.length > LONGEST_TRANSCRIPTION) {
    throw new UserAiError(UNREADABLE_ANSWER);
  }
  return { text, provider, accountId, modelId, requestId };
}
