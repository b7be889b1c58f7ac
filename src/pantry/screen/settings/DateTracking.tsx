import { useId, useState } from "react";
import { SettingRow, SettingSelect } from "../../../settings/screen/SettingRow";
import type { SettingProps } from "../../../settings/screen/settingsGroups";
import { ModalDialog, Notice, SecondaryButton } from "../../../shell/ui";

const WARNINGS = [
  ["7", "1 week before"],
  ["14", "2 weeks before"],
  ["30", "1 month before"],
] as const;

/** Whether packages have dates, and how early Provendi reminds of them. */
export function DateTracking(props: SettingProps) {
  const { item, settings, target } = props;
  const [isOpen, setOpen] = useState(target === "date-warning-period");
  const optionsId = useId();
  return (
    <SettingRow {...item} controlId={optionsId}>
      <SecondaryButton
        id={optionsId}
        className="pv-compact"
        aria-label="Best-before and expiry options"
        onClick={() => setOpen(true)}
      >
        Options
      </SecondaryButton>
      <input
        type="checkbox"
        className="pv-check"
        aria-label={item.label}
        checked={settings.pantryDateTrackingEnabled}
        onChange={(event) => saveTracking(props, event.target.checked)}
      />
      {isOpen && <DateTrackingDialog {...props} onClose={() => setOpen(false)} />}
    </SettingRow>
  );
}

function DateTrackingDialog({ onClose, ...props }: SettingProps & { onClose: () => void }) {
  const { settings, save, outcome } = props;
  const tickId = useId();
  return (
    <ModalDialog
      open
      title="Best-before & expiry dates"
      onClose={onClose}
      footer={<SecondaryButton onClick={onClose}>Done</SecondaryButton>}
    >
      <div className="pv-list">
        <div className="pv-row pv-setting-row">
          <label className="pv-row-text" htmlFor={tickId}>
            <strong>Track package dates</strong>
          </label>
          <input
            type="checkbox"
            className="pv-check"
            id={tickId}
            checked={settings.pantryDateTrackingEnabled}
            onChange={(event) => saveTracking(props, event.target.checked)}
          />
        </div>
        <div className="pv-row pv-setting-row">
          <div className="pv-row-text">
            <strong>Remind me</strong>
          </div>
          <SettingSelect
            label="Date Warning Period"
            value={`${settings.pantryDateWarningDays}`}
            options={WARNINGS}
            disabled={!settings.pantryDateTrackingEnabled}
            onChange={(days) =>
              save(
                { pantryDateWarningDays: Number(days) as typeof settings.pantryDateWarningDays },
                "Pantry date warning period saved.",
              )
            }
          />
        </div>
      </div>
      <p>
        Open a food in Pantry and choose Edit: the date stands below its amount. Leave either date blank if you are
        unsure.
      </p>
      <p>
        Use soon on Home and Pantry lists dated stock and suggests saved recipes. Dates are reminders; check the package
        before using it.
      </p>
      <p>Turning tracking off keeps your recorded dates and any photos already saved.</p>
      {outcome && <Notice tone={outcome.tone}>{outcome.text}</Notice>}
    </ModalDialog>
  );
}

function saveTracking({ save }: SettingProps, pantryDateTrackingEnabled: boolean) {
  return save(
    { pantryDateTrackingEnabled },
    pantryDateTrackingEnabled
      ? "Best-before and expiry tracking enabled. Enter package dates manually."
      : "Best-before and expiry tracking disabled. Existing dates are retained.",
  );
}
