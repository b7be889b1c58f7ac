import { PrimaryButton } from "../../shell/ui";
import { SetupStepFrame } from "./SetupStepFrame";

type ReadyStepProps = {
  facts: readonly (readonly [name: string, value: string])[];
  /** Only the Android app has a scanner of its own. */
  hasOwnScanner: boolean;
  isComplete: boolean;
  error: string;
  isSaving: boolean;
  onBack: () => void;
  onFinish: () => void;
};

export function ReadyStep({ facts, hasOwnScanner, isComplete, error, isSaving, onBack, onFinish }: ReadyStepProps) {
  return (
    <SetupStepFrame
      title="This device is ready"
      text={`Installation and the optional Cook microphone check can be repeated later under Settings, Setup & Permissions.${hasOwnScanner ? " The integrated Android scanner manages its camera when a scan starts." : ""}`}
      error={error}
      onBack={onBack}
      next={
        <PrimaryButton data-setup-default="true" loading={isSaving} onClick={onFinish}>
          {isComplete ? "Finish setup" : "Continue to Devices & Sync"}
        </PrimaryButton>
      }
    >
      <dl className="pv-list pv-facts">
        {facts.map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </SetupStepFrame>
  );
}
