import { isFilledText, isRecord, isText } from "../base/guards";

/** One build of the application. The page, its manifest, its offline worker and the server all name the same record. */
export interface AppRelease {
  readonly releaseVersion: string;
  readonly buildId: string;
  /** ISO time, or empty where the build doesn't say. */
  readonly builtAt: string;
}

/** This build. Its values are set when it is made. */
export const APP_RELEASE: AppRelease = Object.freeze({
  releaseVersion: import.meta.env?.VITE_RELEASE_VERSION?.trim() || "0.1.23",
  buildId: import.meta.env?.VITE_BUILD_ID?.trim() || "local-development",
  builtAt: import.meta.env?.VITE_BUILT_AT?.trim() || "",
});

/** What this page knows of the build that the server serves now. */
export interface WebVersionStatus {
  readonly state: "checking" | "current" | "update-available" | "offline" | "unavailable";
  readonly current: AppRelease;
  /** The server's last valid answer. */
  readonly live: AppRelease | null;
  /** When the last check ended. */
  readonly checkedAt: string | null;
  /** On the way to the live build. */
  readonly reloading: boolean;
}

export function parseLiveRelease(value: unknown): AppRelease | null {
  if (!isRecord(value)) return null;
  const { releaseVersion, buildId, builtAt } = value;
  if (!isFilledText(releaseVersion) || !isFilledText(buildId) || !isText(builtAt)) return null;
  return { releaseVersion: releaseVersion.trim(), buildId: buildId.trim(), builtAt: builtAt.trim() };
}

export function isSameBuild(a: AppRelease, b: AppRelease): boolean {
  return a.buildId === b.buildId;
}

/** The end of a long build id: minutes, seconds and the random part tell two builds apart. */
export function formatShortBuildId(buildId: string): string {
  const id = buildId.trim();
  return id.length <= 18 ? id : id.slice(-13);
}

export function describeServerVersionState({ state }: WebVersionStatus): string {
  return SERVER_VERSION_LABELS[state];
}

const SERVER_VERSION_LABELS: Readonly<Record<WebVersionStatus["state"], string>> = {
  checking: "Checking server version",
  current: "Current on this server",
  "update-available": "Update required before household sync",
  offline: "Offline; update check waiting",
  unavailable: "Server version unavailable; sync paused",
};

/** Two builds may read records differently, so the household's service is used only by the build it serves. */
export function isHouseholdSyncAllowedForVersion(status: WebVersionStatus, transport: string): boolean {
  return transport !== "http-service" || status.state === "current";
}
