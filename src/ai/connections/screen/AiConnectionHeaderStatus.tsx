/*
 * Shows one mark each for Gemini and OpenRouter, and a third for the Google photo reader while its
 * store holds one. Both stores are subscribed to, so the marks follow changes by themselves.
 */
import { useStore } from "zustand";
import type { Page } from "../../../shell/pagePart";
import { driveReaderMark } from "../driveReaderMark";
import { describeReadiness } from "../readinessMessages";
import { aiReadiness, type ProviderReadiness } from "../readinessStatus";
import { ConnectionMark } from "./ConnectionMark";

/** Which AI is ready, on every screen. Each sign leads to its controls. */
export function AiConnectionHeaderStatus({ page }: { page: Page }) {
  const { gemini, openrouter } = useStore(aiReadiness);
  const drive = useStore(driveReaderMark);
  // The name appears in each part, so that the label makes sense when read alone: "Gemini: Gemini
  // connected. Open Gemini connection controls."
  const describe = (name: string, status: ProviderReadiness) =>
    `${name}: ${describeReadiness(name, status)} Open ${name} connection controls.`;
  // The group is a polite live region: screen readers announce changes in it without interrupting.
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
