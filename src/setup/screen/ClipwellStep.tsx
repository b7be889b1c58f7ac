import { ExternalLink } from "lucide-react";
import { useState } from "react";
import { CLIPWELL_INSTALL_ADDRESS } from "../../ai/connections/clipwellAddress";
import { openOutsidePage } from "../../shell/openOutsidePage";
import { ConfirmationDialog, Notice, PrimaryButton, SecondaryButton, TickField } from "../../shell/ui";
import type { BrowserFacts } from "../browserFacts";
import { SetupStatus, SetupStepFrame } from "./SetupStepFrame";

export interface ClipwellAnswers {
  readonly wasOpened: boolean;
  readonly isConfirmed: boolean;
  readonly message: string;
}

type ClipwellStepProps = {
  facts: BrowserFacts;
  /** What the extension has answered. */
  version: string | undefined;
  answers: ClipwellAnswers;
  onChange: (answers: ClipwellAnswers) => void;
  onBack: () => void;
  onContinue: () => void;
};

export function ClipwellStep({ facts, version, answers, onChange, onBack, onContinue }: ClipwellStepProps) {
  const [isAsking, setAsking] = useState(false);
  const isReady = version !== undefined || answers.isConfirmed;
  const open = () => {
    setAsking(false);
    const message = openOutsidePage(CLIPWELL_INSTALL_ADDRESS) ? OPENED : BLOCKED;
    onChange({ ...answers, wasOpened: true, message });
  };
  return (
    <SetupStepFrame
      title="Install Clipwell"
      text="Clipwell is the desktop companion that sends a recipe page to Provendi with one click. Desktop setup is complete only when Clipwell is ready."
      onBack={onBack}
      next={
        <PrimaryButton disabled={!isReady} data-setup-default={isReady || undefined} onClick={onContinue}>
          Continue
        </PrimaryButton>
      }
    >
      <Notice tone="info" role="note">
        <div>
          <strong>Use a normal browser window</strong>
          <p>
            Chrome, Edge and Brave do not permit extension installation in Private, Incognito or Guest windows. If you
            see that warning, reopen Provendi in your normal browser and run Setup & Permissions there.
          </p>
        </div>
      </Notice>
      <ol className="pv-list pv-steps">
        {INSTRUCTIONS.map((instruction, index) => (
          <li key={instruction.key} className="pv-row">
            <span className="pv-method-marker">{index + 1}</span>
            <span className="pv-row-text">{instruction}</span>
          </li>
        ))}
      </ol>
      {!version && (
        <div>
          <TickField
            label="My browser says Clipwell was added"
            checked={answers.isConfirmed}
            onChange={(isConfirmed) => onChange({ ...answers, isConfirmed })}
          />
          <small className="pv-body-muted">{explainTick(facts)}</small>
        </div>
      )}
      <SetupStatus tone={isReady && "success"}>{describe(version, answers)}</SetupStatus>
      {!isReady && (
        <SecondaryButton fullWidth className="pv-large" onClick={() => setAsking(true)}>
          <ExternalLink /> {answers.wasOpened ? "Open official page again" : "Open official Clipwell page"}
        </SecondaryButton>
      )}
      <ConfirmationDialog
        open={isAsking}
        title="Return to Provendi After Installation"
        message="The Chrome Web Store will open in a new tab. Add Clipwell there. After Chrome says it has been added, select the Provendi tab to return to this installation screen. Keep the Provendi tab open."
        confirmLabel="Open Chrome Web Store"
        cancelLabel="Stay in Provendi"
        onCancel={() => setAsking(false)}
        onConfirm={open}
      />
    </SetupStepFrame>
  );
}

const INSTRUCTIONS = [
  <span key="open">
    Select <b>Open official Clipwell page</b> below.
  </span>,
  <span key="add">
    On the page that opens, select <b>Add to Chrome</b>, <b>Get</b> or the equivalent browser button.
  </span>,
  <span key="allow">
    When the browser asks, select <b>Add extension</b>.
  </span>,
  <span key="return">
    Return to Provendi. If automatic detection is unavailable, confirm below after your browser says Clipwell was added.
  </span>,
];

const OPENED = "The official Clipwell page was opened. Finish the two browser confirmations, then return here.";
const BLOCKED = "The browser blocked the Clipwell page. Allow this pop-up, then select Open official page again.";

function describe(version: string | undefined, { isConfirmed, message }: ClipwellAnswers): string {
  if (version) return `Clipwell ${version} is installed and working.`;
  if (isConfirmed) return "You confirmed that your browser added Clipwell.";
  return message || "Select Open official Clipwell page to begin. Continue will unlock when Clipwell is ready.";
}

function explainTick({ isWindowsApp }: BrowserFacts): string {
  if (isWindowsApp) {
    return "The Windows app cannot inspect a separate browser, so confirm this only after the browser reports success.";
  }
  if (location.hostname === "localhost" || location.hostname === "127.0.0.1") {
    return "The Store extension cannot verify itself on the local test address. Confirm this only after Chrome reports success.";
  }
  return "This page cannot always detect Clipwell. Confirm this only after your browser reports that it was added.";
}
