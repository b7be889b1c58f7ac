/*
 * Asks Gemini over HTTP for two things: the models that a key can use, and the text in a set of
 * photos. Both go through `ask`, which sends one request with a deadline and gives back a JSON
 * record or throws a UserAiError. What comes back is unknown data, so guards take it apart before
 * it is used. The order of the model list matters: the caller reads with its first entry when the
 * page names no model.
 */
import { CANCELLED, UserAiError, type UserAiFailureInfo } from "../../../src/ai/accounts/accountFailure";
import { GEMINI_RECIPE_MODELS } from "../../../src/ai/accounts/geminiModels";
import { RECIPE_TRANSCRIPTION_PROMPT } from "../../../src/ai/accounts/transcriptionPrompt";
import { isListOf, isRecord, isText, membersOf, type PlainRecord, parseJson } from "../../../src/base/guards";
import { readGeminiFailure } from "./geminiFailure";

export const GEMINI_ADDRESS = "https://generativelanguage.googleapis.com";

/**
 * An end for the case that the service keeps naming another page. What was gathered until then
 * still counts.
 */
const MOST_PAGES = 20;
const LONGEST_CHECK_MS = 12_000;
/** A little less than the page waits. */
const LONGEST_READING_MS = 120_000;

interface GeminiAccess {
  /** The service's address. */
  readonly address: string;
  /** The user's own. It only ever travels in a header. */
  readonly key: string;
  readonly now: () => number;
  readonly signal?: AbortSignal;
}

/** The models that can read recipes with this key. Fails where Google doesn't accept it. */
export async function listGeminiModels(access: GeminiAccess): Promise<readonly string[]> {
  const offered: string[] = [];
  let page = "";
  for (let pages = 0; pages < MOST_PAGES; pages += 1) {
    const query = page && `?pageToken=${encodeURIComponent(page)}`;
    const { models, nextPageToken } = await ask(access, `/v1beta/models${query}`, LONGEST_CHECK_MS);
    offered.push(...(Array.isArray(models) ? models.flatMap(readReadingModel) : []));
    if (!isText(nextPageToken) || !nextPageToken) break;
    page = nextPageToken;
  }
  // The filter goes through our own list, so the result keeps that order, whatever order Google
  // answers in.
  const known = GEMINI_RECIPE_MODELS.filter((model) => offered.includes(model));
  return known.length > 0 ? known : chooseUnknownModel(offered);
}

/** Has one model read the photos, which are data URLs. */
export async function readWithGemini(access: GeminiAccess, model: string, photos: readonly string[]): Promise<string> {
  const images = photos.map((photo) => {
    // `data:image/jpeg;base64,AAAA` splits into `data:image/jpeg` and `AAAA`, and cutting off
    // `data:` leaves `image/jpeg`.
    const [type = "", data = ""] = photo.split(";base64,", 2);
    return { inlineData: { mimeType: type.slice("data:".length), data } };
  });
  const answer = await ask(access, `/v1beta/models/${model}:generateContent`, LONGEST_READING_MS, {
    contents: [{ role: "user", parts: [...images, { text: RECIPE_TRANSCRIPTION_PROMPT }] }],
  });
  return readText(answer);
}

async function ask(
  { address, key, now, signal }: GeminiAccess,
  path: string,
  longestMs: number,
  body?: object,
): Promise<PlainRecord> {
  // The clock starts before the connection and covers the body too, because `response.text()` ends
  // with the same signal.
  const timeout = AbortSignal.timeout(longestMs);
  try {
    // A redirect counts as an error: following one could carry the key's header to another
    // address.
    const response = await fetch(address + path, {
      method: body ? "POST" : "GET",
      headers: { "x-goog-api-key": key, ...(body && { "Content-Type": "application/json" }) },
      body: body && JSON.stringify(body),
      redirect: "error",
      signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
    });
    const answer = parseJson(await response.text());
    if (!response.ok) throw readGeminiFailure(response.status, answer, response.headers.get("retry-after"), now());
    if (!isRecord(answer)) throw failure(UNREADABLE);
    return answer;
  } catch (error) {
    // Failures that already have their name pass through. The caller's own ending is looked at
    // before the timeout, so a cancelled reading is told as cancelled even if its time has run out
    // as well.
    if (error instanceof UserAiError) throw error;
    if (signal?.aborted) throw failure(CANCELLED);
    throw failure(timeout.aborted ? TOO_SLOW : UNREACHABLE);
  }
}

/**
 * Gives a list of one or none, so that `flatMap` drops what doesn't fit. `models/gemini-4-flash`
 * becomes `gemini-4-flash`. The pattern keeps slashes, colons and blanks out of the id.
 */
function readReadingModel(entry: unknown): readonly string[] {
  if (!isRecord(entry) || !isText(entry.name)) return [];
  const methods = entry.supportedGenerationMethods;
  const id = entry.name.replace(/^models\//, "");
  const reads = isListOf(methods, isText) && methods.includes("generateContent");
  return reads && /^[\w.-]{1,100}$/.test(id) ? [id] : [];
}

/** Models that draw, speak or only take text. */
const OTHER_USES = /image|tts|audio|live|embed|robotics|computer|research|learnlm/;

/** Google renames its models. Of those that we don't know yet, the newest quick one reads. */
function chooseUnknownModel(offered: readonly string[]): readonly string[] {
  const readers = offered.filter((id) => id.startsWith("gemini-") && !OTHER_USES.test(id));
  const isQuick = (id: string) => Number(id.includes("flash"));
  // `gemini-4.5-flash` gives 4.5. A name without a number there gives NaN, which would upset the
  // sorting, so it becomes 0.
  const version = (id: string) => Number.parseFloat(id.slice("gemini-".length)) || 0;
  // Quick comes before new: of `gemini-4-pro`, `gemini-4.5-flash` and `gemini-4-flash` the second
  // is taken, and a pro model only where no flash is offered.
  return readers.sort((a, b) => isQuick(b) - isQuick(a) || version(b) - version(a)).slice(0, 1);
}

/** Only an answer that came to its end is a recipe: half of one would look like a short recipe. */
function readText({ candidates }: PlainRecord): string {
  const [candidate] = Array.isArray(candidates) ? candidates : [];
  const { finishReason, content } = membersOf(candidate);
  // A missing reason counts as withheld, like any other end but these two.
  if (finishReason !== "STOP") throw failure(finishReason === "MAX_TOKENS" ? TOO_LONG : WITHHELD);
  const parts = isRecord(content) && Array.isArray(content.parts) ? content.parts : [];
  // Parts marked as thought are the model's reasoning and would otherwise stand in the recipe.
  const text = parts.flatMap((part) => (isRecord(part) && isText(part.text) && !part.thought ? part.text : []));
  if (!text.join("").trim()) throw failure(EMPTY);
  return text.join("");
}

const failure = (info: UserAiFailureInfo) => new UserAiError({ ...info, provider: "gemini" });

/**
 * This failure and those below have a kind that `lastingError` passes over, so they leave no trace
 * in the account's condition.
 */
const UNREADABLE: UserAiFailureInfo = {
  kind: "unavailable",
  code: "provider-response",
  message: "Google's answer could not be read. Your photos are saved. Try again.",
};
const TOO_SLOW: UserAiFailureInfo = {
  kind: "unavailable",
  code: "reading_timeout",
  message: "Gemini took too long. Your photos are saved. Try again.",
};
const UNREACHABLE: UserAiFailureInfo = {
  kind: "unavailable",
  code: "provider-unreachable",
  message: "Google could not be reached. Check the internet connection and try again.",
};
const TOO_LONG: UserAiFailureInfo = {
  kind: "unavailable",
  code: "answer-cut-off",
  message: "Gemini's answer was cut off before its end. Your photos are saved. Try fewer pages at a time.",
};
const WITHHELD: UserAiFailureInfo = {
  kind: "unavailable",
  code: "answer-withheld",
  message: "Gemini doesn't give out this text. Let another account read it, or type it in under Add Recipe.",
};
const EMPTY: UserAiFailureInfo = {
  kind: "unavailable",
  code: "answer-empty",
  message: "Gemini found no text in these photos. Your photos are saved.",
};
