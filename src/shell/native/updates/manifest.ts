/*
 * Checks the server's update manifest and decides whether the installed app is behind it. A value
 * has to pass isNativeUpdateManifest before needsUpdate may rely on its fields, and
 * findInstalledApp brings the releases of both platforms into the one shape that the other
 * functions take. The remaining checks tell from version numbers what the installed app's updater
 * can do.
 */
import { isFilledText, isOptional, isRecord, isText } from "../../../base/guards";
import type { InstalledReleases } from "../installedApp";
import type { NativePlatform } from "../shellMode";
import { isNewerReleaseVersion } from "./versions";

/** The newest app for each platform, as the server names it where the page looks for its updates. */
export interface NativeUpdateManifest {
  readonly schemaVersion: 1;
  readonly releaseVersion: string;
  readonly updateNumber: number;
  readonly buildId: string;
  readonly publishedAt: string;
  readonly downloads: {
    readonly android: NativeDownload & { readonly versionName?: string; readonly versionCode?: number };
    readonly windows: NativeDownload & { readonly buildId?: string };
  };
}

interface NativeDownload {
  readonly url: string;
  readonly sha256: string;
  readonly fileName: string;
}

/** The installed app, as it has named itself. */
export interface InstalledNativeApp {
  readonly platform: NativePlatform;
  readonly version: string;
  readonly updateFlowVersion: number;
  readonly versionCode?: number;
  readonly buildId?: string;
}

/**
 * Android wins if both releases are present. Only the platform's own identifier is filled in:
 * versionCode for Android, buildId for Windows.
 */
export function findInstalledApp({ android, windows }: InstalledReleases): InstalledNativeApp | null {
  if (android) {
    const { releaseVersion: version, versionCode, updateFlowVersion } = android;
    return { platform: "android", version, versionCode, updateFlowVersion };
  }
  if (!windows) return null;
  const { releaseVersion: version, buildId, updateFlowVersion } = windows;
  return { platform: "windows", version, buildId, updateFlowVersion };
}

/** Apps before these can't install an update that the page hands them. */
export function supportsIntegratedUpdater(app: InstalledNativeApp | null): boolean {
  // A flow version of 0 is also what a launch that names none gives, so such an app counts as
  // unable. Windows apps must besides be at least 0.1.16.
  if (!app || app.updateFlowVersion < 1) return false;
  return app.platform === "android" || !isNewerReleaseVersion(app.version, "0.1.16");
}

/** Later Android apps may lose the first request to update, and then have to be asked again. */
export function supportsAndroidReopenHandoff({
  platform,
  updateFlowVersion,
  versionCode = 0,
}: InstalledNativeApp): boolean {
  // A missing version code counts as 0 and fails: with flow version 1, code 88 gives false and 89
  // gives true.
  return platform === "android" && updateFlowVersion >= 1 && versionCode >= 89;
}

export function needsUpdate(app: InstalledNativeApp, { releaseVersion, downloads }: NativeUpdateManifest): boolean {
  const { versionCode } = downloads.android;
  // Where the manifest has a version code, it alone decides for Android: installed 94 against 95
  // needs the update, while 95 against 95 doesn't, whatever the release versions say.
  if (app.platform === "android" && versionCode !== undefined) return (app.versionCode ?? 0) < versionCode;
  if (isNewerReleaseVersion(app.version, releaseVersion)) return true;
  if (app.platform === "android" || app.version !== releaseVersion) return false;
  // For Windows at an equal release version, the 14 digits in the build ids decide. Their fixed
  // length makes comparing them as text the same as comparing them as numbers. If either id is
  // missing or has another form, no update is reported.
  const [installed, offered] = [app.buildId, downloads.windows.buildId].map((id) => WINDOWS_BUILD.exec(id ?? "")?.[1]);
  return installed !== undefined && offered !== undefined && offered > installed;
}

export function isNativeUpdateManifest(value: unknown): value is NativeUpdateManifest {
  if (!isRecord(value) || !isRecord(value.downloads)) return false;
  const { android, windows } = value.downloads;
  // The Android versionName and versionCode must come together or not at all; a manifest with just
  // one of them is refused.
  return (
    value.schemaVersion === 1 &&
    isReleaseVersion(value.releaseVersion) &&
    isCount(value.updateNumber) &&
    isFilledText(value.buildId) &&
    isFilledText(value.publishedAt) &&
    isDownload(android) &&
    isDownload(windows) &&
    isOptional(android.versionName, matches(/^\d+\.\d+\.\d+(-rc\d+)?$/i)) &&
    isOptional(android.versionCode, isCount) &&
    (android.versionName === undefined) === (android.versionCode === undefined) &&
    isOptional(windows.buildId, matches(WINDOWS_BUILD))
  );
}

const WINDOWS_BUILD = /^0\.1\.0-(\d{14})-[\da-f]{8}$/i;

/**
 * The patterns passed here have no global flag, so test keeps no position between calls and one
 * pattern can be reused.
 */
function matches(pattern: RegExp) {
  return (value: unknown): value is string => isText(value) && pattern.test(value);
}

export function isReleaseVersion(value: unknown): value is string {
  return isText(value) && /^\d+\.\d+\.\d+$/.test(value);
}

/**
 * Refuses 0, negatives, fractions and anything above 2^53 - 1, as well as numbers given as text.
 */
export function isCount(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 1;
}

/**
 * The url must be a path under /downloads/, so a full address to another host fails. The hash must
 * be exactly 64 hexadecimal digits in either case, and the file name at least 5 characters.
 */
function isDownload(value: unknown): value is Record<string, unknown> {
  return (
    isRecord(value) &&
    isText(value.url) &&
    value.url.startsWith("/downloads/") &&
    isText(value.sha256) &&
    /^[\da-f]{64}$/i.test(value.sha256) &&
    isText(value.fileName) &&
    value.fileName.length > 4
  );
}
