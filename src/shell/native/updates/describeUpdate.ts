/*
 * Turns the update state into the words and button of a single notice, without side effects. The
 * cases are tried in order and the first that fits wins: a required application update, an AI
 * update, an unfinished download, then the ordinary offer. The first two need the integrated
 * updater, the third needs its absence, and the last serves both.
 */
import type { NativeUpdateState, NativeUpdates } from "./nativeUpdates";

export interface NativeUpdateNotice {
  readonly heading: string;
  readonly text: string;
  readonly button: string;
  /** While the app takes over. */
  readonly busyLabel: string;
  /** A second try, or a look at what has to be installed first. */
  readonly isSecondary?: true;
  readonly isUrgent?: true;
}

const KEPT = "Your recipes and settings stay in place.";

/** What to say of an update of the installed app, or null where there is none. */
export function describeNativeUpdate(updates: NativeUpdates): NativeUpdateNotice | null {
  // The state decides first: whatever else the status holds, nothing is said unless it is
  // "update-available".
  const { status, integratedUpdater, legacyUpdatePending } = updates;
  const { state, platform, manifest, installedVersion, aiAvailableVersion, aiNativePrerequisite } = status;
  if (state !== "update-available") return null;
  const platformName = namePlatform(status);
  const busyLabel = integratedUpdater ? "Opening updater" : "Starting download";
  // This comes before the AI update because the newer application has to be installed first; with
  // both fields set, only the requirement is shown.
  if (integratedUpdater && aiNativePrerequisite) {
    return {
      heading: "Application update required",
      text: `This change needs a newer ${platformName} application. Review the required installation before continuing. Your saved kitchen is kept.`,
      button: "View required update",
      busyLabel,
      isSecondary: true,
    };
  }
  // This case needs no manifest, so it must stay above the check that returns null without one.
  if (integratedUpdater && aiAvailableVersion) {
    return {
      heading: status.aiChangesOnly
        ? "Provendi AI update is available"
        : `Provendi AI update ${aiAvailableVersion} is available`,
      text: describeReopening(status),
      button: "Update",
      busyLabel,
    };
  }
  // From here on the text needs the update number and a known platform, which also indexes
  // HOW_IT_GOES.
  if (!manifest || !platform) return null;
  const update = `Provendi Update ${manifest.updateNumber}`;
  // The pending download must match both platform and version. One for 1.2.3 no longer counts once
  // the manifest names 1.2.4, and the ordinary offer appears instead.
  const isDownloaded =
    legacyUpdatePending?.platform === platform && legacyUpdatePending.releaseVersion === manifest.releaseVersion;
  if (!integratedUpdater && isDownloaded) {
    return {
      heading: `Finish installing ${update}`,
      text:
        platform === "android"
          ? "When Android finishes downloading, open the update and tap Install or Update."
          : "When the download finishes, open Provendi Setup. It will update Provendi and reopen the app.",
      button: "Download again",
      busyLabel,
      isSecondary: true,
      isUrgent: true,
    };
  }
  const way = HOW_IT_GOES[integratedUpdater ? "integrated" : "byHand"][platform];
  return {
    heading: `${update} is available`,
    text: `Your installed ${platformName} version is ${installedVersion}. ${way}`,
    button: "Update Provendi",
    busyLabel,
  };
}

/**
 * Any platform other than "android", null included, is named Windows. The two cases that run
 * before the platform check can therefore still build their text.
 */
function namePlatform({ platform }: NativeUpdateState): "Android" | "Windows" {
  return platform === "android" ? "Android" : "Windows";
}

/**
 * When only app files change, the platform makes no difference; otherwise Android users are told
 * to tap Open themselves, while on Windows the app reopens.
 */
function describeReopening({ aiChangesOnly, platform }: NativeUpdateState): string {
  if (aiChangesOnly) {
    return "Only changed app files are downloaded. Provendi will reopen automatically. Your saved kitchen stays in place.";
  }
  return platform === "android"
    ? "Update when you are ready. After Android installs the update, tap Open to return to your kitchen. Your saved kitchen stays in place."
    : "Update when you are ready. The app will reopen after installation. Your saved kitchen stays in place.";
}

/**
 * Indexed by updater kind and then platform, so a new NativePlatform needs an entry in both
 * groups. It is read only when a notice is described, by which time the module has been evaluated.
 */
const HOW_IT_GOES = {
  integrated: {
    android: `Provendi will download and verify the update. After Android installs it, tap Open. ${KEPT}`,
    windows: `Provendi will download, verify, install, and reopen automatically. ${KEPT}`,
  },
  byHand: {
    android:
      "This one-time repair replaces the older updater. Select Update Provendi, open the downloaded update, tap Install or Update, then Open. Future updates will install from inside Provendi.",
    windows:
      "This one-time repair replaces the older updater. Select Update Provendi, save and open the downloaded Setup file. Future updates will install from inside Provendi.",
  },
};
