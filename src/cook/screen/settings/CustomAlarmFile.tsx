import { Trash2, Upload } from "lucide-react";
import { useEffect, useState } from "react";
import { messageOf } from "../../../base/errors";
import { SettingRow } from "../../../settings/screen/SettingRow";
import type { SettingProps } from "../../../settings/screen/settingsGroups";
import { type KeptValue, useKept } from "../../../shell/kept";
import { ConfirmationDialog, FileButton, IconButton, useSaving } from "../../../shell/ui";
import {
  CUSTOM_ALARM_FILE_ACCEPT,
  type CustomTimerAlarmInfo,
  deleteCustomTimerAlarm,
  readCustomTimerAlarmInfo,
  saveCustomTimerAlarm,
} from "../../alarm/customAlarm";
import "./settings.css";

/** The household's own sound, as far as this device is known to have one. The choice of sounds shows it too. */
export const customAlarm: KeptValue<CustomTimerAlarmInfo | undefined> = { initial: undefined };

export function CustomAlarmFile({ item, page, save, say }: SettingProps) {
  const [own, keepOwn] = useKept(page, customAlarm);
  const [isAsking, setAsking] = useState(false);
  const [isBusy, work] = useSaving();

  useEffect(() => {
    let isWanted = true;
    const keep = (found?: CustomTimerAlarmInfo) => isWanted && keepOwn(found);
    // A sound that can't be read is none: timers ring with the built-in one.
    readCustomTimerAlarmInfo().then(keep, () => keep());
    return () => {
      isWanted = false;
    };
  }, [keepOwn]);

  const choose = (file: File) =>
    work(
      async () => {
        const saved = await saveCustomTimerAlarm(file);
        keepOwn(saved);
        await save({ cookTimerUseCustomAlarm: true }, `${saved.fileName} saved and selected as the Cook timer alarm.`);
      },
      (error) => say(messageOf(error, "The custom alarm file could not be saved."), "danger"),
    );

  const remove = async () => {
    await work(
      async () => {
        await deleteCustomTimerAlarm();
        keepOwn(undefined);
        await save(
          { cookTimerUseCustomAlarm: false },
          "Custom alarm removed. The selected built-in alarm will be used.",
        );
      },
      (error) => say(messageOf(error, "The custom alarm file could not be removed."), "danger"),
    );
    setAsking(false);
  };

  return (
    <SettingRow {...item}>
      <span className="pv-cook-alarm-file">
        <span className="pv-cluster">
          <FileButton
            className="pv-compact"
            accept={CUSTOM_ALARM_FILE_ACCEPT}
            loading={isBusy}
            loadingLabel="Saving"
            onChoose={(file) => void choose(file)}
          >
            <Upload />
            {own ? "Replace" : "Choose"}
          </FileButton>
          {own && (
            <IconButton
              className="pv-danger"
              aria-label="Remove custom alarm file"
              title="Remove custom alarm file"
              disabled={isBusy}
              onClick={() => setAsking(true)}
            >
              <Trash2 />
            </IconButton>
          )}
        </span>
        <small title={own?.fileName}>{own?.fileName ?? "No custom file"}</small>
      </span>
      <ConfirmationDialog
        open={isAsking}
        title="Remove Custom Alarm?"
        message="This removes the uploaded alarm file from this device. The selected built-in alarm remains available."
        confirmLabel="Remove"
        confirming={isBusy}
        destructive
        onCancel={() => setAsking(false)}
        onConfirm={() => void remove()}
      />
    </SettingRow>
  );
}
