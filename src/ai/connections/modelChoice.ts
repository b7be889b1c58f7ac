import { isFiniteNumber, isRecord, parseJson } from "../../base/guards";
import { compareNames } from "../../base/order";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import type { OpenRouterModel } from "./openRouterModel";

/** Which models may be asked: while paid use isn't allowed, only free ones. */
export type ModelAccess = "free-only" | "paid-only" | "free-then-paid";
export type ReasoningEffort = "none" | "minimal" | "low" | "medium" | "high";

const OPENROUTER_MODEL_ROTATION_KEY = STORAGE_KEYS.openRouterRotation;

/** The models that fit, the best choice first: free before paid, then the family that has rested longest. */
export function rankEligibleOpenRouterModels(
  models: readonly OpenRouterModel[],
  access: ModelAccess,
  effort: ReasoningEffort,
): OpenRouterModel[] {
  const lastUsed = readModelFamilyRotation();
  const costOf = (model: OpenRouterModel) => (access === "free-then-paid" && model.access !== "free" ? 1 : 0);
  const restOf = (model: OpenRouterModel) => lastUsed.get(model.family) ?? 0;
  const isAllowed = (model: OpenRouterModel) =>
    access === "free-then-paid" || model.access === (access === "free-only" ? "free" : "user-account");
  return models
    .filter((model) => isAllowed(model) && (effort === "none" || model.supportsReasoning))
    .sort((a, b) => costOf(a) - costOf(b) || restOf(a) - restOf(b) || compareNames(a.name, b.name));
}

/** Models of different families in the given order, a preferred one first. */
export function pickDistinctFamilyModels(
  models: readonly OpenRouterModel[],
  count: number,
  skippedFamilies: ReadonlySet<string> = new Set(),
  preferredId?: string,
): OpenRouterModel[] {
  const preferred = models.filter(({ id }) => id === preferredId);
  const taken = new Map<string, OpenRouterModel>();
  for (const model of [...preferred, ...models]) {
    if (taken.size >= count) break;
    if (!skippedFamilies.has(model.family) && !taken.has(model.family)) taken.set(model.family, model);
  }
  return [...taken.values()];
}

export function pickOneModelPerFamily(models: readonly OpenRouterModel[], preferredId?: string): OpenRouterModel[] {
  return pickDistinctFamilyModels(models, Number.POSITIVE_INFINITY, undefined, preferredId);
}

/** When each family was last chosen. */
function readModelFamilyRotation(): ReadonlyMap<string, number> {
  const stored = parseJson(getDeviceStore()?.getItem(OPENROUTER_MODEL_ROTATION_KEY) ?? "");
  const entries = isRecord(stored) ? Object.entries(stored) : [];
  return new Map(entries.filter((entry): entry is [string, number] => isFiniteNumber(entry[1])));
}

/** Lets the chosen families rest next time. */
export function recordModelFamilyUse(chosen: readonly OpenRouterModel[]): void {
  const now = Date.now();
  const used = chosen.map(({ family }, index) => [family, now + index] as const);
  const rotation = Object.fromEntries([...readModelFamilyRotation(), ...used]);
  getDeviceStore()?.setItem(OPENROUTER_MODEL_ROTATION_KEY, JSON.stringify(rotation));
}
