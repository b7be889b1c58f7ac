import { isRecord, isText, membersOf, type PlainRecord, parseJson } from "../../base/guards";
import { writeLongJsonText } from "../../base/longJsonText";
import { memoizeByObject } from "../../base/memo";
import { LONGEST_ANSWER, RECIPE_READING_PROMPT } from "../reading/recipeAnswer";
import { readOpenRouterConnection } from "./connection";
import type { ReasoningEffort } from "./modelChoice";
import { clearOpenRouterModelCache } from "./modelList";
import { openRouterAddress } from "./openRouterAddress";
import { classifyOpenRouterError, OpenRouterRequestError } from "./openRouterError";
import { isOpenRouterModelId, type OpenRouterModel } from "./openRouterModel";
import { isPaidOpenRouterUseAllowed } from "./usagePolicy";

export interface OpenRouterCompletionRequest {
  readonly model: OpenRouterModel;
  readonly prompt: string;
  /** What the text evidence is called. */
  readonly sourceLabel: string;
  readonly sourceText: string;
  /** In the order in which they were taken. */
  readonly imageDataUrls: readonly string[];
  readonly maxTokens: number;
  readonly reasoningEffort: ReasoningEffort;
  /** A strict JSON schema for the answer. */
  readonly responseSchema?: { readonly name: string; readonly schema: object };
  /** How OpenRouter orders the model's providers, such as "latency". */
  readonly providerSort?: string;
  readonly signal: AbortSignal;
}

export interface OpenRouterCompletionResult {
  /** The model that really answered. */
  readonly actualModelId: string;
  readonly rawResponse: string;
}

const MOST_IMAGES = 12;
const LONGEST_SOURCE = 80_000;
const [FEWEST_TOKENS, MOST_TOKENS] = [512, 12_000];
const RECIPE_TOKENS = 6144;

/** Sends one request with all its evidence. What comes back is the answer's text; nothing is tried twice. */
export async function requestOpenRouterCompletion(
  request: OpenRouterCompletionRequest,
): Promise<OpenRouterCompletionResult> {
  if (request.model.access !== "free" && !isPaidOpenRouterUseAllowed()) {
    throw new Error(
      "Paid OpenRouter models are blocked on this device. Use a free model, or explicitly allow paid AI use under Account & Connections.",
    );
  }
  if (request.imageDataUrls.length > MOST_IMAGES) {
    throw new Error(
      "This review contains more than 12 source images. No image was sent because Provendi will not silently omit evidence.",
    );
  }
  const connection = await readOpenRouterConnection();
  if (!connection) throw new Error("OpenRouter is not connected on this device.");
  const response = await postChat(connection.key, await composeBody(request), request.signal);
  return readAnswer(parseJson(await response.text()), response);
}

export function postChat(key: string, body: BodyInit, signal: AbortSignal | undefined): Promise<Response> {
  return fetch(openRouterAddress("/api/v1/chat/completions"), {
    method: "POST",
    headers: { Authorization: `Bearer ${key}`, "Content-Type": "application/json", "X-Title": "Provendi" },
    cache: "no-store",
    signal,
    body,
  });
}

export function requestOpenRouterRecipeAnswer(
  request: Omit<OpenRouterCompletionRequest, "prompt" | "sourceLabel" | "maxTokens">,
): Promise<OpenRouterCompletionResult> {
  const reading = { prompt: RECIPE_READING_PROMPT, sourceLabel: "SOURCE TEXT", maxTokens: RECIPE_TOKENS };
  return requestOpenRouterCompletion({ ...request, ...reading });
}

async function composeBody(request: OpenRouterCompletionRequest): Promise<Blob> {
  const { model, responseSchema, providerSort, reasoningEffort } = request;
  const source = request.sourceText.trim().slice(0, LONGEST_SOURCE);
  const text = source
    ? `${request.prompt}\n\n${request.sourceLabel} (the only text evidence):\n${source}`
    : request.prompt;
  const settings = {
    model: model.id,
    temperature: 0,
    stream: false,
    max_tokens: Math.min(Math.max(Math.round(request.maxTokens), FEWEST_TOKENS), MOST_TOKENS),
    ...(responseSchema
      ? { response_format: { type: "json_schema", json_schema: { ...responseSchema, strict: true } } }
      : model.supportsJsonOutput && { response_format: { type: "json_object" } }),
    ...(reasoningEffort !== "none" && { reasoning: { effort: reasoningEffort, exclude: true } }),
    ...((providerSort || responseSchema) && {
      provider: { sort: providerSort, require_parameters: responseSchema && true },
      usage: { include: true },
    }),
  };
  return new Blob([
    `{"messages":[{"role":"user","content":[${JSON.stringify({ type: "text", text })}`,
    await writeImages(request.imageDataUrls),
    `]}],${JSON.stringify(settings).slice(1)}`,
  ]);
}

/**
 * The photos' part of a request. They are many megabytes, and several models get the same ones: so it is written once
 * for each list of photos.
 */
const writeImages = memoizeByObject(async (urls: readonly string[]): Promise<Blob> => {
  const parts: Blob[] = [];
  for (const [index, url] of urls.entries()) {
    const caption = JSON.stringify({ type: "text", text: `Source image ${index + 1}, in capture order:` });
    const written = await writeLongJsonText(url);
    parts.push(new Blob([`,${caption},{"type":"image_url","image_url":{"url":"`, written, `"}}`]));
  }
  return new Blob(parts);
});

function readAnswer(body: unknown, response: Response): OpenRouterCompletionResult {
  const answer = membersOf(body);
  const choice = firstChoice(answer);
  // Some errors come with a good status, in the body or in the choice.
  if (!response.ok || !isRecord(body) || answer.error || choice.error) {
    clearOpenRouterModelCache();
    const facts = { responseStatus: response.status, retryAfter: response.headers.get("Retry-After") };
    throw new OpenRouterRequestError(classifyOpenRouterError(body, facts));
  }
  if (!isOpenRouterModelId(answer.model)) throw new Error("OpenRouter did not identify the model that answered.");
  const reason = choice.finish_reason;
  if (isText(reason) && !["", "stop", "end_turn"].includes(reason)) {
    throw new Error(`The model answer was incomplete (${reason}).`);
  }
  const rawResponse = readContent(isRecord(choice.message) ? choice.message.content : undefined);
  if (!rawResponse || rawResponse.length > LONGEST_ANSWER) {
    throw new Error("The model returned an empty or oversized answer.");
  }
  return { actualModelId: answer.model, rawResponse };
}

export function firstChoice({ choices }: PlainRecord): PlainRecord {
  const [first] = Array.isArray(choices) ? choices : [];
  return membersOf(first);
}

export function readContent(content: unknown): string {
  if (isText(content)) return content.trim();
  const parts = Array.isArray(content) ? content : [];
  return parts
    .flatMap((part) => (isRecord(part) && isText(part.text) ? part.text : []))
    .join("\n")
    .trim();
}
