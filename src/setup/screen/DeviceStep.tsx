import { House, Smartphone, Users } from "lucide-react";
import type { KeyboardEvent } from "react";
import { CONNECTION_CHOICES, type ConnectionChoice } from "../setupSteps";
import { ContinueButton, SetupStepFrame } from "./SetupStepFrame";

const ICONS = { standalone: Smartphone, "home-base": House, "household-member": Users };
const STEPS_BY_KEY = new Map([
  ["ArrowRight", 1],
  ["ArrowDown", 1],
  ["ArrowLeft", -1],
  ["ArrowUp", -1],
]);

type DeviceStepProps = {
  choice: ConnectionChoice;
  recommended: ConnectionChoice | null;
  error: string;
  isSaving: boolean;
  onChoose: (choice: ConnectionChoice) => void;
  onBack: () => void;
  onContinue: () => void;
};

export function DeviceStep({ choice, recommended, error, isSaving, onChoose, onBack, onContinue }: DeviceStepProps) {
  const chooseByKey = (event: KeyboardEvent<HTMLElement>) => {
    const by = STEPS_BY_KEY.get(event.key);
    if (!by || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    const count = CONNECTION_CHOICES.length;
    const index = (CONNECTION_CHOICES.findIndex(({ id }) => id === choice) + by + count) % count;
    onChoose(CONNECTION_CHOICES[index]!.id);
    event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"]')[index]?.focus();
  };
  return (
    <SetupStepFrame
      title="How will this device connect?"
      text="This only decides where its records are kept and synchronized. You will choose what the device is used for on the next page."
      error={error}
      onBack={onBack}
      next={<ContinueButton loading={isSaving} onClick={onContinue} />}
    >
      <div className="pv-options" role="radiogroup" aria-label="Device connection" onKeyDown={chooseByKey}>
        {CONNECTION_CHOICES.map(({ id, label, description }) => {
          const Icon = ICONS[id];
          return (
            // biome-ignore lint/a11y/useSemanticElements: the arrow keys choose without the browser's own radio buttons
            <button
              key={id}
              type="button"
              role="radio"
              aria-checked={id === choice}
              tabIndex={id === choice ? 0 : -1}
              className="pv-option"
              onClick={() => onChoose(id)}
            >
              <Icon />
              <span>
                <strong>{id === recommended ? `${label} (Recommended)` : label}</strong>
                <small>{description}</small>
              </span>
            </button>
          );
        })}
      </div>
    </SetupStepFrame>
  );
}
