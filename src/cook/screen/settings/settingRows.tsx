import { tickSetting } from "../../../settings/screen/fields";
import type { SettingRows } from "../../../settings/screen/settingsGroups";
import { AlarmInterval, AlarmPreview, AlarmRepetitions, AlarmSound } from "./AlarmRows";
import { CustomAlarmFile } from "./CustomAlarmFile";
import { VoicePhrases } from "./VoicePhrases";
import { SpokenVoice, VoiceTest } from "./VoiceRows";

const say = (subject: string) => (isOn: boolean) => `${subject} ${isOn ? "enabled" : "disabled"}.`;

const cookRows: SettingRows = {
  cook: {
    "voice-commands": tickSetting("cookVoiceCommandsEnabled", say("Hands-free voice commands")),
    "voice-command-phrases": VoicePhrases,
    "spoken-voice": SpokenVoice,
    "test-voice": VoiceTest,
    "timer-alarm": tickSetting("cookTimerAlarmEnabled", say("Cook timer alarm")),
    "timer-alarm-sound": AlarmSound,
    "custom-alarm-file": CustomAlarmFile,
    "timer-alarm-repeat-count": AlarmRepetitions,
    "timer-alarm-interval": AlarmInterval,
    "test-timer-alarm": AlarmPreview,
  },
};
export default cookRows;
