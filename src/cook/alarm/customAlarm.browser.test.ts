import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  deleteCustomTimerAlarm,
  exportCustomTimerAlarmForBackup,
  readCustomTimerAlarm,
  readCustomTimerAlarmInfo,
  restoreCustomTimerAlarmFromBackup,
  saveCustomTimerAlarm,
} from "./customAlarm";
import { playTimerAlarm, stopTimerAlarms } from "./playAlarm";
import { mp3File, wavFile } from "./testing";

const LARGEST = 10_485_760;
const atLimit = (extra: number) => wavFile((LARGEST - 44 + extra) / 176_400, { bytesPerSecond: 176_400 });

beforeEach(deleteCustomTimerAlarm);
afterEach(() => {
  stopTimerAlarms();
  vi.restoreAllMocks();
});

test.each<[string, () => File, string]>([
  ["60.5 seconds", () => wavFile(60.5), "Choose an alarm sound that is 60 seconds or shorter."],
  ["another kind", () => wavFile(1, { name: "alarm.ogg" }), "Choose a WAV or MP3 alarm file."],
  ["a video", () => wavFile(1, { name: "a.mp3", type: "video/mp4" }), "not recognizable as WAV or MP3"],
  ["a text", () => new File(["ring ring"], "alarm.mp3"), "This browser cannot play the selected WAV or MP3 file."],
  ["an empty file", () => new File([], "alarm.mp3"), "The selected alarm file is empty."],
  ["a byte too much", () => atLimit(1), "Choose an alarm file no larger than 10 MB."],
])("%s is refused in words, and the old sound stays", async (_name, file, message) => {
  await saveCustomTimerAlarm(wavFile(1, { name: "old.wav" }));
  await expect(saveCustomTimerAlarm(file())).rejects.toThrow(message);
  expect((await readCustomTimerAlarmInfo())?.fileName).toBe("old.wav");
});

test("the longest and the largest file are kept as they are, and come back from a backup", async () => {
  expect(await saveCustomTimerAlarm(wavFile(60, { name: " ALARM.WAV", type: "audio/x-wav" }))).toMatchObject({
    fileName: "ALARM.WAV",
    mimeType: "audio/wav",
    durationSeconds: 60,
  });
  expect((await saveCustomTimerAlarm(atLimit(0))).size).toBe(LARGEST);
  await saveCustomTimerAlarm(wavFile(2));
  const backup = await exportCustomTimerAlarmForBackup();
  const sound = await (await readCustomTimerAlarm())?.blob.text();
  await restoreCustomTimerAlarmFromBackup(null);
  expect([await readCustomTimerAlarm(), await exportCustomTimerAlarmForBackup()]).toEqual([undefined, null]);
  await restoreCustomTimerAlarmFromBackup(backup);
  expect(await (await readCustomTimerAlarm())?.blob.text()).toBe(sound);
  for (const [change, message] of [
    [{ size: backup!.size + 1 }, "The backup custom alarm file size does not match its record."],
    [{ durationSeconds: 0 }, "The backup custom alarm file is invalid."],
  ] as const) {
    await expect(restoreCustomTimerAlarmFromBackup({ ...backup!, ...change })).rejects.toThrow(message);
  }
  expect((await readCustomTimerAlarmInfo())?.durationSeconds).toBe(2);
});

test("the own sound rings in place of the built-in one, but not once it was silenced", async () => {
  vi.spyOn(AudioContext.prototype, "state", "get").mockReturnValue("running");
  const own = vi.spyOn(AudioBufferSourceNode.prototype, "start");
  const tone = vi.spyOn(OscillatorNode.prototype, "start");
  for (const [file, soundings] of [
    [wavFile(1), 1],
    [mp3File(1), 2],
  ] as const) {
    await saveCustomTimerAlarm(file);
    expect(await playTimerAlarm({ useCustomAudio: true })).toBe(true);
    expect([own.mock.calls.length, tone.mock.calls.length]).toEqual([soundings, 0]);
  }

  const ringing = playTimerAlarm({ useCustomAudio: true });
  await Promise.resolve();
  stopTimerAlarms();
  expect(await ringing).toBe(false);
  await deleteCustomTimerAlarm();
  expect(await playTimerAlarm({ useCustomAudio: true })).toBe(true);
  expect([own.mock.calls.length, tone.mock.calls.length]).toEqual([2, 1]);
});
