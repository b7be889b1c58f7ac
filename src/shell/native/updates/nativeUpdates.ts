import type { KeptValue } from "../../kept";
import type { NativePlatform } from "../shellMode";
import type { NativeUpdateManifest } from "./manifest";

/** What is known of the installed app around the page, and of its next version. */
export interface NativeUpdateState {
  readonly state: "not-installed" | "checking" | "current" | "update-available" | "offline" | "unavailable";
  readonly platform: NativePlatform | null;
  readonly installedVersion: string | null;
  /** Where the page itself looks for updates of the app. */
  readonly manifest: NativeUpdateManifest | null;
  readonly checkedAt: string | null;
  /** The three that follow come from apps that look for themselves. */
  readonly aiAvailableVersion?: string | null;
  /** The update first needs a newer app. */
  readonly aiNativePrerequisite?: boolean;
  /** Only changed files are downloaded. */
  readonly aiChangesOnly?: boolean;
}

/** An update that the user has downloaded, and installs by hand. */
export interface LegacyNativeUpdate {
  readonly platform: NativePlatform;
  readonly fileName: string;
  readonly releaseVersion: string;
  readonly updateNumber: number;
  readonly startedAt: string;
}

export interface NativeUpdates {
  readonly status: NativeUpdateState;
  /** An update is being handed over to the app. */
  readonly installing: boolean;
  /** The app installs updates by itself. */
  readonly integratedUpdater: boolean;
  readonly legacyUpdatePending: LegacyNativeUpdate | null;
  /** Never rejects. A check that runs already answers for both. */
  checkNow(): Promise<NativeUpdateState>;
  downloadUpdate(): void;
}

export const NO_APP: NativeUpdateState = {
  state: "not-installed",
  platform: null,
  installedVersion: null,
  manifest: null,
  checkedAt: null,
};

/** An ordinary browser keeps this as it is: a service changes it only inside an app. */
export const nativeUpdates: KeptValue<NativeUpdates> = {
  initial: {
    status: NO_APP,
    installing: false,
    integratedUpdater: false,
    legacyUpdatePending: null,
    checkNow: async () => NO_APP,
    downloadUpdate() {},
  },
};
