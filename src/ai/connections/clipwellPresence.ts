import { isFilledText, isRecord } from "../../base/guards";

export interface ClipwellPresence {
  readonly badge: "Use in browser" | "Installed" | "Checking" | "Not confirmed" | "Not used here";
  readonly message: string;
  readonly version?: string;
}

const PING_MS = 750;
const LONGEST_WAIT_MS = 3000;

const IN_SHELL: ClipwellPresence = {
  badge: "Use in browser",
  message:
    "Clipwell works in Chrome, Brave or Edge, outside this Windows app. In your browser, open a recipe website, choose Save to Provendi, then choose Provendi AI if asked. This app receives the recipe for review. There is no separate account to connect here; check the extension in the browser where you installed it.",
};
const UNSUPPORTED: ClipwellPresence = {
  badge: "Not used here",
  message: "Clipwell is for Brave, Chrome or Edge on a computer. On a phone or tablet, use Share → Provendi instead.",
};
const SILENT: ClipwellPresence = {
  badge: "Not confirmed",
  message:
    "Clipwell did not respond in this browser window. If it is already installed, open its browser button to check it; it may be in another browser profile or unable to report to this Provendi page. Otherwise, install it from the official Chrome Web Store, then return and select Check Again.",
};

/** Asks the extension, which hears what this page says to itself, and goes on listening. Gives the function that ends it. */
export function checkClipwellPresence(publish: (presence: ClipwellPresence) => void): () => void {
  const agent = navigator.userAgent;
  const isShell = /ProvendiWindows\/|ProvendiAIWindows/i.test(agent);
  const isSupported = /(?:Chrome|Chromium|Edg)\//i.test(agent) && !/Android|iPhone|iPad|iPod/i.test(agent);
  if (isShell || !isSupported) {
    publish(isShell ? IN_SHELL : UNSUPPORTED);
    return () => {};
  }

  const requestId = `connections-${crypto.randomUUID()}`;
  const ping = () => {
    const message = { source: "provendi-app", type: "PROVENDI_CLIPWELL_PING", requestId };
    window.postMessage(message, location.origin);
  };
  let isInstalled = false;
  const hear = ({ source, origin, data }: MessageEvent) => {
    if (source !== window || origin !== location.origin || !isRecord(data)) return;
    const isAnswer = data.source === "provendi-clipwell" && data.type === "PROVENDI_CLIPWELL_READY";
    if (!isAnswer || data.requestId !== requestId || !isFilledText(data.version)) return;
    isInstalled = true;
    clearInterval(pings);
    const version = data.version.trim();
    publish({
      badge: "Installed",
      version,
      message: `Clipwell ${version} is installed and working in this browser.`,
    });
  };

  const listening = new AbortController();
  const { signal } = listening;
  window.addEventListener("message", hear, { signal });
  window.addEventListener("focus", ping, { signal });
  document.addEventListener("visibilitychange", () => document.visibilityState !== "hidden" && ping(), { signal });
  publish({ badge: "Checking", message: "Checking this browser for Clipwell…" });
  const pings = setInterval(ping, PING_MS);
  // An answer after this still counts: the extension may be installed only now.
  const limit = setTimeout(() => {
    clearInterval(pings);
    if (!isInstalled) publish(SILENT);
  }, LONGEST_WAIT_MS);
  ping();
  return () => {
    listening.abort();
    clearInterval(pings);
    clearTimeout(limit);
  };
}
