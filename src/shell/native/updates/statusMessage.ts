/*
 * Checks what an app reports about its own updates and translates it into the page's state.
 * Messages have to pass `parseNativeUpdateStatusMessage` first, since `toNativeUpdateState` takes
 * their members as they are.
 */
import { isOneOf, isRecord, isText } from "../../../base/guards";
import type { NativePlatform } from "../shellMode";
import type { NativeUpdateState } from "./nativeUpdates";
import { isNewerReleaseVersion } from "./versions";

/** What an app says of its own updates. */
export interface NativeUpdateStatusMessage {
  readonly state: (typeof STATES)[number];
  readonly currentVersion: string;
  readonly availableVersion: string | null;
  readonly platform: NativePlatform;
}

export const NATIVE_UPDATE_STATUS_EVENT = "provendi-ai-update-status";

const STATES = [
  "checking",
  "update-available",
  "up-to-date",
  "offline",
  "unavailable",
  "native-update-required",
] as const;
const VERSION = /^\d{1,6}(\.\d{1,6}){2}$/;
/**
 * Only the offered version may have a suffix: "0.2.14-beta.1" passes here, but not as an installed
 * version.
 */
const OFFERED_VERSION = /^\d{1,6}(\.\d{1,6}){2}(-[A-Za-z\d.-]{1,40})?$/;

/** Null for anything but a message of this platform's app, with these members and no others. */
export function parseNativeUpdateStatusMessage(
  value: unknown,
  platform: NativePlatform | null,
): NativeUpdateStatusMessage | null {
  // Four keys, together with the checks of four named members below, leave no room for an extra
  // one.
  if (!isRecord(value) || Object.keys(value).length !== 4) return null;
  const { state, currentVersion, availableVersion } = value;
  // These two states must name a version, and the others must have null there. "up-to-date" with a
  // version is refused.
  const hasVersion = state === "update-available" || state === "native-update-required";
  const isValid =
    platform !== null &&
    value.platform === platform &&
    isOneOf(state, STATES) &&
    isText(currentVersion) &&
    VERSION.test(currentVersion) &&
    (hasVersion ? isText(availableVersion) && OFFERED_VERSION.test(availableVersion) : availableVersion === null);
  return isValid ? (value as unknown as NativeUpdateStatusMessage) : null;
}

/** The first app that downloads only what has changed. */
const CHANGES_ONLY_SINCE = "0.2.13";

export function toNativeUpdateState(message: NativeUpdateStatusMessage): NativeUpdateState {
  const { state, currentVersion, availableVersion, platform } = message;
  // The page has no state for this: it becomes "update-available" with a flag, and `aiChangesOnly`
  // is then false whatever version is installed.
  const aiNativePrerequisite = state === "native-update-required";
  return {
    state: aiNativePrerequisite ? "update-available" : state === "up-to-date" ? "current" : state,
    platform,
    installedVersion: currentVersion,
    manifest: null,
    checkedAt: new Date().toISOString(),
    aiAvailableVersion: availableVersion,
    aiNativePrerequisite,
    aiChangesOnly: !aiNativePrerequisite && !isNewerReleaseVersion(currentVersion, CHANGES_ONLY_SINCE),
  };
}
