import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";

/** Whether OpenRouter may cost the user money on this device. */
export type OpenRouterUsagePolicy = "free-only" | "allow-paid";

const OPENROUTER_USAGE_POLICY_KEY = STORAGE_KEYS.openRouterUsagePolicy;

/** Only the very text that stands for consent counts as such. */
export function readOpenRouterUsagePolicy(): OpenRouterUsagePolicy {
  return getDeviceStore()?.getItem(OPENROUTER_USAGE_POLICY_KEY) === "allow-paid" ? "allow-paid" : "free-only";
}

export function isPaidOpenRouterUseAllowed(): boolean {
  return readOpenRouterUsagePolicy() === "allow-paid";
}

export function writeOpenRouterUsagePolicy(policy: OpenRouterUsagePolicy): void {
  getDeviceStore()?.setItem(OPENROUTER_USAGE_POLICY_KEY, policy);
}

/** Back to free models. Needs no room in the store, so it can't be refused. */
export function resetOpenRouterUsagePolicy(): void {
  getDeviceStore()?.removeItem(OPENROUTER_USAGE_POLICY_KEY);
}
