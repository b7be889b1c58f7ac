import { installedReleases } from "../../../shell/native/installedApp";
import { getNativeShellMode, isNativeManagedBuild } from "../../../shell/native/shellMode";
import type { NativeUpdates } from "../../../shell/native/updates/nativeUpdates";
import { describeServerVersionState, formatShortBuildId, type WebVersionStatus } from "../../../shell/release";
import { PrimaryButton } from "../../../shell/ui";
import { CheckForUpdatesButton } from "../../../shell/updates/CheckForUpdatesButton";
import type { UpdateCheck } from "../../../shell/updates/updateCheck";

interface VersionLine {
  readonly text: string;
  readonly isWrong?: boolean;
}

/** Which build of the page and which app around it run here, and whether newer ones wait. */
export function AppVersion({ release, updates }: { release: WebVersionStatus; updates: UpdateCheck }) {
  const { native, onInstall } = updates;
  const isServerWrong = release.state === "update-available" || release.state === "unavailable";
  const lines: VersionLine[] = [
    ...describeInstalledApp(release.current.releaseVersion),
    { text: `Build ${formatShortBuildId(release.current.buildId)}` },
    { text: describeServerVersionState(release), isWrong: isServerWrong },
    ...describeAppUpdate(native),
  ];
  return (
    <>
      <div aria-live="polite">
        <strong>Web app version {release.current.releaseVersion}</strong>
        {lines.map(({ text, isWrong }) => (
          <p key={text} className={isWrong ? "pv-field-error" : "pv-body-muted"}>
            {text}
          </p>
        ))}
      </div>
      <CheckForUpdatesButton {...updates} />
      {native.status.state === "update-available" && (
        <PrimaryButton
          fullWidth
          loading={native.installing}
          loadingLabel={native.integratedUpdater ? "Opening updater" : "Starting download"}
          onClick={() => onInstall("native")}
        >
          {native.integratedUpdater ? "Install update" : "Download one-time update"}
        </PrimaryButton>
      )}
    </>
  );
}

/** Nothing in a browser. An app that brings its own pages may have another version than they. */
function describeInstalledApp(webVersion: string): VersionLine[] {
  const { android, windows } = installedReleases.getState();
  const isOther = (version: string) => !isNativeManagedBuild() && version !== webVersion.trim();
  if (android) {
    const { versionName, versionCode, releaseVersion } = android;
    return [{ text: `Android app ${versionName} (code ${versionCode})`, isWrong: isOther(releaseVersion) }];
  }
  if (windows) return [{ text: `Windows app ${windows.releaseVersion}`, isWrong: isOther(windows.releaseVersion) }];
  const mode = getNativeShellMode();
  return mode ? [{ text: NOT_REPORTED[mode], isWrong: true }] : [];
}

const NOT_REPORTED = {
  android: "Android app version not reported — open Provendi from its installed app icon.",
  windows: "Windows app version not reported — open Provendi from its installed Windows app.",
};

function describeAppUpdate({ status: { state, platform, manifest } }: NativeUpdates): VersionLine[] {
  if (!platform) return [];
  if (state !== "update-available") return [{ text: APP_LINES[state] }];
  const platformName = platform === "android" ? "Android" : "Windows";
  const text = manifest
    ? `Update ${manifest.updateNumber} available for ${platformName}`
    : "Installed app update available";
  return [{ text, isWrong: true }];
}

const APP_LINES = {
  current: "Installed app is up to date",
  offline: "Offline; app update check waiting",
  unavailable: "App update server unavailable",
  checking: "Checking installed app update",
  "not-installed": "Checking installed app update",
};
