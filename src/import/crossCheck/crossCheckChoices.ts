import type { ModelAccess, ReasoningEffort } from "../../ai/connections/modelChoice";
import { isPaidOpenRouterUseAllowed } from "../../ai/connections/usagePolicy";
import { isOneOf } from "../../base/guards";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";

/** Whom this device asks for a second opinion. */
export interface CrossCheckChoices {
  readonly access: ModelAccess;
  readonly reasoning: ReasoningEffort;
  /** Represents its family; empty where the families take turns. */
  readonly preferredModel: string;
}

/** While nothing may cost money, only free models can be chosen. */
export const MODEL_ACCESS: readonly (readonly [ModelAccess, string])[] = [
  ["free-only", "Free models only"],
  ["free-then-paid", "Free first, then my paid credit"],
  ["paid-only", "My paid credit only"],
];
export const REASONING_LEVELS: readonly (readonly [ReasoningEffort, string])[] = [
  ["none", "Standard extraction"],
  ["low", "Low reasoning"],
  ["medium", "Medium reasoning"],
  ["high", "High reasoning"],
];

const KEYS = {
  access: STORAGE_KEYS.recipeCheckAccess,
  reasoning: STORAGE_KEYS.recipeCheckReasoning,
  preferredModel: STORAGE_KEYS.recipeCheckModel,
} as const satisfies Record<keyof CrossCheckChoices, string>;

export function readCrossCheckChoices(): CrossCheckChoices {
  const read = (name: keyof typeof KEYS) => getDeviceStore()?.getItem(KEYS[name]) ?? "";
  const choose = <Value extends string>(stored: string, known: readonly (readonly [Value, string])[]) => {
    const values = known.map(([value]) => value);
    return isOneOf(stored, values) ? stored : values[0]!;
  };
  return {
    access: isPaidOpenRouterUseAllowed() ? choose(read("access"), MODEL_ACCESS) : "free-only",
    reasoning: choose(read("reasoning"), REASONING_LEVELS),
    preferredModel: read("preferredModel"),
  };
}

export function writeCrossCheckChoice(name: keyof CrossCheckChoices, value: string): void {
  if (value) getDeviceStore()?.setItem(KEYS[name], value);
  else getDeviceStore()?.removeItem(KEYS[name]);
}
