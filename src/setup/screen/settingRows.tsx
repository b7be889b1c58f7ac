import { SettingRow } from "../../settings/screen/SettingRow";
import type { SettingProps, SettingRows } from "../../settings/screen/settingsGroups";
import { PrimaryButton, StatusBadge } from "../../shell/ui";
import { CURRENT_DEVICE_SETUP_VERSION } from "../../storage/keys";

function SetupState({ item, settings }: SettingProps) {
  const isComplete = settings.deviceSetupVersion >= CURRENT_DEVICE_SETUP_VERSION;
  return (
    <SettingRow {...item}>
      <StatusBadge label={isComplete ? "Complete" : "Needs setup"} tone={isComplete ? "success" : "warning"} />
    </SettingRow>
  );
}

function RunSetup({ item, page }: SettingProps) {
  return (
    <SettingRow {...item}>
      <PrimaryButton onClick={() => page.setSetupOpen(true)}>Run setup</PrimaryButton>
    </SettingRow>
  );
}

export default {
  setup: { "setup-status": SetupState, "run-setup-wizard": RunSetup },
} satisfies SettingRows;
