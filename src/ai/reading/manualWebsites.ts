import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";

/** A chat website that people can ask by hand, signed in there with an account of their own. */
export interface ManualAiWebsite {
  readonly id: string;
  readonly name: string;
  /** Empty where the address is typed. */
  readonly url: string;
}

export const OTHER_WEBSITE_ID = "other";

export const MANUAL_AI_WEBSITES: readonly ManualAiWebsite[] = [
  { id: "chatgpt", name: "ChatGPT", url: "https://chatgpt.com/" },
  { id: "claude", name: "Claude", url: "https://claude.ai/new" },
  { id: "gemini", name: "Gemini", url: "https://gemini.google.com/app" },
  { id: "copilot", name: "Microsoft Copilot", url: "https://copilot.microsoft.com/" },
  { id: "perplexity", name: "Perplexity", url: "https://www.perplexity.ai/" },
  { id: "deepseek", name: "DeepSeek", url: "https://chat.deepseek.com/" },
  { id: "qwen", name: "Qwen", url: "https://chat.qwen.ai/" },
  { id: OTHER_WEBSITE_ID, name: "Other AI website", url: "" },
];

const PROVIDER_KEY = STORAGE_KEYS.manualWebsite;
const OTHER_URL_KEY = STORAGE_KEYS.manualWebsiteAddress;

export function readManualAiWebsiteProvider(): string {
  const stored = getDeviceStore()?.getItem(PROVIDER_KEY);
  return findManualAiWebsite(stored ?? "").id;
}

export function writeManualAiWebsiteProvider(id: string): void {
  getDeviceStore()?.setItem(PROVIDER_KEY, id);
}

/** The website of an id, or the first of all. */
export function findManualAiWebsite(id: string): ManualAiWebsite {
  return MANUAL_AI_WEBSITES.find((website) => website.id === id) ?? MANUAL_AI_WEBSITES[0]!;
}

export function readManualAiWebsiteOtherUrl(): string {
  return getDeviceStore()?.getItem(OTHER_URL_KEY) ?? "";
}

/** An address with a password in it is never opened, so it isn't kept either. */
export function writeManualAiWebsiteOtherUrl(typed: string): void {
  const address = typed.trim();
  const hasPassword = URL.canParse(address) && new URL(address).password !== "";
  if (address && !hasPassword) getDeviceStore()?.setItem(OTHER_URL_KEY, address);
  else getDeviceStore()?.removeItem(OTHER_URL_KEY);
}

/** The address to open. Throws a sentence for the user where it can't be opened safely. */
export function validateManualAiWebsiteUrl(typed: string): string {
  const address = typed.trim();
  if (!address) throw new Error("Enter the AI website address first.");
  if (!URL.canParse(address)) throw new Error("Enter a complete secure website address beginning with https://.");
  const url = new URL(address);
  if (url.protocol !== "https:") throw new Error("Only secure https:// AI website addresses can be opened.");
  if (url.username || url.password) {
    throw new Error("Website addresses containing a username or password are not allowed.");
  }
  return url.href;
}
