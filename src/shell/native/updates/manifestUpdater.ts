/*
 * Compares the installed app with a manifest fetched from the server, and hands an available
 * update over by a download, a message to the Windows webview or a link that the Android app
 * follows. A check stores its result in the keeper, and `install` works from what the keeper
 * holds, so a check has to find an update first. On Android a record of the hand-over is stored
 * before the link is opened, and the reopen watch goes on from that record.
 */
import { isFilledText, isOneOf, isRecord, parseJson } from "../../../base/guards";
import { getDeviceStore } from "../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../storage/keys";
import { removeStoredValue, writeStoredValue } from "../../../storage/storedValues";
import { withStoredData } from "../../../storage/withStoredData";
import { isBridge } from "../shellMode";
import {
  type InstalledNativeApp,
  isCount,
  isNativeUpdateManifest,
  type NativeUpdateManifest,
  needsUpdate,
  supportsAndroidReopenHandoff,
  supportsIntegratedUpdater,
} from "./manifest";
import type { LegacyNativeUpdate, NativeUpdateState } from "./nativeUpdates";
import { beginHandoff, writeAndroidReopenHandoff } from "./reopenHandoff";
import { watchReopening } from "./reopenWatch";
import { HAND_OVER_MS, LONGEST_CHECK_MS, nameFailure, now, type StatusKeeper, type Updater } from "./statusKeeper";

/** For an app that only opens the page: the page looks for its updates, and hands them over. */
export function createManifestUpdater(keeper: StatusKeeper, app: InstalledNativeApp): Updater {
  const { platform } = app;
  const integratedUpdater = supportsIntegratedUpdater(app);
  const pending = readLegacyNativeUpdate();
  // An app that installs updates by itself has had its last one by hand.
  if (pending && integratedUpdater) save(() => removeStoredValue(STORAGE_KEYS.legacyNativeUpdate));
  // A note left for the other platform is ignored here, but stays in the store.
  const legacyUpdatePending = !integratedUpdater && pending?.platform === platform ? pending : null;
  keeper.publish({ integratedUpdater, legacyUpdatePending });
  // `store` sets no deadline, unlike `startChecking`, so this "checking" stands until something
  // else is stored, normally by the first check.
  keeper.store({ ...keeper.read(), state: "checking", platform, installedVersion: app.version });

  const watch =
    platform === "android"
      ? watchReopening({ app, readStatus: keeper.read, reopen: openAndroidUpdateLink })
      : { schedule() {}, stop() {} };
  // Also serves as a lock: while it is set, a hand-over is being announced and `install` does
  // nothing.
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function check(): Promise<NativeUpdateState> {
    const known = keeper.read();
    const isPending = known.state === "update-available";
    if (!navigator.onLine) {
      // Without this an earlier good answer would still count as fresh for up to 30 seconds.
      keeper.forgetSuccess();
      return keeper.store({ ...known, state: "offline", checkedAt: now() });
    }
    // A known update stays on show while it is checked again. `startChecking` would replace it
    // with "checking", and with "unavailable" after 12 seconds.
    if (!isPending) keeper.startChecking();
    try {
      const manifest = await fetchManifest();
      const state = needsUpdate(app, manifest) ? "update-available" : "current";
      return keeper.succeed({ ...known, state, manifest, checkedAt: now() });
    } catch {
      keeper.forgetSuccess();
      // `known` was read before the request and still carries the old manifest, so an update found
      // earlier can be installed after a failed check.
      return keeper.store({ ...known, state: isPending ? known.state : nameFailure(), checkedAt: now() });
    } finally {
      // Runs after a failed check too. Where no hand-over is on record, the watch sets no timer.
      watch.schedule();
    }
  }

  async function install(): Promise<void> {
    const { state, manifest } = keeper.read();
    if (timer !== undefined || state !== "update-available" || !manifest) return;
    keeper.publish({ installing: true });
    timer = setTimeout(() => {
      timer = undefined;
      keeper.publish({ installing: false });
    }, HAND_OVER_MS);
    if (!integratedUpdater) return downloadByHand(manifest);
    if (platform === "windows") return handToWindows(manifest);
    // An app that can't take part gets null, which removes an older record. Otherwise the watch
    // would go on with a hand-over that this one has replaced.
    const handoff = supportsAndroidReopenHandoff(app) ? beginHandoff(manifest, Date.now()) : null;
    // Written before the link is opened, because the link may take the user out of the page at
    // once. A failed write doesn't keep the link from opening.
    await save(() => writeAndroidReopenHandoff(handoff));
    openAndroidUpdateLink(manifest);
    watch.schedule();
  }

  async function downloadByHand({ downloads, releaseVersion, updateNumber }: NativeUpdateManifest): Promise<void> {
    const { fileName, url } = downloads[platform];
    const update: LegacyNativeUpdate = { platform, fileName, releaseVersion, updateNumber, startedAt: now() };
    // The click comes before the first wait, so a slow store doesn't delay the download. The note
    // is published only after the attempt to store it, whether or not that worked.
    clickLink(document.body, { href: url, download: fileName, rel: "noopener" });
    await save(() => writeStoredValue(STORAGE_KEYS.legacyNativeUpdate, update));
    keeper.publish({ legacyUpdatePending: update });
  }

  return {
    check,
    install,
    stop() {
      clearTimeout(timer);
      watch.stop();
    },
  };
}

async function fetchManifest(): Promise<NativeUpdateManifest> {
  const address = `/downloads/provendi-native-update.json?checkedAt=${Date.now()}`;
  // The time limit covers the reading of the body too. Running out of it rejects, and `check`
  // treats that like any other failure.
  const response = await fetch(address, { cache: "no-store", signal: AbortSignal.timeout(LONGEST_CHECK_MS) });
  // An error status becomes undefined and fails the guard below, so it ends in the same rejection
  // as a manifest of the wrong shape.
  const manifest: unknown = response.ok ? await response.json() : undefined;
  if (!isNativeUpdateManifest(manifest)) throw new Error("The server names no update of the app.");
  return manifest;
}

function handToWindows({ downloads: { windows }, releaseVersion, updateNumber }: NativeUpdateManifest): void {
  const webview = window.chrome?.webview;
  // Where no bridge answers, the page simply goes to the file's address.
  if (!isBridge(webview)) {
    location.assign(windows.url);
    return;
  }
  // The receiver is outside the page and can't resolve a relative address: "/downloads/app.bin"
  // gets the page's origin in front.
  const url = new URL(windows.url, location.origin).href;
  webview.postMessage({
    type: "provendi-install-update",
    url,
    sha256: windows.sha256,
    releaseVersion,
    updateNumber,
  });
}

/** The app follows links of its own scheme. */
function openAndroidUpdateLink({ downloads: { android }, releaseVersion, updateNumber }: NativeUpdateManifest): void {
  // The Android version goes without its candidate suffix: "0.1.20-rc2" is sent as "0.1.20", while
  // a name without such an ending stays as it is. Without a version name the manifest's release
  // version is used, and without a code `versionCode` is left out altogether.
  const query = new URLSearchParams({
    url: new URL(android.url, location.origin).href,
    sha256: android.sha256,
    releaseVersion: android.versionName?.replace(/-rc\d+$/i, "") ?? releaseVersion,
    ...(android.versionCode !== undefined && { versionCode: `${android.versionCode}` }),
    updateNumber: `${updateNumber}`,
  });
  // Nothing outside an open dialog can be clicked.
  const dialogs = document.querySelectorAll('[role="dialog"][aria-modal="true"]');
  // With several dialogs open, the last one in the document takes the link. With none, the body
  // does.
  clickLink(dialogs[dialogs.length - 1] ?? document.body, { href: `provendi://update?${query}` });
}

function clickLink(place: Element, properties: Partial<HTMLAnchorElement>): void {
  const link = Object.assign(document.createElement("a"), { hidden: true }, properties);
  place.append(link);
  link.click();
  link.remove();
}

function readLegacyNativeUpdate(): LegacyNativeUpdate | null {
  const stored = parseJson(getDeviceStore()?.getItem(STORAGE_KEYS.legacyNativeUpdate) ?? "");
  if (!isRecord(stored)) return null;
  const { platform, fileName, releaseVersion, updateNumber, startedAt } = stored;
  // One member of the wrong kind makes the whole note count as none.
  const isValid =
    isOneOf(platform, ["android", "windows"]) &&
    [fileName, releaseVersion, startedAt].every(isFilledText) &&
    isCount(updateNumber);
  return isValid ? (stored as unknown as LegacyNativeUpdate) : null;
}

/** An update doesn't depend on what is noted of it. */
async function save(write: () => void): Promise<void> {
  await withStoredData(write).catch(() => {});
}
