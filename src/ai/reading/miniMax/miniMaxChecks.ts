import { isFilledText, isFiniteNumber, isText, membersOf, type PlainRecord } from "../../../base/guards";
import { refuseUnless } from "./miniMaxError";

/** The one free model that is ever asked. */
export const MINIMAX_RECIPE_MODEL_ID = "minimax/minimax-m3.1-flash:free";
const PROVIDER_TAG = "minimax";
const PROVIDER_NAME = "Minimax";
const LONGEST_TRANSCRIPTION = 80_000;

/** Refuses a key that can't read for nothing, given what OpenRouter says of it. */
export function checkMiniMaxKeyStatus(data: unknown, now: number): void {
  const { usage, is_management_key, is_provisioning_key, expires_at, free_model_daily_requests } = membersOf(data);
  const unchecked = "Your OpenRouter connection could not be checked. Connect again.";
  refuseUnless(isFiniteNumber(usage) && usage >= 0, "authentication", unchecked);
  const isNormal = [is_management_key, is_provisioning_key].every((mark) => mark === undefined || mark === false);
  refuseUnless(isNormal, "authentication", "Use your normal OpenRouter account connection.");
  const isLasting = expires_at === undefined || expires_at === null || Date.parse(String(expires_at)) > now;
  refuseUnless(isLasting, "authentication", "Your OpenRouter connection expired. Connect again.");
  const isCounted = free_model_daily_requests === undefined || isAllowance(free_model_daily_requests);
  refuseUnless(isCounted, "free-account", "Your free allowance could not be checked.");
}

function isAllowance(value: unknown): boolean {
  const { used, limit, remaining } = membersOf(value);
  const counts = [used, limit, remaining];
  return (
    counts.every((count) => Number.isSafeInteger(count) && Number(count) >= 0) &&
    Number(used) + Number(remaining) <= Number(limit)
  );
}

/** Refuses the model unless MiniMax itself offers it once, and every kind of use costs nothing. */
export function checkMiniMaxModelEndpoint(data: unknown): void {
  const { id, architecture, endpoints } = membersOf(data);
  const { input_modalities, output_modalities } = membersOf(architecture);
  const isReader =
    id === MINIMAX_RECIPE_MODEL_ID &&
    includes(input_modalities, "image") &&
    includes(input_modalities, "text") &&
    includes(output_modalities, "text");
  const noReader = "This free recipe reader is unavailable. Your photos are kept.";
  refuseUnless(isReader && Array.isArray(endpoints), "model", noReader);

  const [endpoint, ...others] = endpoints.map(membersOf).filter(({ tag }) => tag === PROVIDER_TAG);
  const { model_id, status, provider_name = PROVIDER_NAME, pricing } = endpoint ?? {};
  const isOffered =
    others.length === 0 && model_id === MINIMAX_RECIPE_MODEL_ID && status === 0 && provider_name === PROVIDER_NAME;
  refuseUnless(isOffered, "provider", "The selected recipe reader is unavailable. No other provider will be used.");
  refuseUnless(isFree(membersOf(pricing)), "price", "Free recipe reading could not be verified. No photo was sent.");
}

/** What may have a price. Anything new might cost, so it refuses the reading. */
const PRICES = new Set([
  "prompt",
  "completion",
  "image",
  "request",
  "web_search",
  "internal_reasoning",
  "input_cache_read",
  "input_cache_write",
  "audio",
  "input_audio_cache",
  "output_audio",
]);

function isFree(pricing: PlainRecord): boolean {
  return (
    isZero(pricing.prompt) &&
    isZero(pricing.completion) &&
    Object.entries(pricing).every(([kind, price]) =>
      kind === "discount" ? price === 0 : PRICES.has(kind) && isZero(price),
    )
  );
}

const isZero = (price: unknown) => isText(price) && /^0(?:\.0+)?$/.test(price);

/** The text of an answer, once it is certain who gave it, that it cost nothing and that it is whole. */
export function readMiniMaxAnswer({ model, provider, usage, choices }: PlainRecord): string {
  const isMiniMax = model === MINIMAX_RECIPE_MODEL_ID && provider === PROVIDER_NAME;
  refuseUnless(isMiniMax, "model", "The reader returned a different model or provider. Your photos are kept.");
  const unsure = "Zero cost could not be confirmed. Stop and check this request in OpenRouter.";
  refuseUnless(membersOf(usage).cost === 0, "cost", unsure);

  const [choice, ...others] = Array.isArray(choices) ? choices.map(membersOf) : [];
  const isWhole = choice?.finish_reason === "stop" && others.length === 0;
  refuseUnless(isWhole, "incomplete", "The recipe reading was incomplete. Your original photos are kept.");
  const { role, content, tool_calls, function_call, refusal } = membersOf(choice.message);
  const isPlain =
    role === "assistant" && tool_calls === undefined && function_call === undefined && (refusal ?? "") === "";
  const unexpected = "The recipe reader returned an unexpected answer. Your photos are kept.";
  refuseUnless(isPlain && isFilledText(content) && content.length <= LONGEST_TRANSCRIPTION, "incomplete", unexpected);
  return content;
}

function includes(list: unknown, word: string): boolean {
  return Array.isArray(list) && list.includes(word);
}
