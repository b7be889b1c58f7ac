import { Camera, ChefHat, NotebookPen, ScanBarcode, ShoppingBasket } from "lucide-react";
import type { ReactNode } from "react";
import {
  DEVICE_USE_LABELS,
  DEVICE_USES,
  type DeviceUse,
  START_SCREEN_LABELS,
  START_SCREENS,
  type StartScreen,
} from "../../device/deviceProfile";
import { SettingRow, SettingSelect } from "../../settings/screen/SettingRow";
import { USE_DESCRIPTIONS } from "../setupSteps";
import { ContinueButton, SetupStepFrame } from "./SetupStepFrame";

const ICONS = {
  "home-management": NotebookPen,
  cooking: ChefHat,
  shopping: ShoppingBasket,
  "ingredient-scanning": ScanBarcode,
  "recipe-scanning": Camera,
};
const SCREENS = START_SCREENS.map((screen) => [screen, START_SCREEN_LABELS[screen]] as const);

type UsesStepProps = {
  uses: readonly DeviceUse[];
  startScreen: StartScreen;
  error: string;
  isSaving: boolean;
  onChangeUses: (uses: readonly DeviceUse[]) => void;
  onChangeStartScreen: (screen: StartScreen) => void;
  onBack: () => void;
  onContinue: () => void;
};

export function UsesStep({
  uses,
  startScreen,
  error,
  isSaving,
  onChangeUses,
  onChangeStartScreen,
  onBack,
  onContinue,
}: UsesStepProps) {
  const hasNone = uses.length === 0;
  return (
    <SetupStepFrame
      title="What will this device be used for?"
      text="Choose one or more uses. Ingredient scanning and recipe scanning are separate, and every main page remains available whatever you choose."
      error={hasNone ? "Choose at least one use for this device." : error}
      onBack={onBack}
      next={<ContinueButton disabled={hasNone} loading={isSaving} onClick={onContinue} />}
    >
      <div className="pv-options pv-options-tight">
        <Option
          label="Use for everything"
          description="Select every use on this device."
          checked={uses.length === DEVICE_USES.length}
          onChange={(isChecked) => onChangeUses(isChecked ? DEVICE_USES : [])}
        />
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form */}
      <div className="pv-options pv-options-tight" role="group" aria-label="Device uses">
        {DEVICE_USES.map((use) => {
          const Icon = ICONS[use];
          return (
            <Option
              key={use}
              icon={<Icon />}
              label={DEVICE_USE_LABELS[use]}
              description={USE_DESCRIPTIONS[use]}
              checked={uses.includes(use)}
              onChange={(isChecked) => onChangeUses(isChecked ? [...uses, use] : uses.filter((other) => other !== use))}
            />
          );
        })}
      </div>
      <SettingRow
        id="setup-start-screen"
        label="Open Provendi on"
        description="This is only the opening page. The bottom menu still opens every other area."
      >
        <SettingSelect label="Open Provendi on" value={startScreen} options={SCREENS} onChange={onChangeStartScreen} />
      </SettingRow>
    </SetupStepFrame>
  );
}

type OptionProps = {
  icon?: ReactNode;
  label: string;
  description: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
};

function Option({ icon, label, description, checked, onChange }: OptionProps) {
  return (
    <label className="pv-option">
      {icon}
      <span>
        <strong>{label}</strong>
        <small>{description}</small>
      </span>
      <input
        type="checkbox"
        className="pv-check"
        checked={checked}
        onChange={(event) => onChange(event.target.checked)}
      />
    </label>
  );
}
