/*
 * Renders the readiness of AI as a single line, with a button where the user can do something and
 * a note where OpenRouter credit would be spent. The status comes from the shared readiness store,
 * either overall or for OpenRouter alone, and picks the wording from a table. The button either
 * asks for another check or leads to the connections screen.
 */
import "./scanStatus.css";
import { useStore } from "zustand";
import type { Page } from "../../../shell/pagePart";
import { retryAiReadiness } from "../readiness";
import { type AiReadinessStatus, aiReadiness } from "../readinessStatus";
import { isPaidOpenRouterUseAllowed } from "../usagePolicy";
import { OPENROUTER_COSTS } from "./ConnectionServiceIcon";

/**
 * A line without an action gets no button, as for "checking", where waiting is enough.
 */
interface Line {
  readonly text: (name: string) => string;
  /** What the user can do about it. */
  readonly action?: (name: string) => string;
}

/**
 * Covers the statuses without "limited", which neither the overall status nor OpenRouter's can
 * take.
 */
const LINES: Readonly<Record<AiReadinessStatus, Line>> = {
  checking: { text: (name) => `Connecting to ${name}…` },
  connected: { text: (name) => `${name} connected` },
  offline: { text: () => "Offline · reconnecting automatically" },
  "setup-required": { text: (name) => `${name} setup required`, action: (name) => `Set up ${name}` },
  "reconnect-required": { text: (name) => `${name} sign-in required`, action: () => "Reconnect" },
  unavailable: { text: (name) => `${name} unavailable · retrying`, action: () => "Retry" },
};

type AiConnectionScanStatusProps = {
  page: Page;
  /** Where only this service can read what is scanned. */
  provider?: "openrouter";
};

/** One line for screens that scan: whether AI can read now, and the way to mend it. */
export function AiConnectionScanStatus({ page, provider }: AiConnectionScanStatusProps) {
  // With a provider the line follows that service alone, so it can ask for setup while another AI
  // is connected.
  const status = useStore(aiReadiness, (readiness) => (provider ? readiness[provider] : readiness.status));
  const name = provider ? "OpenRouter" : "AI";
  const { text, action } = LINES[status];
  const usesCredit = useOpenRouterCredit(provider);
  // Only "unavailable" is retried in place. Setup and a new sign-in need the connections screen,
  // which is opened for OpenRouter if the provider is given and otherwise for no particular
  // service.
  const act = () => {
    if (status === "unavailable") retryAiReadiness();
    else page.navigateToScreen("account-connections", { connectionService: provider });
  };
  return (
    <p className="pv-scan-status" data-state={status} role="status">
      {status === "checking" && <span className="pv-button-spinner" aria-hidden="true" />}
      <span>{text(name)}</span>
      {action && (
        <button type="button" className="pv-link-button" onClick={act}>
          {action(name)}
        </button>
      )}
      {usesCredit && (
        <button
          type="button"
          className="pv-link-button"
          onClick={() => page.navigateToScreen("account-connections", { connectionService: OPENROUTER_COSTS })}
        >
          Uses your OpenRouter credit
        </button>
      )}
    </p>
  );
}

/** Whether a priced model would read what is scanned now. Accounts of the user's own come first. */
function useOpenRouterCredit(provider: "openrouter" | undefined): boolean {
  // With OpenRouter and an own account both connected, the result is false for a general scan but
  // true where only OpenRouter can read.
  const isNext = useStore(
    aiReadiness,
    ({ openrouter, accounts }) => openrouter === "connected" && (provider === "openrouter" || accounts !== "connected"),
  );
  // The policy is asked only when OpenRouter is next, so this call can't be replaced by a hook. It
  // is read while rendering, outside the readiness store.
  return isNext && isPaidOpenRouterUseAllowed();
}
