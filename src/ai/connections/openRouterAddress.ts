/** Where OpenRouter is. A build for tests by hand may name a stand-in. */
const OPENROUTER = import.meta.env?.VITE_OPENROUTER_URL?.trim() || "https://openrouter.ai";

export function openRouterAddress(path: string): string {
  return new URL(path, OPENROUTER).href;
}
