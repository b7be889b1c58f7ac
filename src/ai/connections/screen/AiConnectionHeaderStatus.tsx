import { useStore } from "zustand";
import type { Page } from "../../../shell/pagePart";
import { type AiReadinessStatus, aiReadiness } from "../readinessStatus";
import { ConnectionServiceIcon } from "./ConnectionServiceIcon";

const MESSAGES: Readonly<Record<AiReadinessStatus, string>> = {
  checking: "Checking connection…",
  connected: "OpenRouter connected.",
  offline: "Offline. Reconnecting automatically…",
  "setup-required": "OpenRouter is not connected. Open Account & Connections.",
  "reconnect-required": "OpenRouter sign-in needs attention. Open Account & Connections.",
  unavailable: "OpenRouter could not be checked. Reconnecting automatically…",
};

/** Whether AI is ready, on every screen. It leads to the controls. */
export function AiConnectionHeaderStatus({ page }: { page: Page }) {
  const status = useStore(aiReadiness, (readiness) => readiness.status);
  const label = `OpenRouter: ${MESSAGES[status]} Open OpenRouter connection controls.`;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form
    <div role="group" aria-label="AI connections" aria-live="polite">
      <button
        type="button"
        className="pv-connection"
        data-state={status}
        aria-label={label}
        title={label}
        onClick={() => page.navigateToScreen("account-connections", { connectionService: "openrouter" })}
      >
        <ConnectionServiceIcon service="openrouter" />
      </button>
    </div>
  );
}
