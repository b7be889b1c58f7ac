import { base64FromBytes, bytesFromBase64 } from "../../base/base64";
import { isFiniteNumber, isRecord, isText, type PlainRecord } from "../../base/guards";
import { type MediaMessages, withMediaStore } from "../../storage/media/records/mediaDatabase";

/** The household's own sound for finished timers, on this device alone. */
export interface CustomTimerAlarmInfo {
  readonly fileName: string;
  readonly mimeType: string;
  readonly size: number;
  readonly durationSeconds: number;
  readonly updatedAt: string;
}

export interface CustomTimerAlarm extends CustomTimerAlarmInfo {
  readonly blob: Blob;
}

/** The same in a backup file, its sound as a data URL. */
export interface CustomTimerAlarmBackup extends CustomTimerAlarmInfo {
  readonly dataUrl: string;
}

export const CUSTOM_ALARM_FILE_ACCEPT = ".wav,.mp3,audio/wav,audio/mpeg";

const RECORD_ID = "cook-timer-custom-alarm";
const MAX_BYTES = 10 * 1024 * 1024;
const MAX_SECONDS = 60;
const LONGEST_LOADING_MS = 15_000;

/** A name says what a file is; what browsers report of it differs from one to the next. */
const TYPES = new Map([
  ["wav", "audio/wav"],
  ["mp3", "audio/mpeg"],
]);
const REPORTED_TYPES = new Set([
  "",
  "application/octet-stream",
  "audio/mpeg",
  "audio/mp3",
  "audio/wav",
  "audio/wave",
  "audio/x-wav",
  "audio/vnd.wave",
]);

/** Checks a file and keeps it in place of any earlier one. Throws the sentence that refuses it. */
export async function saveCustomTimerAlarm(file: File): Promise<CustomTimerAlarmInfo> {
  const mimeType = checkFile(file.name, file.type, file.size);
  const blob = file.slice(0, file.size, mimeType);
  const durationSeconds = await measureDuration(blob);
  const updatedAt = new Date().toISOString();
  const info = { fileName: file.name.trim(), mimeType, size: file.size, durationSeconds, updatedAt };
  await keep({ ...info, blob });
  return info;
}

export async function readCustomTimerAlarm(): Promise<CustomTimerAlarm | undefined> {
  const failed = "Custom alarm file could not be read.";
  const record = await withMediaStore("readonly", describe(failed), (store) => store.get(RECORD_ID));
  return isRecord(record) && isInfo(record) && record.blob instanceof Blob
    ? { ...pickInfo(record), blob: record.blob }
    : undefined;
}

export async function readCustomTimerAlarmInfo(): Promise<CustomTimerAlarmInfo | undefined> {
  const alarm = await readCustomTimerAlarm();
  return alarm && pickInfo(alarm);
}

export async function deleteCustomTimerAlarm(): Promise<void> {
  const failed = "Custom alarm file could not be removed.";
  await withMediaStore("readwrite", describe(failed), (store) => store.delete(RECORD_ID));
}

export async function exportCustomTimerAlarmForBackup(): Promise<CustomTimerAlarmBackup | null> {
  const alarm = await readCustomTimerAlarm();
  if (!alarm) return null;
  const bytes = new Uint8Array(await alarm.blob.arrayBuffer());
  return { ...pickInfo(alarm), dataUrl: `data:${alarm.mimeType};base64,${base64FromBytes(bytes)}` };
}

export function isValidCustomTimerAlarmBackup(value: unknown): value is CustomTimerAlarmBackup {
  if (!isRecord(value) || !isInfo(value) || !isText(value.dataUrl)) return false;
  const { fileName, mimeType, size, durationSeconds, dataUrl } = value as unknown as CustomTimerAlarmBackup;
  try {
    return (
      checkFile(fileName, mimeType, size) === mimeType &&
      durationSeconds > 0 &&
      durationSeconds <= MAX_SECONDS &&
      dataUrl.startsWith(`data:${mimeType};base64,`)
    );
  } catch {
    return false;
  }
}

/** Makes this device have the alarm of a backup, or none where the backup has none. */
export async function restoreCustomTimerAlarmFromBackup(backup: CustomTimerAlarmBackup | null): Promise<void> {
  if (backup === null) return deleteCustomTimerAlarm();
  const text = isValidCustomTimerAlarmBackup(backup) ? backup.dataUrl.slice(backup.dataUrl.indexOf(",") + 1) : "";
  const bytes = text === "" ? null : bytesFromBase64(text);
  if (!bytes) throw new Error("The backup custom alarm file is invalid.");
  if (bytes.length !== backup.size) {
    throw new Error("The backup custom alarm file size does not match its record.");
  }
  await keep({ ...pickInfo(backup), blob: new Blob([bytes], { type: backup.mimeType }) });
}

async function keep(alarm: CustomTimerAlarm): Promise<void> {
  const failed = "Custom alarm file could not be saved.";
  await withMediaStore("readwrite", describe(failed), (store) => store.put({ id: RECORD_ID, ...alarm }));
}

function describe(failed: string): MediaMessages {
  return {
    failed,
    unsupported: "This browser cannot store a custom alarm file.",
    closed: "Custom alarm storage could not be opened.",
  };
}

/** The type of a file that may be kept. Throws the sentence for any other. */
function checkFile(name: string, reportedType: string, size: number): string {
  const extension = /\.([a-z0-9]+)$/.exec(name.trim().toLowerCase())?.[1] ?? "";
  const type = TYPES.get(extension);
  if (!type) throw new Error("Choose a WAV or MP3 alarm file.");
  if (!Number.isFinite(size) || size <= 0) throw new Error("The selected alarm file is empty.");
  if (size > MAX_BYTES) throw new Error("Choose an alarm file no larger than 10 MB.");
  if (!REPORTED_TYPES.has(reportedType.trim().toLowerCase())) {
    throw new Error("The selected file is not recognizable as WAV or MP3 audio.");
  }
  return type;
}

async function measureDuration(blob: Blob): Promise<number> {
  if (typeof Audio === "undefined") throw new Error("Custom alarm files can only be checked in the Provendi app.");
  const player = new Audio();
  const address = URL.createObjectURL(blob);
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    const seconds = await new Promise<number>((resolve, reject) => {
      const refuse = (message: string) => () => reject(new Error(message));
      timer = setTimeout(refuse("The alarm file took too long to load."), LONGEST_LOADING_MS);
      player.onloadedmetadata = () => resolve(player.duration);
      player.onerror = refuse("This browser cannot play the selected WAV or MP3 file.");
      player.preload = "metadata";
      player.src = address;
    });
    if (!Number.isFinite(seconds) || seconds <= 0) {
      throw new Error("The selected WAV or MP3 file has no readable audio duration.");
    }
    if (seconds > MAX_SECONDS) throw new Error("Choose an alarm sound that is 60 seconds or shorter.");
    return seconds;
  } finally {
    clearTimeout(timer);
    player.onerror = null;
    player.removeAttribute("src");
    player.load();
    URL.revokeObjectURL(address);
  }
}

function isInfo(value: PlainRecord): boolean {
  return (
    [value.fileName, value.mimeType, value.updatedAt].every(isText) &&
    [value.size, value.durationSeconds].every(isFiniteNumber)
  );
}

function pickInfo(value: PlainRecord | CustomTimerAlarmInfo): CustomTimerAlarmInfo {
  const { fileName, mimeType, size, durationSeconds, updatedAt } = value as unknown as CustomTimerAlarmInfo;
  return { fileName, mimeType, size, durationSeconds, updatedAt };
}
