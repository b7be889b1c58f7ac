import { createStore } from "zustand/vanilla";
import { messageOf } from "../../../base/errors";
import { nativeUpdates } from "../../../shell/native/updates/nativeUpdates";
import type { Page } from "../../../shell/pagePart";
import { type CheckedVersions, checkVersions } from "../../../shell/updates/updateCheck";
import { reloadNow, webVersionStatus } from "../../../shell/updates/webVersionCheck";
import { areAllCurrent, describeDeviceStatus, type StatusAction, type StatusInputs } from "./deviceStatus";
import { shownStatus } from "./shownStatus";

interface StatusWork extends Pick<StatusInputs, "action" | "error"> {
  readonly failedAt?: string;
}

/** What was asked for and what came of it, for as long as the page lives. */
export const statusWork = createStore<StatusWork>(() => ({}));

export function readStatusInputs(page: Page): StatusInputs {
  const { syncStatus: household, settings } = page.data.getState();
  const web = page.kept.get(webVersionStatus);
  const { status: native, installing } = page.kept.get(nativeUpdates);
  const { action, error } = statusWork.getState();
  const isAutomatic = settings.householdSyncPreference.mode === "automatic";
  return { household, web, native, installing, isAutomatic, action, error };
}

/** Keeps the mark in the header true. */
export default function watchDeviceStatus(page: Page): () => void {
  const show = () => {
    // Until then it looks like a device without a household, which has nothing to wait for.
    if (!page.data.getState().arrived.has("syncStatus")) return;
    if (hasSucceededSince(page)) return statusWork.setState({}, true);
    const { tone } = shownStatus.getState();
    const status = describeDeviceStatus(readStatusInputs(page), tone === "green");
    shownStatus.setState({ tone: status.tone, heading: status.heading, isBusy: status.isBusy });
  };
  const unfollow = [page.data.subscribe(show), page.kept.subscribe(show), statusWork.subscribe(show)];
  show();
  return () => {
    for (const end of unfollow) end();
  };
}

/** Whether the device has managed by itself meanwhile what had failed, or has left the household that it asked. */
function hasSucceededSince(page: Page): boolean {
  const { error, failedAt = "" } = statusWork.getState();
  const { linked, lastSyncAt = "", connectionState } = page.data.getState().syncStatus;
  const web = page.kept.get(webVersionStatus);
  const { status: native } = page.kept.get(nativeUpdates);
  const isShared = lastSyncAt > failedAt && connectionState === "up-to-date";
  const isCurrent = areAllCurrent(web, native) && (web.checkedAt ?? "") > failedAt;
  const isOver = linked ? isShared : isCurrent || error?.from === "sync";
  return error !== undefined && isOver;
}

/** One at a time. What goes wrong stays in sight until it is tried again, or succeeds by itself. */
export async function runDeviceStatusAction(page: Page, action: StatusAction): Promise<void> {
  if (statusWork.getState().action) return;
  statusWork.setState({ action }, true);
  try {
    await (action === "sync" ? sync() : bringDeviceUpToDate(page));
    statusWork.setState({}, true);
  } catch (error) {
    const message = messageOf(error, FAILED[action]);
    statusWork.setState({ error: { from: action, message }, failedAt: new Date().toISOString() }, true);
  }
}

const FAILED: Readonly<Record<StatusAction, string>> = {
  sync: "Household sync could not finish. Please try again.",
  status: "This device could not be brought up to date. Please try again.",
};

const UNCHECKED = "Update checking is unavailable. Select Retry to check again.";

async function bringDeviceUpToDate(page: Page): Promise<void> {
  const { status, downloadUpdate } = page.kept.get(nativeUpdates);
  if (status.state === "update-available") return downloadUpdate();
  let checked = { web: page.kept.get(webVersionStatus), native: status } as CheckedVersions;
  if (checked.web.state === "update-available") return reloadNow(page);
  if (!areAllCurrent(checked.web, checked.native)) {
    checked = await checkVersions(page);
    if (checked.native.state === "update-available") {
      throw new Error("An update is available. Select Update now to install it.");
    }
    if (checked.web.state === "update-available") return reloadNow(page);
  }
  if (checked.web.state !== "current") throw new Error(UNCHECKED);
  if (page.data.getState().syncStatus.linked) await sync();
  if (!areAllCurrent(checked.web, checked.native)) throw new Error(UNCHECKED);
}

/** Only a device in a household needs the code for it. */
async function sync(): Promise<void> {
  await (await import("../householdSync")).syncProvendiHousehold();
}
