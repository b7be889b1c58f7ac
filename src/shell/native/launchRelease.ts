/** The installed Android application, as it names itself when it opens the page. */
export interface AndroidInstalledRelease {
  readonly versionName: string;
  /** The three numbers of the version name. */
  readonly releaseVersion: string;
  readonly versionCode: number;
  /** 0 where the shell doesn't say. */
  readonly updateFlowVersion: number;
}

export interface WindowsInstalledRelease {
  readonly releaseVersion: string;
  readonly buildId: string;
  readonly updateFlowVersion: number;
}

const ANDROID = {
  version: "provendiAndroidVersion",
  code: "provendiAndroidVersionCode",
  flow: "provendiAndroidUpdateFlow",
};
const WINDOWS = { version: "provendiWindowsVersion", build: "provendiWindowsBuild", flow: "provendiWindowsUpdateFlow" };

/** Present where the Android shell opens the page again after it has installed an update. */
export const NATIVE_UPDATE_COMPLETED = "nativeUpdateCompleted";

export function parseAndroidLaunchRelease(query: string): AndroidInstalledRelease | null {
  const parameters = new URLSearchParams(query);
  const versionName = read(parameters, ANDROID.version);
  const versionCode = readCount(parameters, ANDROID.code);
  const releaseVersion = /^(\d+\.\d+\.\d+)(-rc\d+)?$/i.exec(versionName)?.[1];
  if (!releaseVersion || versionCode === 0) return null;
  return { versionName, releaseVersion, versionCode, updateFlowVersion: readCount(parameters, ANDROID.flow) };
}

export function parseWindowsLaunchRelease(query: string): WindowsInstalledRelease | null {
  const parameters = new URLSearchParams(query);
  const releaseVersion = read(parameters, WINDOWS.version);
  const buildId = read(parameters, WINDOWS.build);
  if (!/^\d+\.\d+\.\d+$/.test(releaseVersion) || !/^[A-Za-z0-9._-]{1,120}$/.test(buildId)) return null;
  return { releaseVersion, buildId, updateFlowVersion: readCount(parameters, WINDOWS.flow) };
}

/** What the shell says at this launch, and what is installed: the window remembers an earlier launch. */
export function readAndroidLaunchRelease(query: string, savedQuery: string) {
  const fromLaunch = parseAndroidLaunchRelease(query);
  const updateCompleted = new URLSearchParams(query).has(NATIVE_UPDATE_COMPLETED);
  return {
    fromLaunch,
    updateCompleted,
    installed: fromLaunch ?? (updateCompleted ? null : parseAndroidLaunchRelease(savedQuery)),
  };
}

export function formatAndroidLaunchQuery(release: AndroidInstalledRelease): string {
  return formatQuery(ANDROID, [release.versionName, `${release.versionCode}`], release.updateFlowVersion);
}

export function formatWindowsLaunchQuery(release: WindowsInstalledRelease): string {
  return formatQuery(WINDOWS, [release.releaseVersion, release.buildId], release.updateFlowVersion);
}

function formatQuery(names: Record<string, string>, values: string[], updateFlowVersion: number): string {
  const all = updateFlowVersion > 0 ? [...values, `${updateFlowVersion}`] : values;
  const parameterNames = Object.values(names);
  return `?${new URLSearchParams(all.map((value, index) => [parameterNames[index] ?? "", value]))}`;
}

function read(parameters: URLSearchParams, name: string): string {
  return (parameters.get(name) ?? "").trim();
}

/** A whole number of at least 1, or 0 for anything else. */
function readCount(parameters: URLSearchParams, name: string): number {
  const text = read(parameters, name);
  const count = /^\d+$/.test(text) ? Number(text) : 0;
  return Number.isSafeInteger(count) ? count : 0;
}
