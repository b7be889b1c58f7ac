import type { ReactNode } from "react";
import { type ChipTone, Notice, PrimaryButton, SecondaryButton } from "../../shell/ui";

type SetupStepFrameProps = {
  title: string;
  text: string;
  children?: ReactNode;
  /** Why the step can't be left forwards. */
  error?: string;
  backDisabled?: boolean;
  onBack: () => void;
  /** The way forwards. */
  next: ReactNode;
};

/** One question, with the ways back and forwards in reach however long it is. */
export function SetupStepFrame({ title, text, children, error, backDisabled, onBack, next }: SetupStepFrameProps) {
  return (
    <>
      <div className="pv-setup-step">
        <header>
          <h3>{title}</h3>
          <p className="pv-body-muted">{text}</p>
        </header>
        {children}
      </div>
      <div className="pv-setup-actions">
        {error && <Notice tone="danger">{error}</Notice>}
        <SecondaryButton disabled={backDisabled} onClick={onBack}>
          Back
        </SecondaryButton>
        {next}
      </div>
    </>
  );
}

type ContinueButtonProps = { disabled?: boolean; loading?: boolean; onClick: () => void };

/** The way forwards of most steps. Each of them begins there. */
export function ContinueButton(props: ContinueButtonProps) {
  return (
    <PrimaryButton data-setup-default="true" {...props}>
      Continue
    </PrimaryButton>
  );
}

/** How it stands with what the step is about. It stays one element, so that each change is read out. */
export function SetupStatus({ tone, children }: { tone?: ChipTone | false; children: ReactNode }) {
  return (
    <p role="status" className={tone ? `pv-notice pv-tone-${tone}` : "pv-card-subtitle"}>
      {children}
    </p>
  );
}
