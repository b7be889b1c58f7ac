import { keptElsewhere, type SubjectBackup } from "../storage/subjectBackup";
import {
  type CustomTimerAlarmBackup,
  exportCustomTimerAlarmForBackup,
  isValidCustomTimerAlarmBackup,
  restoreCustomTimerAlarmFromBackup,
} from "./alarm/customAlarm";

const cookBackup: SubjectBackup = {
  elsewhere: [
    keptElsewhere<CustomTimerAlarmBackup | null>({
      place: "customCookAlarmAudio",
      isValid: (value) => value === null || isValidCustomTimerAlarmBackup(value),
      read: async () => ({ value: await exportCustomTimerAlarmForBackup() }),
      // A file that says nothing of an alarm leaves the present one.
      replace: async (alarm) => alarm !== undefined && restoreCustomTimerAlarmFromBackup(alarm),
    }),
  ],
};
export default cookBackup;
