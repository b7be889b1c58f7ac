import { isFiniteNumber, isRecord, isText, membersOf } from "../../base/guards";
import { classifyModelFamily } from "./modelFamily";

/** A model that the user's account may use. */
export interface OpenRouterModel {
  readonly id: string;
  readonly name: string;
  readonly family: string;
  /** "user-account" is billed to the user. */
  readonly access: "free" | "user-account";
  readonly supportsImages: boolean;
  readonly supportsReasoning: boolean;
  readonly supportsTools: boolean;
  readonly supportsJsonOutput: boolean;
}

const EXCLUDED_OPENROUTER_MODEL_IDS: ReadonlySet<string> = new Set([
  "thinkingmachines/inkling:free",
  "thinkingmachines/inkling-small:free",
]);
/** They judge texts instead of reading them. */
const SAFETY_MODEL = /moderation|content.?safety|safeguard|llama.?guard|prompt.?guard|guardrail|shieldgemma/;
const PRICES = ["prompt", "completion", "image", "request", "internal_reasoning"];

/** One entry of the provider's list, or undefined where it can't read a recipe or its price is unknown. */
export function parseOpenRouterModel(entry: unknown): OpenRouterModel | undefined {
  if (!isRecord(entry)) return undefined;
  const id = isText(entry.id) ? entry.id.trim() : "";
  const name = (isText(entry.name) && entry.name.trim()) || id;
  if (!isOpenRouterModelId(id) || EXCLUDED_OPENROUTER_MODEL_IDS.has(id.toLowerCase())) return undefined;
  if (SAFETY_MODEL.test(`${id} ${name}`.toLowerCase())) return undefined;

  const architecture = membersOf(entry.architecture);
  const inputs = readWords(architecture.input_modalities);
  if (!inputs.has("text") || !readWords(architecture.output_modalities).has("text")) return undefined;

  const pricing = membersOf(entry.pricing);
  const [prompt, completion, ...others] = PRICES.map((price) => readPrice(pricing[price]));
  if (prompt === undefined || completion === undefined) return undefined;
  const isFree = id.toLowerCase().endsWith(":free");
  if (isFree && [prompt, completion, ...others].some((price) => price)) return undefined;

  const parameters = readWords(entry.supported_parameters);
  return Object.freeze({
    id,
    name,
    family: classifyModelFamily(id),
    access: isFree ? "free" : "user-account",
    supportsImages: inputs.has("image"),
    supportsReasoning: parameters.has("reasoning"),
    supportsTools: parameters.has("tools"),
    supportsJsonOutput: parameters.has("response_format"),
  });
}

/** The provider's own "openrouter/" models pass a request on to any other, so none of them can be held to its word. */
export function isOpenRouterModelId(value: unknown): value is string {
  return isText(value) && /^[\w.-]{1,100}\/[\w.:-]{1,150}$/.test(value) && !/^openrouter\//i.test(value);
}

function readWords(value: unknown): ReadonlySet<string> {
  return new Set(Array.isArray(value) ? value.filter(isText).map((word) => word.toLowerCase()) : []);
}

function readPrice(value: unknown): number | undefined {
  const price = isText(value) && value.trim() !== "" ? Number(value) : value;
  return isFiniteNumber(price) && price >= 0 ? price : undefined;
}
