import { isBoolean, isRecord, type PlainRecord, parseJson } from "../../base/guards";
import { isTimeout, withTimeLimit } from "../../base/timeLimit";
import {
  CANCELLED,
  normalizeUserAiFailure,
  UNREADABLE_ANSWER,
  UserAiError,
  type UserAiFailureInfo,
} from "./accountFailure";

export const USER_AI_ENDPOINT = "/api/user-ai";
/** Only a page of the app's own can send it: pages of other sites would have to ask first. */
export const USER_AI_HEADER = "X-Provendi-User-Ai";
export const USER_AI_MARKER = "1";

const LONGEST_REQUEST_MS = 15_000;
export const LONGEST_TRANSCRIPTION_MS = 125_000;

const TOO_SLOW: UserAiFailureInfo = {
  kind: "unavailable",
  code: "connection-timeout",
  message: "The AI connection took too long. Try again.",
};
const UNREACHABLE: UserAiFailureInfo = {
  kind: "unavailable",
  code: "connection-unavailable",
  message: "The AI connection is unavailable. Check your internet connection and try again.",
};
const MISSING: UserAiFailureInfo = {
  kind: "unsupported",
  code: "app-update-required",
  message: "This app needs its connection update before these accounts can connect.",
};

interface RequestOptions {
  /** A record, or its JSON text. Without one, the request only reads. */
  readonly body?: object;
  readonly signal?: AbortSignal;
  readonly longestMs?: number;
}

/** Asks the app's server something about the user's accounts. Every failure is a `UserAiError`. */
export async function sendUserAiRequest(options: RequestOptions = {}): Promise<PlainRecord> {
  const { body, signal, longestMs = LONGEST_REQUEST_MS } = options;
  try {
    return await withTimeLimit(longestMs, signal, async (ending) => {
      const response = await fetchFromReader(USER_AI_ENDPOINT, body, ending);
      const answer = readAnswer(await response.text(), response);
      signal?.throwIfAborted();
      return answer;
    });
  } catch (error) {
    if (signal?.aborted) throw new UserAiError(CANCELLED);
    if (error instanceof UserAiError) throw error;
    throw new UserAiError(isTimeout(error) ? TOO_SLOW : UNREACHABLE);
  }
}

/** Reads from one of the server's readers, or sends it a body. Nothing of it is stored on the way. */
export function fetchFromReader(address: string, body: object | undefined, signal: AbortSignal): Promise<Response> {
  return fetch(address, {
    method: body ? "POST" : "GET",
    headers: { [USER_AI_HEADER]: USER_AI_MARKER, ...(body && { "Content-Type": "application/json" }) },
    body: body && (body instanceof Blob ? body : JSON.stringify(body)),
    cache: "no-store",
    credentials: "same-origin",
    redirect: "error",
    signal,
  });
}

function readAnswer(text: string, { ok, status }: Response): PlainRecord {
  const answer = parseJson(text);
  // A server without these accounts answers with its plain "Not found".
  if (answer === undefined && status === 404) throw new UserAiError(MISSING);
  if (!isRecord(answer) || answer.protocolVersion !== 1) throw new UserAiError(UNREADABLE_ANSWER);
  if (answer.ok === false) throw new UserAiError(normalizeUserAiFailure(answer.error));
  if (!ok || !isBoolean(answer.ok)) throw new UserAiError(UNREADABLE_ANSWER);
  return answer;
}
