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
