import { isRecord, type PlainRecord } from "../../../base/guards";
import { openRouterAddress } from "../../connections/openRouterAddress";
import { MINIMAX_RECIPE_MODEL_ID } from "./miniMaxChecks";
import { MiniMaxRecipeError, refuseUnless } from "./miniMaxError";

interface Place {
  readonly path: string;
  readonly mostBytes: number;
}

/** Nothing else is ever asked, and none of them may answer at length. */
const PLACES = {
  key: { path: "/api/v1/key", mostBytes: 262_144 },
  endpoints: { path: `/api/v1/models/${MINIMAX_RECIPE_MODEL_ID}/endpoints`, mostBytes: 2_097_152 },
  chat: { path: "/api/v1/chat/completions", mostBytes: 262_144 },
} as const satisfies Record<string, Place>;

interface ReaderRequest {
  readonly signal: AbortSignal;
  /** Only where the place has to know the account. */
  readonly key?: string;
  readonly body?: Blob;
}

export type HttpClient = (address: string, options: RequestInit) => Promise<Response>;

/** Asks one of the reader's places, once, and gives the object that it answers with. */
export async function fetchApprovedReaderAddress(
  httpClient: HttpClient,
  name: keyof typeof PLACES,
  { signal, key, body }: ReaderRequest,
): Promise<PlainRecord> {
  const { path, mostBytes } = PLACES[name];
  const address = openRouterAddress(path);
  let response: Response;
  try {
    response = await httpClient(address, {
      method: body ? "POST" : "GET",
      headers: {
        ...(key && { Authorization: `Bearer ${key}` }),
        ...(body && { "Content-Type": "application/json" }),
      },
      ...(body && { body }),
      signal,
      redirect: "error",
      cache: "no-store",
      credentials: "omit",
    });
  } catch {
    signal.throwIfAborted();
    const offline = "The recipe reader could not connect. Your photos are kept; try again when online.";
    throw new MiniMaxRecipeError("offline", offline);
  }
  try {
    const isDirect = response.url === address && !response.redirected;
    refuseUnless(isDirect, "endpoint", "An unapproved reader address was blocked.");
    if (response.status !== 200) throw refusalOf(response.status);
    refuseUnless(Number(response.headers.get("Content-Length") ?? 0) <= mostBytes, "response", INCOMPLETE);
    return readObject(await readText(response, mostBytes, signal));
  } catch (error) {
    if (!response.bodyUsed) void response.body?.cancel().catch(() => undefined);
    throw error;
  }
}

function refusalOf(status: number): MiniMaxRecipeError {
  switch (status) {
    case 401:
      return new MiniMaxRecipeError("authentication", "Your OpenRouter connection expired. Connect again.");
    case 402:
      return new MiniMaxRecipeError("price", "Free recipe reading was not allowed. No paid reader will be used.");
    case 429:
      return new MiniMaxRecipeError(
        "limit",
        "The free recipe reader is busy or at its limit. Your photos are kept; nothing will be retried automatically.",
      );
    default:
      return new MiniMaxRecipeError(
        "provider",
        "The free recipe reader is unavailable. Your photos are kept; no other reader will be used.",
      );
  }
}

const INCOMPLETE = "The recipe reader returned an incomplete response. Your photos are kept.";

/** Counts while it reads: an answer without end is left as soon as it is too long. */
async function readText({ body }: Response, mostBytes: number, signal: AbortSignal): Promise<string> {
  refuseUnless(body, "response", INCOMPLETE);
  const reader = body.getReader();
  const decoder = new TextDecoder("utf-8", { fatal: true });
  let text = "";
  let bytes = 0;
  try {
    for (;;) {
      const { done, value } = await reader.read();
      signal.throwIfAborted();
      if (done) return text + decoder.decode();
      bytes += value.length;
      refuseUnless(bytes <= mostBytes, "response", "The recipe reader returned too much data. Your photos are kept.");
      text += decoder.decode(value, { stream: true });
    }
  } catch (error) {
    void reader.cancel().catch(() => undefined);
    signal.throwIfAborted();
    if (error instanceof MiniMaxRecipeError) throw error;
    throw new MiniMaxRecipeError("response", INCOMPLETE);
  }
}

function readObject(text: string): PlainRecord {
  let answer: unknown;
  try {
    answer = JSON.parse(text);
  } catch {
    throw new MiniMaxRecipeError("response", INCOMPLETE);
  }
  const isWhole = isRecord(answer) && !("error" in answer);
  refuseUnless(isWhole, "response", "The recipe reader did not return a complete answer. Your photos are kept.");
  return answer as PlainRecord;
}
