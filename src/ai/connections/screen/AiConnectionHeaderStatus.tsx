import { useStore } from "zustand";
import type { Page } from "../../../shell/pagePart";
import { driveReaderMark } from "../driveReaderMark";
import { aiReadiness, type ProviderReadiness } from "../readinessStatus";
import { ConnectionMark } from "./ConnectionMark";

const MESSAGES: Readonly<Record<ProviderReadiness, (name: string) => string>> = {
  checking: () => "Checking connection…",
  connected: (name) => `${name} connected.`,
  offline: () => "Offline. Reconnecting automatically…",
  "setup-required": (name) => `${name} is not connected. Open Account & Connections.`,
  "reconnect-required": (name) => `${name} needs attention. Open Account & Connections.`,
  limited: (name) => `${name}'s allowance is unavailable. Check Account & Connections.`,
  unavailable: (name) => `${name} could not be checked. Reconnecting automatically…`,
};

/** Which AI is ready, on every screen. Each sign leads to its controls. */
export function AiConnectionHeaderStatus({ page }: { page: Page }) {
  const { gemini, openrouter } = useStore(aiReadiness);
  const drive = useStore(driveReaderMark);
  const describe = (name: string, status: ProviderReadiness) =>
    `${name}: ${MESSAGES[status](name)} Open ${name} connection controls.`;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form
    <div role="group" aria-label="AI connections" aria-live="polite" className="pv-connections">
      <ConnectionMark page={page} service="gemini" state={gemini} label={describe("Gemini", gemini)} />
      <ConnectionMark page={page} service="openrouter" state={openrouter} label={describe("OpenRouter", openrouter)} />
      {drive && (
        <ConnectionMark
          page={page}
          service="google-drive"
          state={drive.state}
          label={`Google photo reader: ${drive.message}. Open Google photo reader connection controls.`}
        />
      )}
    </div>
  );
}
