import { Mic } from "lucide-react";
import { SecondaryButton } from "../../shell/ui";
import { ContinueButton, SetupStatus, SetupStepFrame } from "./SetupStepFrame";
import type { MicrophoneTest } from "./useMicrophoneTest";

type MicrophoneStepProps = { microphone: MicrophoneTest; onBack: () => void; onContinue: () => void };

export function MicrophoneStep({ microphone, onBack, onContinue }: MicrophoneStepProps) {
  const { state, message, isTesting, test } = microphone;
  const isAllowed = state === "granted";
  const tone = isAllowed ? "success" : state === "denied" && "danger";
  return (
    <SetupStepFrame
      title="Prepare Cook voice commands"
      text="Microphone access lets Cook hear commands such as Next, Back, Repeat, Ingredients, and Timer."
      onBack={onBack}
      next={<ContinueButton onClick={onContinue} />}
    >
      <div className="pv-setup-icon" aria-hidden="true">
        <span>
          <Mic />
        </span>
      </div>
      <SecondaryButton
        fullWidth
        className="pv-large"
        loading={isTesting}
        loadingLabel="Testing microphone"
        onClick={test}
      >
        <Mic /> {isAllowed ? "Test again" : "Allow microphone"}
      </SecondaryButton>
      <SetupStatus tone={tone}>
        {message || (isAllowed ? "Microphone permission is already allowed." : "Microphone setup is optional.")}
      </SetupStatus>
    </SetupStepFrame>
  );
}
